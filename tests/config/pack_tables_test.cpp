/*
 * Tests the packing of JSON tables into the binary files that the game loads. Write puts JSON
 * below a temporary folder, PackTables turns the folder into named byte strings and a list of
 * errors, and Load hands those bytes to the loader of TableTest, so the typed accessors read back
 * what was packed. Load must come before the first access to a table, because a loaded table is
 * kept. Tests of faulty input use Errors instead and load nothing.
 */
#include "config/pack_tables.h"

#include <gmock/gmock.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/util/json_util.h>

#include <fstream>

#include "config/messages.h"
#include "config/row_text.h"
#include "config/table_list.h"
#include "config/xlsx/fes_actor_page_unlock_conf.h"
#include "config/xlsx/i18n.h"
#include "config/xlsx/language_settings.h"
#include "config/xlsx/monster_attr_config.h"
#include "config/xlsx_fixed_point/battle_misc.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/misc.h"
#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "table_files.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;

class PackTablesTest : public TableTest {
 protected:
  // The process id in the name keeps test processes that run side by side apart. The folder is
  // cleared first as well, in case an earlier process with the same id left it behind.
  PackTablesTest() : folder(fs::path(testing::TempDir()) / ("tables" + std::to_string(getpid()))) { fs::remove_all(folder); }
  ~PackTablesTest() override { fs::remove_all(folder); }

  void Write(const std::string& name, const std::string& text) {
    // The name may contain a folder, as in "i18n/b.json", so the parent is made from the joined
    // path.
    fs::create_directories((folder / name).parent_path());
    // The stream is a temporary, so the file is flushed and closed by the end of the statement,
    // before PackTables reads it.
    std::ofstream(folder / name) << text;
  }

  // Errors without the folder's name.
  std::vector<std::string> Errors() {
    std::vector<std::string> errors = PackTables(folder).errors;
    // The extra character in the erased length is the slash behind the folder, which leaves
    // "HeroConfig.json:2: ..." at the front. A message can name two places, so the search is
    // repeated until no folder is left.
    for (std::string& error : errors) {
      while (error.find(folder.string()) != std::string::npos)
        error.erase(error.find(folder.string()), folder.string().size() + 1);
    }
    return errors;
  }

  void Load(const PackedTables& packed) {
    EXPECT_THAT(packed.errors, IsEmpty());
    // Only the last part of the path is kept: "Data/Xlsx/HeroConfig" becomes "HeroConfig". The
    // fixed-point files end in FixedPointWrap, so both kinds fit into one map.
    for (const auto& [name, bytes] : packed.files) tables->files[fs::path(name).filename()] = bytes;
  }

  fs::path folder;
};

TEST_F(PackTablesTest, OneRowMakesBothFiles) {
  Write("MonsterAttrConfig.json", R"([{"id": 1, "level": -2, "hp": 0.1, "attack": -1.5, "defence": 123456789.123456789}])");
  Load(PackTables(folder));
  MonsterAttrConfigRow plain = Xlsx::MonsterAttrConfig().Get(1, -2);
  EXPECT_EQ(plain.Hp(), 0.1f);
  EXPECT_EQ(plain.Attack(), -1.5f);
  Ref<MonsterAttrConfigFixedPointWrap> fixed = XlsxFixedPoint::Xlsx::MonsterAttrConfigFixedPoint().Get(1, -2);
  // An Fp counts in steps of 1 / 2^32. 0.1 * 2^32 is 429496729.6, and the fraction is cut off;
  // -1.5 * 2^32 is exactly -6442450944.
  EXPECT_EQ(fixed->Hp().value, 429496729);
  EXPECT_EQ(fixed->Attack().value, -6442450944);
  // Near this value floats lie 8 apart, so a detour through one would give 123456792.
  EXPECT_EQ(fixed->Defence().value, Fp::Convert("123456789.123456789").value) << "a float would have lost digits";
}

TEST_F(PackTablesTest, EveryTableHasAFile) {
  // Nothing has been written, so the folder does not even exist; each table still gets its file,
  // with no bytes in it.
  PackedTables packed = PackTables(folder);
  EXPECT_THAT(packed.errors, IsEmpty());
  EXPECT_EQ(packed.files.size(), 177u + 20u);
  EXPECT_EQ(packed.files.at("Data/Xlsx/AvatarOffsetScaleConfigUI"), "");
  EXPECT_EQ(packed.files.at("Data/XlsxFixed/HeroConfigFixedPointWrap"), "");
}

