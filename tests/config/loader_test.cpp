/*
 * Tests how binary tables are loaded, kept, searched and read through typed rows. A test puts file
 * contents into tables->files, an accessor such as Xlsx::HeroConfig() asks for the file by name,
 * and tables->asked and log show what the loader requested and reported. A table that has loaded
 * is kept, so its file must be in place before the first successful access, or the kept tables
 * must be forgotten first. A load that fails keeps nothing and is tried again at the next access.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "config/xlsx/avatar_offset_scale_config_ui.h"
#include "config/xlsx/battle_misc.h"
#include "config/xlsx/bless_misc.h"
#include "config/xlsx/bless_screen_grid_conf.h"
#include "config/xlsx/bullet_config.h"
#include "config/xlsx/hero_config.h"
#include "config/xlsx/misc.h"
#include "config/xlsx/quest_conf.h"
#include "config/xlsx_fixed_point/bullet_config.h"
#include "table_files.h"
#include "xlsx.pb.h"
#include "xlsx_common.pb.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;
using XlsxReader::ErrType;
using XlsxReader::XlsxLoaderCenter;

::HeroConfig Hero(int id, const std::string& logicRes = "") {
  ::HeroConfig hero;
  hero.set_id(id);
  hero.set_logicres(logicRes);
  return hero;
}
::BulletConfig Bullet(int id, const std::string& startAction) {
  ::BulletConfig bullet;
  bullet.set_id(id);
  bullet.set_startaction(startAction);
  return bullet;
}

TEST_F(TableTest, RowsAreReadInFileOrderAndOnce) {
  tables->files["HeroConfig"] = TableOf(Hero(7, "b"), Hero(3, "a"));
  auto& heroes = Xlsx::HeroConfig();
  // Both accesses give the same object, and the single entry in asked shows that the file was
  // fetched once.
  EXPECT_EQ(&heroes, &Xlsx::HeroConfig());
  EXPECT_THAT(tables->asked, ElementsAre("HeroConfig"));

  std::vector<int> ids;
  for (HeroConfigRow hero : heroes) ids.push_back(hero.Id());
  EXPECT_THAT(ids, ElementsAre(7, 3));
  auto found = std::find_if(heroes.begin(), heroes.end(), [](HeroConfigRow hero) { return hero.LogicRes() == "a"; });
  EXPECT_EQ((*found).Id(), 3);
  EXPECT_EQ(heroes.Get(3).LogicRes(), "a");
  // Get searches by key and the brackets go by position: the hero with key 3 is the second row of
  // the file.
  EXPECT_EQ(heroes.Get(3), heroes[1]);
  // One past the end gives an empty row that tests false, and only reading a field from it throws.
  // A negative index throws at once.
  EXPECT_FALSE(heroes[2]);
  EXPECT_THROW(heroes[-1], IndexError);
  EXPECT_THROW(heroes[2].Id(), NullReferenceError);
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(TableTest, EveryCutOfAFileLoadsOrFailsWhole) {
  const std::string whole = TableOf(Hero(7, "seven"), Hero(3, "three"));
  const size_t second = TableOf(Hero(7, "seven")).size();
  struct Case {
    std::string what, file;
    int rows;  // -1 for a failure
  };
  // A record is a length of 4 bytes followed by the message. A length that reaches beyond the file
  // is no fault in itself: what is left is parsed, and it counts as a row if it ends between two
  // fields. So second + 4 leaves an empty second row, and second + 6 leaves one with just its id,
  // which takes two bytes. A negative length, a message that can't be parsed or a repeated key
  // fails the whole table, including the rows before it.
  const Case cases[] = {
      {"nothing", "", 0},
      {"a record without fields", Length(0), 1},
      {"cut between rows", whole.substr(0, second), 1},
      {"cut inside a length", whole.substr(0, second + 3), -1},
      {"cut behind a length", whole.substr(0, second + 4), 2},
      {"cut between fields", whole.substr(0, second + 6), 2},
      {"cut inside a field", whole.substr(0, whole.size() - 1), -1},
      {"a length far beyond the file", Length(INT32_MAX) + Hero(1).SerializeAsString(), 1},
      {"a negative length", Length(-1) + whole, -1},
      {"no message", Record("\xff\xff"), -1},
      {"a key twice", TableOf(Hero(7), Hero(3), Hero(7)), -1},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    log.clear();
    tables->asked.clear();
    tables->files["HeroConfig"] = c.file;
    // A failed load still hands out a table, one with no rows, hence 0 for the cases marked -1.
    EXPECT_EQ(Xlsx::HeroConfig().Count(), std::max(c.rows, 0));
    if (c.rows >= 0) {
      EXPECT_THAT(log, IsEmpty());
      // Without this the next case would be answered from the table just loaded and never see its
      // own file.
      XlsxLoaderCenter::ForgetTables();
      continue;
    }
    // This is the second access to the failed table. The silent lookup adds no message of its own,
    // so the log holds just the two load errors.
    EXPECT_FALSE(Xlsx::HeroConfig().Get(7, ErrType::Silent));
    EXPECT_THAT(log,
                ElementsAre(StartsWith("Error: HeroConfig Load Error : "), StartsWith("Error: HeroConfig Load Error : ")));
    EXPECT_EQ(tables->asked.size(), 2u) << "each access tries again";
  }
}

TEST_F(TableTest, AMissingFileIsLookedForUntilItIsThere) {
  EXPECT_EQ(Xlsx::HeroConfig().Count(), 0);
  EXPECT_EQ(Xlsx::HeroConfig().Count(), 0);
  EXPECT_THAT(log,
              ElementsAre("Error: HeroConfig Load with bytes == null??", "Error: HeroConfig Load with bytes == null??"));
  // Once the file is there, one access loads it, and clearing the files afterwards changes
  // nothing.
  tables->files["HeroConfig"] = TableOf(Hero(7));
  EXPECT_EQ(Xlsx::HeroConfig().Count(), 1);
  tables->files.clear();
  EXPECT_EQ(Xlsx::HeroConfig().Count(), 1);
}

TEST_F(TableTest, WithoutABridgeARequestFails) {
  XlsxLoaderCenter::Initialize(nullptr);
  EXPECT_FALSE(XlsxLoaderCenter::initialized());
  EXPECT_THROW(Xlsx::HeroConfig(), NullReferenceError);
}

TEST_F(TableTest, FilesAreNamedAfterWhatTheLoaderHandsOut) {
  Xlsx::AvatarOffsetScaleConfigUI();
  XlsxFixedPoint::Xlsx::BulletConfigFixedPoint();
  // The fixed-point table is requested with Wrap at the end of its name, unlike the name in its
  // accessor.
  EXPECT_THAT(tables->asked, ElementsAre("AvatarOffsetScaleConfigUI", "BulletConfigFixedPointWrap"));
}

TEST_F(TableTest, KeysOfSeveralPartsAreComparedPartByPart) {
  tables->files["BulletConfig"] = TableOf(Bullet(1, "fly"), Bullet(1, "hit"), Bullet(-2, "fly"));
  auto& bullets = Xlsx::BulletConfig();
  EXPECT_EQ(bullets.Get(1, "hit"), bullets[1]);
  EXPECT_EQ(bullets.Get(-2, "fly"), bullets[2]);
  EXPECT_FALSE(bullets.Get(1, "Hit", ErrType::Silent));
  // Both parts occur in the table, -2 in one row and "hit" in another, but no single row has both.
  EXPECT_FALSE(bullets.Get(-2, "hit", ErrType::Silent));
}

TEST_F(TableTest, AMissIsReportedInTheAskedWay) {
  for (const char* name : {"HeroConfig", "BlessScreenGridConf", "QuestConf", "BulletConfig", "BulletConfigFixedPointWrap"}) {
    // An empty file is a valid table without rows. A missing one would add load errors to the log
    // and spoil the exact comparison below.
    tables->files[name] = "";
  }
  HeroConfigRow hero;
  EXPECT_FALSE(Xlsx::HeroConfig().TryGet(7, hero));
  // Values outside the enumeration are as quiet as a TryGet without a mode; a plain Get reports an
  // error.
  EXPECT_FALSE(Xlsx::HeroConfig().Get(7, static_cast<ErrType>(-1)));
  EXPECT_FALSE(Xlsx::HeroConfig().Get(7, static_cast<ErrType>(5)));
  EXPECT_THAT(log, IsEmpty());

  Xlsx::HeroConfig().Get(7);
  Xlsx::BlessScreenGridConf().Get(EBlessSeriesType_Fire, 2, 3, ErrType::Warning);
  Xlsx::BlessScreenGridConf().Get(static_cast<EBlessSeriesType>(999), 2, 3, ErrType::Info);
  Xlsx::QuestConf().Get(4, EPlatformType_PC);
  Xlsx::BulletConfig().Get(-1, "fly");
  XlsxFixedPoint::Xlsx::BulletConfigFixedPoint().Get(-1, "fly");
  // The texts are compared exactly, with the space after the last key. A known enum value is
  // written by name and the unknown 999 as digits. The fixed-point table is named without Wrap
  // here, and its message has PK where the others have Pk.
  EXPECT_THAT(log, ElementsAre("Error: 表格 HeroConfig 中没有找到对应数据，Pk：id  7 ",
                               "Warning: 表格 BlessScreenGridConf 中没有找到对应数据，Pk：(series, col, row)  Fire  2  3 ",
                               "Info: 表格 BlessScreenGridConf 中没有找到对应数据，Pk：(series, col, row)  999  2  3 ",
                               "Error: 表格 QuestConf 中没有找到对应数据，Pk：(id, platform)  4  Pc ",
                               "Error: 表格 BulletConfig 中没有找到对应数据，Pk：(id, startAction)  -1  fly ",
                               "Error: 表格 BulletConfigFixedPoint 中没有找到对应数据，PK：(id, startAction)  -1  fly "));
  try {
    Xlsx::HeroConfig().TryGet(7, hero, ErrType::Exception);
    FAIL();
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(), "表格 HeroConfig 中没有找到对应数据，Pk：id  7 ");
  }
}

TEST_F(TableTest, RowsGiveListsMapsAndSections) {
  ::Misc misc;
  // The keys go in out of order. A protobuf map promises no order of its own, so the row has to
  // sort them for the list 10, 20, 30 below.
  for (int key : {30, 10, 20}) (*misc.mutable_bless_misc()->mutable_grade_weight_add_rate())[key] = key * 2;
  ::HeroConfig hero = Hero(1);
  hero.add_skin("red");
  hero.add_mprecover(0.5f);
  tables->files = {{"Misc", TableOf(misc)}, {"HeroConfig", TableOf(hero)}};

  HeroConfigRow row = Xlsx::HeroConfig()[0];
  EXPECT_EQ(row.Skin()[0], "red");
  EXPECT_EQ(row.MpRecover()[0], 0.5f);
  EXPECT_THROW(row.Skin()[1], IndexError);
  EXPECT_FALSE(row.HasRenderConf());

  MiscRow parameters = Xlsx::Misc().First();
  EXPECT_EQ(parameters.BattleMisc().MinDamageByBaseDamageRatio(), 0) << "an absent section reads as an empty one";
  std::vector<uint32_t> keys;
  for (const auto& [key, value] : parameters.BlessMisc().GradeWeightAddRate()) keys.push_back(key);
  EXPECT_THAT(keys, ElementsAre(10, 20, 30));
}

TEST_F(TableTest, AMissingParameterTableHasARowOfDefaults) {
  // By index the missing table has no row, while First gives one whose sections and fields read as
  // defaults, so parameters can be read without a check.
  EXPECT_FALSE(Xlsx::Misc()[0]);
  EXPECT_EQ(Xlsx::Misc().First().BattleMisc().TipHpLow(), 0);
}

}  // namespace
}  // namespace zarn
