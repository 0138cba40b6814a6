/*
 * Checks what scripts see of table rows and protobuf messages when they go through reflection:
 * types are found by name, and members are read, set and called on Any values. The table tests
 * fill the in-memory files of TableTest first and then reach a table as a static member of the
 * type Xlsx. The message tests make their objects by type name or from JSON, and look at
 * conversion, oneofs, merging and the lifetime of parts. Between them they fix which values are
 * read-only, which are shared with the native object, and which errors a script gets.
 */
#include "config/script_table.h"

#include <malloc.h>

#include "XlsxFixedPoint.pb.h"
#include "config/message_type.h"
#include "config/messages.h"
#include "config/table_files.h"
#include "config/xlsx_fixed_point/misc.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "engine/core/type.h"
#include "orvane/zarn/public/public.pb.h"
#include "xlsx.pb.h"
#include "xlsx_common.pb.h"

namespace zarn {
namespace {

// The base constructor has already installed the in-memory bridge when the tables are exposed.
// Table passes a pointer to the type, not an object, because the tables are static members.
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
  // The first row is a default message. It serializes to nothing, yet its record still has a
  // length, so it counts as a row with id 0.
  tables->files = {{"HeroConfig", TableOf(HeroConfig(), hero)}};
  const Any heroes = Table("HeroConfig");
  EXPECT_EQ(GetMember(heroes, "Count").ToInt(), 2);
  const Any row = CallMember(heroes, "Get", {3});
  EXPECT_EQ(GetMember(row, "Id").ToInt(), 3);
  EXPECT_EQ(GetMember(row, "Skin").ToList().at(1).ToText(), "red");
  // "[]" takes a position while Get takes a key: position 1 holds the row with id 3, and position
  // 2 is past the end and gives none.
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
  // The extra argument after the key parts is the log level. With 0 a miss is silent, as it is
  // with TryGet, which the empty log below confirms; without it a miss is reported as an error.
  EXPECT_TRUE(CallMember(bullets, "Get", {1, "Fly", 0}).IsNone());
  // TryGet returns a list of two: whether the row was found, then the row.
  EXPECT_EQ(GetMember(CallMember(bullets, "TryGet", {1, "fly"}).ToList().at(1), "Id").ToInt(), 1);
  EXPECT_FALSE(CallMember(bullets, "TryGet", {1, "Fly"}).ToList().at(0).ToBool());
  EXPECT_TRUE(log.empty());
  EXPECT_TRUE(CallMember(bullets, "Get", {1, "Fly"}).IsNone());
  // The text is compared whole, including the double blanks between the key parts and the one at
  // the end. "Error: " comes from the fixture's sink.
  EXPECT_EQ(log, std::vector<std::string>{"Error: 表格 BulletConfig 中没有找到对应数据，Pk：(id, startAction)  1  Fly "});
  EXPECT_THROW(CallMember(bullets, "Get", {"fly", 1}), ArgumentError);
  EXPECT_THROW(CallMember(Table("Misc"), "Get", {1}), ArgumentError);
}

TEST_F(ScriptTableTest, SectionsAndMapsAreShownWhereTheyAre) {
  Misc misc;
  auto& weights = *misc.mutable_fes_actor_misc()->mutable_attr_score_map();
  weights[7] = 0.5;
  // Inserted after 7 but expected first: a map reaches scripts as a list of [key, value] pairs in
  // ascending order of keys.
  weights[2] = 1.5;
  tables->files = {{"Misc", TableOf(misc)}};
  const Any row = CallMember(Table("Misc"), "[]", {0});
  const Any missing = GetMember(row, "BattleMisc");
  EXPECT_EQ(GetMember(missing, "MinDamageByBaseDamageRatio").ToDouble(), 0) << "reads as an empty one";
  // The empty section stands in for one the row lacks, so a write to it has to fail rather than
  // get lost.
  EXPECT_THROW(SetMember(missing, "MinDamageByBaseDamageRatio", 1), TypeError);
  const Any pairs = GetMember(GetMember(row, "FesActorMisc"), "AttrScoreMap");
  ASSERT_EQ(pairs.ToList().size(), 2u);
  EXPECT_EQ(pairs.ToList()[0].ToList()[0].ToInt(), 2);
  EXPECT_EQ(pairs.ToList()[0].ToList()[1].ToDouble(), 1.5);
}

TEST_F(ScriptTableTest, PartsThatARowLacksAreNone) {
  BaseActorPotentialConf plain, acting;
  plain.set_id(1);
  acting.set_id(2);
  // Calling mutable_ marks the part as present without filling it. That is the difference under
  // test: an absent TriggerInfo is none, a present but empty one is an object whose Id is 0.
  acting.mutable_trigger_info();
  BreedDungeonFunctionConf modifier;
  modifier.mutable_gamble_hp_recover();
  tables->files = {{"BaseActorPotentialConf", TableOf(plain, acting)}, {"BreedDungeonFunctionConf", TableOf(modifier)}};
  const Any potentials = Table("BaseActorPotentialConf");
  EXPECT_TRUE(GetMember(CallMember(potentials, "Get", {1}), "TriggerInfo").IsNone());
  EXPECT_EQ(GetMember(GetMember(CallMember(potentials, "Get", {2}), "TriggerInfo"), "Id").ToInt(), 0);
  const Any row = CallMember(Table("BreedDungeonFunctionConf"), "Get", {0});
  // Both members have the same message type, so finding a part by its type alone would return the
  // wrong one here.
  EXPECT_TRUE(GetMember(row, "HpRecover").IsNone()) << "of the same type as the one that is set";
  EXPECT_FALSE(GetMember(row, "GambleHpRecover").IsNone());
}

TEST_F(ScriptTableTest, RowsOfBattlesGiveFixedPointNumbers) {
  ::SkillAttrFixedPoint row;
  row.set_level(7);
  // The message stores raw fixed-point integers: half of Fp::ONE must come out as Fp::Point5.
  row.set_damage(Fp::ONE / 2);
  row.add_value(Fp::ONE);
  const auto view = MakeRef<SkillAttrFixedPointWrap>(std::make_shared<::SkillAttrFixedPoint>(row));
  const Any any{Ref<Object>(view)};
  EXPECT_EQ(GetMember(any, "Level").ToInt(), 7);
  EXPECT_EQ(GetMember(any, "Damage").ToFp(), Fp::Point5);
  view->Value()[0] = 3;  // what the view has converted is its own
  // The script reads the same converted list that native code has just changed, not a fresh
  // conversion of the row.
  EXPECT_EQ(GetMember(any, "Value").ToList().at(0).ToFp(), Fp(3));
  // Unlike rows of the tables above, these views accept new numbers from scripts. Lists are the
  // exception and can't be replaced.
  SetMember(any, "Damage", Fp(2));
  EXPECT_EQ(view->Damage(), Fp(2));
  EXPECT_THROW(SetMember(any, "Value", AnyList{}), TypeError);
  const Any copy = CallMember(any, "Clone", {});
  // The clone has a row of its own, otherwise the original's level would change to 8 as well.
  SetMember(copy, "Level", 8);
  EXPECT_EQ(view->Level(), 7);

  const Any misc{Ref<Object>(MakeRef<MiscFixedPointWrap>(std::make_shared<::MiscFixedPoint>()))};
  EXPECT_EQ(GetMember(GetMember(misc, "BattleMisc"), "MinDamageByBaseDamageRatio").ToFp(), Fp());
}

// The message types have to be exposed before GetType can find them, so the constructor does it
// ahead of each test. New calls the type's constructor without arguments, as a script would.
class Messages : public testing::Test {
 protected:
  Messages() { ExposeMessages(); }
  static Any New(std::string_view type) { return GetType(type).Construct({}); }
};

TEST_F(Messages, AreMadeAndWritten) {
  const Any change = New("orvane.zarn.ResourceChange");
  SetMember(change, "Count", 5);
  EXPECT_TRUE(GetMember(change, "Resource").IsNone());
  const Any first = New("orvane.zarn.ResourceChange"), second = New("orvane.zarn.ResourceChange");
  SetMember(second, "Count", 2);
  SetMember(change, "Changes", AnyList{first, second});
  EXPECT_EQ(GetMember(GetMember(change, "Changes").ToList().at(1), "Count").ToInt(), 2);
  // ToString leaves out fields at their default: `first` was never filled and is written as {},
  // and the unset resource doesn't appear.
  EXPECT_EQ(CallMember(change, "ToString", {}).ToText(), R"({"count":5,"changes":[{},{"count":2}]})");
  EXPECT_TRUE(CallMember(CallMember(change, "Clone", {}), "Equals", {change}).ToBool());
  EXPECT_THROW(SetMember(change, "Changes", AnyList{New("STAttr")}), ConversionError);
  // The list is converted as a whole before anything is replaced, so one element of the wrong type
  // leaves the two old ones in place.
  EXPECT_EQ(GetMember(change, "Changes").ToList().size(), 2u) << "what doesn't fit changes nothing";
  EXPECT_THROW(SetMember(change, "Count", "many"), ConversionError);

  const Any user = New("orvane.zarn.world.UserSummary");
  SetMember(user, "Name", "Ada");
  // A protobuf string has no null state; the refused write keeps the old text.
  EXPECT_THROW(SetMember(user, "Name", nullptr), ArgumentError);
  EXPECT_EQ(GetMember(user, "Name").ToText(), "Ada");
}

TEST_F(Messages, GoThroughJsonByTheirDescriptor) {
  const Type* const messages = &GetType("ProtoExtension");
  // The name lacks the first part of the package and still finds the message, whose full name is
  // then reported.
  const Any type = CallMember(messages, "GetDescriptor", {"zarn.ResourceChange"});
  EXPECT_EQ(GetMember(type, "FullName").ToText(), "orvane.zarn.ResourceChange");
  EXPECT_TRUE(CallMember(messages, "GetDescriptor", {"Nobody"}).IsNone());
  const Any change = CallMember(GetMember(messages, "Parser"), "Parse", {R"({"count": 5, "unheard": 1})", type});
  EXPECT_EQ(GetMember(change, "Count").ToInt(), 5);
  const std::string json = CallMember(GetMember(messages, "Formatter"), "Format", {change}).ToText();
  // The formatter writes empty lists too, while ToString omits them. The unknown JSON field above
  // was skipped without an error.
  EXPECT_NE(json.find("\"changes\":[]"), std::string::npos) << json;
}

TEST_F(Messages, TellWhichCaseOfAOneofIsSet) {
  const Any payload = New("STResourcePayload");
  EXPECT_EQ(GetMember(payload, "PayloadCase").ToInt(), 0);
  SetMember(payload, "Item", New("STItem"));
  EXPECT_EQ(GetMember(payload, "PayloadCase").ToInt(), 3);
  SetMember(payload, "Avatar", 9);
  // The number is taken from the nested enumeration, which ties the case a script reads to the
  // constant it compares with. Setting Avatar has displaced Item, as both belong to one oneof.
  EXPECT_EQ(GetMember(payload, "PayloadCase").ToInt(),
            GetType("STResourcePayload.PayloadOneofCase").FindEnumerator("Avatar")->value);
  EXPECT_TRUE(GetMember(payload, "Item").IsNone());
  CallMember(payload, "ClearPayload", {});
  EXPECT_EQ(GetMember(payload, "PayloadCase").ToInt(), 0);
  SetMember(payload, "Avatar", 9);
  // Avatar is the case that is set here, yet assigning null to Item clears the oneof all the same.
  SetMember(payload, "Item", nullptr);
  EXPECT_EQ(GetMember(payload, "PayloadCase").ToInt(), 0) << "whichever was set";
}

TEST_F(Messages, AreMergedWithWhatScriptsHold) {
  const Any change =
      MessageToAny(ProtoExtension::FromJson("STResourceEx", R"({"payload": {"item": {"id": 7, "count": 2}}})"));
  const Any item = GetMember(GetMember(change, "Payload"), "Item");
  CallMember(change, "MergeFrom",
             {MessageToAny(ProtoExtension::FromJson("STResourceEx", R"({"payload": {"item": {"count": 3}}})"))});
  // `item` was fetched before the merge and sees its result: the part is merged in place, count
  // becomes 3 and id stays 7 because the other message doesn't set it.
  EXPECT_EQ(CallMember(item, "ToString", {}).ToText(), R"({"id":7,"count":3})");
  CallMember(change, "MergeFrom", {MessageToAny(ProtoExtension::FromJson("STResourceEx", R"({"payload": {"avatar": 5}})"))});
  // The merge switched the oneof to avatar and so dropped the item from the message. The script's
  // reference must keep the old contents.
  EXPECT_EQ(GetMember(item, "Id").ToInt(), 7) << "no longer a part of it";
  // Merging a message with itself has to leave it as it is.
  CallMember(change, "MergeFrom", {change});
  EXPECT_EQ(CallMember(change, "ToString", {}).ToText(), R"({"payload":{"avatar":5}})");
  EXPECT_THROW(CallMember(change, "MergeFrom", {New("STItem")}), ConversionError);
}

TEST_F(Messages, BringTheEnumerationsOfAllFiles) {
  // Registering enumerations by walking from message to message would miss this one.
  EXPECT_EQ(GetType("EWorldRoomFuncType").FindEnumerator("Start")->value, 3) << "its file has no messages";
}

// Made by a script, and by native code.
TEST_F(Messages, PartsStayUsableWhateverBecomesOfTheWhole) {
  for (const bool isNative : {false, true}) {
    Any part, element;
    {
      const auto native = std::make_shared<orvane::zarn::ResourceChange>();
      const Any change = isNative ? MessageToAny(native) : New("orvane.zarn.ResourceChange");
      SetMember(change, "Item", New("orvane.zarn.Item"));
      SetMember(change, "Changes", AnyList{New("orvane.zarn.ResourceChange")});
      part = GetMember(change, "Item");
      element = GetMember(change, "Changes").ToList().at(0);
      // Both parts are detached while the whole is still alive; then the whole goes at the end of
      // the block. What was read before has to survive both steps.
      SetMember(change, "Item", nullptr);
      SetMember(change, "Changes", AnyList{});
    }
    // Writing and reading back shows that the element's storage is still its own.
    SetMember(element, "Count", 3);
    EXPECT_EQ(GetMember(element, "Count").ToInt(), 3);
    EXPECT_EQ(CallMember(part, "ToString", {}).ToText(), "{}");
  }
}

TEST_F(Messages, ReplacedPartsAreFreed) {
  const Any change = New("orvane.zarn.ResourceChange"), element = New("orvane.zarn.ResourceChange");
  const auto replaceMany = [&] {
    // Each call replaces ten elements, so a run drops about 100,000 of them.
    for (int i = 0; i < 10'000; ++i) SetMember(change, "Changes", AnyList(10, element));
    return mallinfo2().uordblks;
  };
  // The first run lets caches and capacities grow, so that the second should need hardly any more.
  // The allowance of 1,000,000 bytes is ten per replaced element, less than a leaked message would
  // take.
  const size_t before = replaceMany();
  EXPECT_LT(replaceMany(), before + 1'000'000);
}

}  // namespace
}  // namespace zarn