TEST_F(PackTablesTest, RowsMayBeLikeOthers) {
  Write("MonsterAttrConfig.json", R"([{"id": 1, "hp": 40, "attack": 5}, {"$like": 1, "id": 2, "hp": 60}])");
  Load(PackTables(folder));
  // The second row takes over attack from the row with key 1 and replaces id and hp. Neither row
  // names a level, so the second part of the key is 0.
  EXPECT_EQ(Xlsx::MonsterAttrConfig().Get(2, 0).Hp(), 60);
  EXPECT_EQ(Xlsx::MonsterAttrConfig().Get(2, 0).Attack(), 5);
}

TEST_F(PackTablesTest, AFolderIsOneTable) {
  Write("i18n/b.json", R"([{"language": "chs"}])");
  Write("i18n/a.json", R"([{"language": "enu"}, {"language": "jpn"}])");
  Load(PackTables(folder));
  std::vector<std::string> languages;
  for (i18nRow row : Xlsx::i18n()) languages.push_back(row.Language());
  // The files are joined in the order of their names, not in the order they were written: a.json
  // gives two rows, then b.json one.
  EXPECT_THAT(languages, ElementsAre("enu", "jpn", "chs"));
}

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;

// A row with something in every column.
Json FullRow(const Descriptor& type, int depth = 0);

Json FullValue(const FieldDescriptor& field, int depth) {
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_BOOL: return true;
    case FieldDescriptor::CPPTYPE_STRING: return "YWJj";  // also as bytes
    // The last value declared is taken because the first is the default in proto3, and a column
    // left unread would then look the same as one that was read.
    case FieldDescriptor::CPPTYPE_ENUM: return field.enum_type()->value(field.enum_type()->value_count() - 1)->name();
    case FieldDescriptor::CPPTYPE_MESSAGE: return FullRow(*field.message_type(), depth + 1);
    // 2^63 is one more than the largest signed number of 64 bits, so a reader that goes through
    // int64_t fails here.
    case FieldDescriptor::CPPTYPE_UINT64: return uint64_t{1} << 63;
    case FieldDescriptor::CPPTYPE_INT64: return int64_t{-1} << 62;
    default: return 7;
  }
}

Json FullRow(const Descriptor& type, int depth) {
  Json row = Json::Object();
  // The depth limit ends the recursion for messages that contain themselves; at depth 5 a message
  // becomes an empty object.
  for (int i = 0; i < type.field_count() && depth < 5; ++i) {
    const FieldDescriptor& field = *type.field(i);
    // Fields of a oneof exclude each other, so only the first of them gets a value.
    if (field.containing_oneof() != nullptr && field.containing_oneof()->field(0) != &field) continue;
    if (field.is_map()) {
      // Keys of a JSON object are text in any case, so a number as key is written "5".
      const bool isText = field.message_type()->map_key()->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
      const Json value = FullValue(*field.message_type()->map_value(), depth);
      row.Set(field.name(), Json::Object({{isText ? "key" : "5", value}}));
    } else if (field.is_repeated()) {
      // Two elements show a reader that keeps only one of them.
      row.Set(field.name(), Json::List({FullValue(field, depth), FullValue(field, depth)}));
    } else {
      row.Set(field.name(), FullValue(field, depth));
    }
  }
  return row;
}

TEST_F(PackTablesTest, EveryColumnIsRead) {
  for (const XlsxReader::TableInfo& table : XlsxReader::AllTables()) {
    const Json text = FullRow(*table.row.GetDescriptor());
    const std::unique_ptr<google::protobuf::Message> row(table.row.New()), same(table.row.New());
    ReadRow(text, *row, RealNumbers::AsFloat);
    // Protobuf's own JSON parser reads the same text and serves as the measure for ReadRow.
    ASSERT_TRUE(google::protobuf::util::JsonStringToMessage(text.Write(), same.get()).ok()) << text.Write();
    EXPECT_TRUE(AreEqual(*row, *same)) << row->ShortDebugString() << "\n" << same->ShortDebugString();
    if (table.fixedPointRow == nullptr) continue;
    const std::unique_ptr<google::protobuf::Message> fixed(table.fixedPointRow->New());
    // This row is only read, with no second message to compare it with; the test fails here if
    // ReadRow throws.
    ReadRow(FullRow(*table.fixedPointRow->GetDescriptor()), *fixed, RealNumbers::AsFloat);
  }
}

