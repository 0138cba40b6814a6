#include "config/script_table.h"

#include "config/table_files.h"
#include "engine/core/type.h"
#include "xlsx.pb.h"
#include "xlsx_common.pb.h"

namespace zarn {
namespace {

class ScriptTableTest : public TableTest {
 protected:
  ScriptTableTest() { XlsxReader::ExposeTables(); }
  static Any Table(std::string_view name) { return GetMember(&GetType("Xlsx"), name); }
};

TEST_F(ScriptTableTest, RowsAreReadByTheNamesOfTheirFields) {
  HeroConfig hero;
  hero.set_id(3);
  hero.add_skin("plain");
  hero.add_skin("red");
  tables->files = {{"HeroConfig", TableOf(HeroConfig(), hero)}};
  const Any heroes = Table("HeroConfig");
  EXPECT_EQ(GetMember(heroes, "Count").ToInt(), 2);
  const Any row = CallMember(heroes, "Get", {3});
  EXPECT_EQ(GetMember(row, "Id").ToInt(), 3);
  EXPECT_EQ(GetMember(row, "Skin").ToList().at(1).ToText(), "red");
  EXPECT_EQ(GetMember(CallMember(heroes, "[]", {1}), "Id").ToInt(), 3);
  EXPECT_TRUE(CallMember(heroes, "[]", {2}).IsNone());
  EXPECT_EQ(GetMember(GetMember(heroes, "All").ToList().at(0), "Id").ToInt(), 0);
  EXPECT_THROW(SetMember(row, "Id", 4), TypeError);
}

TEST_F(ScriptTableTest, KeysHaveSeveralPartsAndThenALevel) {
  BulletConfig bullet;
  bullet.set_id(1);
  bullet.set_startaction("fly");
  tables->files = {{"BulletConfig", TableOf(bullet)}};
  const Any bullets = Table("BulletConfig");
  EXPECT_EQ(GetMember(CallMember(bullets, "Get", {1, "fly"}), "StartAction").ToText(), "fly");
  EXPECT_TRUE(CallMember(bullets, "Get", {1, "Fly", 0}).IsNone());
  EXPECT_TRUE(log.empty());
  EXPECT_TRUE(CallMember(bullets, "Get", {1, "Fly"}).IsNone());
  EXPECT_EQ(log, std::vector<std::string>{"Error: 表格 BulletConfig 中没有找到对应数据，Pk：(id, startAction)  1  Fly "});
  EXPECT_THROW(CallMember(bullets, "Get", {"fly", 1}), ArgumentError);
  EXPECT_THROW(CallMember(Table("Misc"), "Get", {1}), ArgumentError);
}

TEST_F(ScriptTableTest, SectionsAndMapsAreShownWhereTheyAre) {
  Misc misc;
  auto& weights = *misc.mutable_fes_actor_misc()->mutable_attr_score_map();
  weights[7] = 0.5;
  weights[2] = 1.5;
  tables->files = {{"Misc", TableOf(misc)}};
  const Any row = CallMember(Table("Misc"), "[]", {0});
  EXPECT_TRUE(GetMember(row, "BattleMisc").IsNone());
  const Any pairs = GetMember(GetMember(row, "FesActorMisc"), "AttrScoreMap");
  ASSERT_EQ(pairs.ToList().size(), 2u);
  EXPECT_EQ(pairs.ToList()[0].ToList()[0].ToInt(), 2);
  EXPECT_EQ(pairs.ToList()[0].ToList()[1].ToDouble(), 1.5);
}

}  // namespace
}  // namespace zarn
