/*
 * Tests the views that give native code fixed-point numbers from protobuf rows. A view shares
 * ownership of its row in `data`: single numbers are converted on each access and written through,
 * lists of numbers are converted into a copy the view keeps, and other collections work on the
 * message directly. The tests follow who sees a write, what stays alive once table or parent is
 * gone, and which setters refuse. The last two leave the views aside and check the generated
 * messages themselves.
 */
#include <gmock/gmock.h>

#include "XlsxFixedPoint.pb.h"
#include "config/fp_converter.h"
#include "config/xlsx_fixed_point/battle_misc.h"
#include "config/xlsx_fixed_point/breed_dungeon_misc.h"
#include "config/xlsx_fixed_point/fes_actor_misc.h"
#include "config/xlsx_fixed_point/misc.h"
#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "config/xlsx_fixed_point/player_battle_trigger_detail.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "config/xlsx_fixed_point/skill_mp_slot.h"
#include "table_files.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The LL matters: shifting a 32-bit int by 32 is undefined.
constexpr int64_t one = 1LL << 32;

::MonsterAttrConfigFixedPoint Attributes(uint32_t id, int64_t hp) {
  ::MonsterAttrConfigFixedPoint row;
  row.set_id(id);
  row.set_hp(hp);
  return row;
}

TEST_F(TableTest, NumbersComeOutBitForBit) {
  // The extremes reveal a detour through double, in which INT64_MAX and INT64_MAX - 1 both round
  // to 2^63.
  for (int64_t raw : {one, -one / 2, int64_t{0}, INT64_MAX, INT64_MAX - 1, INT64_MIN}) {
    MonsterAttrConfigFixedPointWrap view(std::make_shared<::MonsterAttrConfigFixedPoint>(Attributes(1, raw)));
    EXPECT_EQ(view.Hp().value, raw);
    view.SetAttack(view.Hp());
    EXPECT_EQ(view.data->attack(), raw);
  }
}

TEST_F(TableTest, WritesReachTheRowForEveryReader) {
  // The loader asks for this file under the name of the view class, not of the message.
  tables->files["MonsterAttrConfigFixedPointWrap"] = TableOf(Attributes(1, one), Attributes(2, one));
  auto& loader = XlsxFixedPoint::Xlsx::MonsterAttrConfigFixedPoint();
  // Refs are compared by identity. Access by key returns one kept view, access by position a
  // different one, though both stand on the same row, as the write below shows.
  EXPECT_FALSE(loader.Get(1, 0) == loader[0]);
  EXPECT_TRUE(loader.Get(1, 0) == loader.Get(1, 0));

  loader.Get(1, 0)->SetHp(Fp::RawFp(5 * one));
  EXPECT_EQ(loader[0]->Hp().value, 5 * one);

  // Clone copies the row too, so setting the copy to 0 leaves 5 * one in the table.
  Ref<MonsterAttrConfigFixedPointWrap> copy = loader[0]->Clone();
  copy->SetHp(Fp::RawFp(0));
  EXPECT_EQ(loader[0]->Hp().value, 5 * one);
}

TEST_F(TableTest, AViewOutlivesItsTable) {
  tables->files["MonsterAttrConfigFixedPointWrap"] = TableOf(Attributes(1, one));
  Ref<MonsterAttrConfigFixedPointWrap> view = XlsxFixedPoint::Xlsx::MonsterAttrConfigFixedPoint()[0];
  XlsxReader::XlsxLoaderCenter::ForgetTables();
  // The view shares the row, and the table's release doesn't free it.
  EXPECT_EQ(view->Hp().value, one);
}

TEST_F(TableTest, ListsOfNumbersBelongToTheView) {
  auto row = std::make_shared<::SkillAttrFixedPoint>();
  for (int64_t raw : {one, -one}) row->add_value(raw);
  SkillAttrFixedPointWrap view(row), other(row);
  EXPECT_THAT(view.Value(), ElementsAre(Fp::RawFp(one), Fp::RawFp(-one)));
  // The same address twice: the list is converted once and kept, so a reference to it stays good
  // for later calls.
  EXPECT_EQ(&view.Value(), &view.Value());

  view.Value()[0] = Fp::RawFp(7);
  view.Value().push_back(Fp::RawFp(8));
  EXPECT_THAT(view.Value(), ElementsAre(Fp::RawFp(7), Fp::RawFp(-one), Fp::RawFp(8)));
  // Changes to the list don't go back to the row, unlike those made with setters such as SetHp.
  // The second view therefore still sees the old numbers.
  EXPECT_THAT(row->value(), ElementsAre(one, -one));
  EXPECT_THAT(other.Value(), ElementsAre(Fp::RawFp(one), Fp::RawFp(-one)));
}

TEST_F(TableTest, OtherListsAreTheMessagesOwn) {
  Ref<SkillActivateFixedPointWrap> skill = SkillActivateFixedPointWrap::Create();
  skill->StartTrigger().Add("a");
  skill->StartTrigger().Add("b");
  skill->StartTrigger().Set(0, "c");
  EXPECT_THAT(skill->data->starttrigger(), ElementsAre("c", "b"));
  skill->StartTrigger().Clear();
  EXPECT_EQ(skill->StartTrigger().Count(), 0);
  EXPECT_THROW(skill->StartTrigger()[0], IndexError);

  // Add returns a view of the element inside the message, so setting its slot shows up in
  // skill->data at once.
  Ref<SkillMpSlotFixedPointWrap> slot = skill->Mps().Add();
  slot->SetSlot(3);
  EXPECT_EQ(skill->Mps()[0]->Slot(), 3);
  EXPECT_EQ(skill->data->mps(0).slot(), 3);
}