TEST_F(PackTablesTest, NumbersOf64BitsKeepThemAll) {
  Write("FesActorPageUnlockConf.json", R"([{"unlockParamPC": 18446744073709551615}])");
  Load(PackTables(folder));
  // A double holds 53 bits and would round this number up to 2^64, which no longer fits.
  EXPECT_EQ(Xlsx::FesActorPageUnlockConf()[0].UnlockParamPC(), UINT64_MAX);
}

TEST_F(PackTablesTest, WrongRowsAreNamedWithTheirLine) {
  struct Case {
    std::string name, text, error;
  };
  const Case cases[] = {
      {"HeroConfig.json", "[\n{\"id\": 1,\n\"colour\": 2}]", "HeroConfig.json:3: HeroConfig has no field colour"},
      {"HeroConfig.json", "[{\"id\": 1},\n{\"id\": 1}]",
       "HeroConfig.json:2: the key 1 is taken by the row at HeroConfig.json:1"},
      {"HeroConfig.json", "[{\"id\": 1},\n{\"id\": 2},\n{\"$like\": 1, \"id\": 2}]",
       "HeroConfig.json:3: the key 2 is taken by the row at HeroConfig.json:2"},
      {"HeroConfig.json", "[{\"id\": 1},\n{\"$like\": 3, \"id\": 2}]", "HeroConfig.json:2: no row before has the key 3"},
      {"HeroConfig.json", "[\n{\"id\": 3000000000}]", "HeroConfig.json:2: an integer of 32 bits expected, found 3000000000"},
      {"HeroConfig.json", "[\n{\"scale\": 1e50}]", "HeroConfig.json:2: the number is too large"},
      {"HeroConfig.json", "[\n{\"scale\": 3000000000}]",
       "HeroConfig.json:2: Value was either too large or too small for an Fp 3000000000"},
      {"HeroConfig.json", "[\n{\"id\": \"1\"}]", "HeroConfig.json:2: a number expected"},
      {"HeroConfig.json", "[\n{\"skin\": \"red\"}]", "HeroConfig.json:2: a list expected"},
      {"HeroConfig.json", "{}", "HeroConfig.json:1: a list of rows expected"},
      {"HeroConfig/a.json", "[{}", "HeroConfig/a.json:1: ',' or ']' expected, the text ends"},
      {"QuestConf.json", "[\n{\"platform\": \"Pcs\"}]", "QuestConf.json:2: EPlatformType has no Pcs"},
      {"Misc.json", "[\n{\"bless_misc\": {\n\"grade_weight_add_rate\": {\"a\": 1}}}]",
       "Misc.json:3: 'a' can't be a key of grade_weight_add_rate"},
      {"SkillDamage.json", "[\n{\"actorId\": 5}]",
       "SkillDamage.json:2: 5 is no HeroConfig.id or MonsterConfig.id or BulletConfig.id"},
      {"HeroConf.json", "[]", "HeroConf.json:1: there is no such table"},
  };
  for (const Case& c : cases) {
    // Each case starts from an empty folder, since a file left from the case before would add its
    // own error and ElementsAre allows exactly one.
    fs::remove_all(folder);
    Write(c.name, c.text);
    EXPECT_THAT(Errors(), ElementsAre(c.error));
  }
}

TEST_F(PackTablesTest, TheSampleGamesTablesAreSound) {
  Load(PackTables("content/Data/Xlsx"));
  Ref<HeroConfigFixedPointWrap> hero = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(103501);
  EXPECT_TRUE(hero->HasRenderConf());
  Ref<MonsterConfigFixedPointWrap> monster = XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(900001);
  EXPECT_TRUE(XlsxFixedPoint::Xlsx::MonsterAttrConfigFixedPoint().Get(monster->MonsterAttr(), 1));
  EXPECT_GT(XlsxFixedPoint::Xlsx::MiscFixedPoint()[0]->BattleMisc()->MinDamageByBaseDamageRatio().value, 0);
  for (LanguageSettingsRow device : Xlsx::LanguageSettings()) {
    for (const std::string& language : device.Lans()) EXPECT_TRUE(Xlsx::i18n().Get(language));
  }
  // A Get that finds nothing logs an error by default, so this also covers the lookups above.
  EXPECT_THAT(log, IsEmpty());
}

}  // namespace
}  // namespace zarn
