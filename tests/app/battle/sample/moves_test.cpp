/*
 * Gives the hero moves written as JSON inside the tests and checks what they do to a monster 1.2
 * to his right. Teach turns such a text into an action and adds it to the hero's own group, after
 * which ChangeAction can start it by name. The tests then run frames and look at positions, buffs,
 * hit points or the log. Numbers in the JSON and the expected results belong together, so change
 * them in step.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/player_grab.h"
#include "engine/core/data_reader.h"

namespace zarn {
namespace {

// Fights with moves that the sample's fighters don't have.
class MovesTest : public testing::Test {
 protected:
  // The action is prepared in a group of its own, so that OnLoaded touches none of the player's
  // other actions. ThrowProblems comes before that: a mistake in the JSON ends the test here
  // instead of showing up later as a move that does nothing. Clearing the cache at the end is what
  // lets the player's group take notice of the newcomer.
  void Teach(const Ptr<PlayerObj>& player, const std::string& action) {
    DataReader reader("action");
    ActionLogicGroup group;
    group._actions.push_back(reader.Create<GameActionLogic>(Json::Parse(action, Json::Mode::Lenient)));
    reader.ThrowProblems();
    group.OnLoaded();
    group._actions[0]->RebuildCacheConfigAtLoading();
    player->ActionMgr->m_ActionGroup->_actions.push_back(group._actions[0]);
    player->ActionMgr->m_ActionGroup->ClearCache();
  }

  BattleBench bench;
  Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(Fp(12) / 10);
};

TEST_F(MovesTest, GrabsHoldAndThrow) {
  Teach(hero, R"({Name: "grab", ActionType: "Attack", TotalDuration: 1,
    GrabStart: [{TimeRange: {Start: 0, Finish: 0.1}, FactionFilter: "enemy", HitBox: {Min: [0, 0], Max: [3, 3]}}],
    GrabTimeRange: [{TimeRange: {Start: 0, Finish: 0.6},
                     GrabEndHit: {HitData: {Victim: {Action: "push_back", Speed: [5, 5]}}}}],
    GrabControlFrames: [{TimeRange: {Start: 0, Finish: 0.6}, TargetAction: "hurt", Offset: [2, 0]}],
    GrabDamages: [{Time: 0.3, DamageMultiply: 0.5}]})");
  bench.Frame(5);
  // Drops what was logged so far, since the whole log is compared at the end.
  bench.TakeLog();
  hero->ActionMgr->ChangeAction("grab");
  bench.Frame(12);
  EXPECT_TRUE(hero->Grab->IsGrabbing());
  EXPECT_TRUE(monster->BuffMgr->BuffExist("grab_target"));
  // The Offset of the control frames holds the monster 2 in front of the hero at 0, away from its
  // own place at 1.2.
  EXPECT_NEAR(static_cast<double>(monster->PositionFp().x), 2, 0.01);
  bench.Until([&] { return !hero->Grab->IsGrabbing(); });
  bench.Frame(2);
  // The order is that of the move: the hold, the damage at 0.3 s, then the throw when the grab
  // ends. The multiplier of 0.5 makes 10 of the 20 that the throw does in full.
  EXPECT_EQ(bench.TakeLog(), "hero: grab\nmonster: hurt\nmonster: -10 HP\nmonster: -20 HP\nmonster: push_back\n");
  EXPECT_FALSE(monster->BuffMgr->BuffExist("grab_target"));  // which fixes the position
}

TEST_F(MovesTest, AurasReachWhoIsNear) {
  // At 9 it is well outside the range of 3, while the other monster at 1.2 is inside.
  const Ptr<PlayerObj> far = bench.Monster(9, Fp::Point05, "far");
  Teach(hero, R"({Name: "pray", ActionType: "Attack", TotalDuration: 1, Aurora: [{TimeConfig: {Start: 0.2}, Aurora: {
    FactionFilter: "enemy", ScanRange: {RangeX: {Min: -3, Max: 3}, RangeY: {Min: -3, Max: 3}},
    Buff: {Idx: "burn", Duration: 2}}}]})");
  hero->ActionMgr->ChangeAction("pray");
  bench.Frame(20);
  EXPECT_TRUE(monster->BuffMgr->BuffExist("burn"));
  EXPECT_FALSE(far->BuffMgr->BuffExist("burn"));
}

TEST_F(MovesTest, AurasOfBuffsReachWhoIsNearTimeAndAgain) {
  DataReader reader("buffs");
  BuffConfigAsset buffs;
  reader.Fill(buffs, Json::Parse(R"({BuffList: [{Idx: "halo", LogicArray: [{
    Type: "Aurora", OverTimeUpdateIntervalFp: 0.2, ParamSet: {ParamList: [
      {Key: "Buff", Value: "burn"}, {Key: "Dur", Value: "0.1"}, {Key: "TargetFilter", Value: "enemy"},
      {Key: "Radius", Value: "3,3"}, {Key: "CollisionCheck", Value: ""}]}}]}]})",
                                 Json::Mode::Lenient));
  reader.ThrowProblems();
  // Goes into the shared manager, which is why the cache is cleared at the end of the test.
  BuffConfigMgr::Instance()->TakeConfigs(buffs);

  const Ptr<PlayerObj> far = bench.Monster(9, Fp::Point05, "far");
  hero->BuffMgr->AddBuff("halo", 9, 1, 1, hero);
  // A wave comes every 0.2 s and its burn lasts 0.1 s, so the buff is gone before the next one.
  // Seeing it come and go twice proves that the aura repeats.
  for (int wave = 0; wave < 2; ++wave) {
    bench.Until([&] { return monster->BuffMgr->BuffExist("burn"); });
    bench.Until([&] { return !monster->BuffMgr->BuffExist("burn"); });
  }
  // He stands in the middle of his own aura, but the filter takes only enemies.
  EXPECT_FALSE(hero->BuffMgr->BuffExist("burn"));
  EXPECT_FALSE(far->BuffMgr->BuffExist("burn"));
  BuffConfigMgr::ClearCache();
}

TEST_F(MovesTest, ForceFieldsPushAway) {
  Teach(hero, R"({Name: "blow", ActionType: "Attack", TotalDuration: 1, ForceFields: [{
    TimeRange: {Start: 0, Finish: 0.5}, FactionFilter: "enemy", Strength: 4, Area: {Min: [0, 0], Max: [6, 3]}}]})");
  hero->ActionMgr->ChangeAction("blow");
  bench.Frame(60);
  // A strength of 4 for 0.5 s moves the monster by 2, from 1.2 to 3.2.
  EXPECT_NEAR(static_cast<double>(monster->PositionFp().x), 3.2, 0.2);
}

TEST_F(MovesTest, BulletsFlyAndHit) {
  Teach(hero, R"({Name: "throw", ActionType: "Attack", TotalDuration: 1, AddRoles: [{TimeConfig: {Start: 0.1},
    RoleId: 5001, StartActionEx: ["fly"], DuplicateEx: 2, TagV: "spark",
    Position: {OffsetX: 0.5, OffsetY: {expr: "0.5 + Dup * 0.4"}}}]})");
  hero->ActionMgr->ChangeAction("throw");
  bench.Frame(10);
  // DuplicateEx makes two bullets of one entry, and Dup in the expression sets them at different
  // heights. They are found by caster and tag; the group name is left empty.
  EXPECT_EQ(bench.battle->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(hero, "", "spark").Count(), 2);
  bench.Frame(30);
  EXPECT_LT(monster->Attr->HP(), Fp(40));
  EXPECT_TRUE(bench.battle->BulletMgr->BulletList.empty());
}

// Actions of two bodies may have the same names, and their hits the same numbers.
TEST_F(MovesTest, ANewBodyHitsAnew) {
  constexpr const char* blow = R"({Name: "blow", ActionType: "Attack", TotalDuration: 1, HitDataList: [{
    TickRange: {Start: 0, End: 1}, HitBox: {Min: [0, 0], Max: [3, 2]}, Victim: {DamageMultiply: 0.5}}]})";
  bench.TakeLog();
  for (int body = 0; body < 2; ++body) {
    // Set back for each body, so that both blows get the same hit number. The second must hurt
    // nevertheless: a hit remembered from the old body may not block one from the new.
    ActionHitData::s_UniqueIdAutoIncrement = 0;
    hero->ActionMgr->m_ActionGroup->_actions.clear();
    Teach(hero, blow);
    hero->ActionMgr->ChangeAction("blow");
    bench.Frame(5);
  }
  EXPECT_EQ(bench.TakeLog(), "hero: blow\nmonster: -10 HP\nmonster: -10 HP\n");
}

}  // namespace
}  // namespace zarn