TEST_F(TableTest, CollectionsCantBeReplaced) {
  PlayerBattleTriggerDetailFixedPointWrap view(std::make_shared<::PlayerBattleTriggerDetailFixedPoint>());
  view.OPBuff().Add("a");
  // Each lambda has a type of its own; wrapping them in std::function lets one loop check both
  // setters. The second assigns the list to itself, which must be refused as well.
  for (const std::function<void()>& replace : {std::function<void()>([&] { view.SetValue({Fp::RawFp(1)}); }),
                                               std::function<void()>([&] { view.SetOPBuff(view.OPBuff()); })}) {
    try {
      replace();
      FAIL();
    } catch (const NotImplementedError& error) {
      EXPECT_STREQ(error.what(), "This setter should not be called, otherwise the inner data will be changed.");
    }
  }
  // The refusal comes before any change: the entry added earlier is still there and no number was
  // added.
  EXPECT_THAT(view.data->opbuff(), ElementsAre("a"));
  EXPECT_THAT(view.Value(), IsEmpty());
}

TEST_F(TableTest, SectionsAreReadThroughViewsOfTheirOwn) {
  Ref<MiscFixedPointWrap> misc = MiscFixedPointWrap::Create();
  EXPECT_FALSE(misc->HasBattleMisc());
  EXPECT_EQ(misc->BattleMisc()->TipHpLow().value, 0);
  EXPECT_FALSE(misc->HasBattleMisc()) << "reading adds nothing";

  misc->data->mutable_battle_misc()->set_tip_hp_low(one);
  // Every call makes a new view, but all of them share the section in the message: what one
  // temporary view writes, the next one reads.
  EXPECT_FALSE(misc->BattleMisc() == misc->BattleMisc());
  misc->BattleMisc()->SetTipHpLow(Fp::RawFp(3));
  EXPECT_EQ(misc->BattleMisc()->TipHpLow().value, 3);

  Ref<BattleMiscFixedPointWrap> kept = misc->BattleMisc();
  misc = nullptr;
  EXPECT_EQ(kept->TipHpLow().value, 3) << "a part keeps its row alive";
}

TEST_F(TableTest, MapsAreWalkedByAscendingKey) {
  FesActorMiscFixedPointWrap view(std::make_shared<::FesActorMiscFixedPoint>());
  // A protobuf map has no order of its own, hence the mixed insertion: the view has to sort.
  for (uint32_t key : {30, 10, 20}) (*view.data->mutable_attr_score_map())[key] = key * one;
  std::vector<uint32_t> keys;
  for (const auto& [key, value] : view.AttrScoreMap()) keys.push_back(key);
  EXPECT_THAT(keys, ElementsAre(10, 20, 30));
  EXPECT_EQ(view.AttrScoreMap().at(20u).value, 20 * one);

  Ref<MiscFixedPointWrap> misc = MiscFixedPointWrap::Create();
  // This map, unlike the one of numbers above, is written through to the message.
  misc->SubtitlesOverride().Set("b", 2);
  misc->SubtitlesOverride().Set("a", 1);
  EXPECT_THAT(misc->SubtitlesOverride().Keys(), ElementsAre("a", "b"));
  EXPECT_EQ(misc->data->subtitles_override().at("b"), 2);
  // Looking up an absent key throws and doesn't insert it, as operator[] of a std::map would.
  EXPECT_THROW(misc->SubtitlesOverride()["c"], KeyNotFoundError);
}

// Stored rows may hold what a writer never writes.
TEST(FixedPointRows, ParseWhateverTheFormatAllows) {
  ::SkillAttrFixedPoint row;
  // value = 6, one by one, then packed; field 100 is unknown.
  ASSERT_TRUE(row.ParseFromString(std::string("\x30\x01\x32\x02\x02\x03\xa0\x06\x05", 9)));
  EXPECT_THAT(row.value(), ElementsAre(1, 2, 3));
  // Writing brings the field into one packed run: 0x32 is field 6 with a length, here 3. The
  // unknown field is kept and follows the known ones.
  EXPECT_EQ(row.SerializeAsString(), std::string("\x32\x03\x01\x02\x03\xa0\x06\x05", 8));
}

TEST(FixedPointRows, MessagesStandInTheOrderOfTheFile) {
  const google::protobuf::FileDescriptor& file = *::MiscFixedPoint::descriptor()->file();
  // An assertion, since the positions below are valid only if the file has that many messages. A
  // message inserted ahead of these shifts their positions and fails the test.
  ASSERT_EQ(file.message_type_count(), 74);
  EXPECT_EQ(file.message_type(30)->name(), "GrimholdMiscFixedPoint");
  EXPECT_EQ(file.message_type(40)->name(), "SelkaMiscFixedPoint");
  EXPECT_EQ(file.message_type(73)->name(), "STMonsterEnvTriggerFixedPoint");
  EXPECT_EQ(::BreedDungeonMiscFixedPoint::descriptor()->nested_type(11)->name(), "AddSanBuffRecoverFixedPoint");
}

}  // namespace
}  // namespace zarn
