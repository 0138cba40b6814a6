/*
 * Checks how a battle keeps track of its actors: ids, searches, lent lists, reuse of dead actors,
 * the choice of main players and the counting of spawn groups. Actors are made through the bench,
 * through CreateNpc or through BattleUtils, and the tests then question PlayerObjMgr or the
 * managers beside it. Several answers depend on time, since lent lists are emptied in LateUpdate
 * and the actor list is read after a frame has passed.
 */
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/spawn/npc_spawn_process_mgr.h"

namespace zarn {
namespace {

using testing::ElementsAre;

TEST(ActorRegistry, GivesIdsInOrderAndFindsActors) {
  BattleBench bench;
  // The declarators of one declaration are evaluated from left to right, so the hero surely gets
  // the first id and the monsters the two after it.
  const Ptr<PlayerObj> hero = bench.Hero(0), first = bench.Monster(3), second = bench.Monster(5);
  EXPECT_EQ(second->UniqueId, hero->UniqueId + 2);
  PlayerObjMgr& registry = *bench.battle->PlayerObjMgr;
  EXPECT_EQ(registry.FindByUniqueId(hero->UniqueId + 1), first);
  EXPECT_EQ(registry.FindPlayersByTag("Monster").Count(), 2);
  EXPECT_EQ(registry.FindPlayersByBaseID(103501).Count(), 1);
  second->SetCaster(hero);
  EXPECT_THAT(registry.FindPlayersByCaster(hero), ElementsAre(Ptr<ActorBase>(second)));
  EXPECT_EQ(BattleUtils::KillSummonedPlayersByCaster(hero), 1);
}

TEST(ActorRegistry, LendsListsUntilTheTickEnds) {
  BattleBench bench;
  bench.Monster(3);
  // This has to be a reference. A copy would neither share the address compared below nor become
  // empty when the tick ends.
  const PlayerObjMgr::Actors& found = bench.battle->PlayerObjMgr->FindPlayersByTag("Monster");
  List<Ptr<ActorBase>>& own = BattleBase::GetTempActorList(TempListClearType::Manual);
  EXPECT_NE(&found, &own);
  bench.battle->LateUpdate(0);
  EXPECT_TRUE(found.empty());
  BattleBase::ReleaseTempActorList(own);
  BattleBase::ReleaseTempActorList(own);  // counts once
  // If the second release had put the list back twice, both of these calls would get the same
  // list, and two users would overwrite each other's results.
  const auto& first = BattleBase::GetTempActorList(TempListClearType::PerTick);
  const auto& second = BattleBase::GetTempActorList(TempListClearType::PerTick);
  EXPECT_EQ(&first, &own);
  EXPECT_NE(&second, &own);
}

TEST(ActorRegistry, ReusesOnlyWhomNobodyKnows) {
  BattleBench bench;
  const Ptr<PlayerObj> caster = bench.Monster(3), servant = bench.Monster(5);
  servant->SetCaster(caster);
  caster->DeactivateOnDeadEnd();
  bench.Frame();
  PlayerObjMgr& registry = *bench.battle->PlayerObjMgr;
  EXPECT_EQ(registry.ActorList.Count(), 1);
  // The servant still names the dead monster as its caster. Reusing that object now would turn a
  // stranger into the servant's caster, so a new one is made.
  EXPECT_NE(bench.Monster(7), caster);
  // Both links are cut before the object is expected to come back for the next monster.
  servant->SetCaster(nullptr);
  servant->SetRootCaster(nullptr);
  EXPECT_EQ(bench.Monster(9), caster);
}

TEST(ActorRegistry, OrdersMonstersInFrontOfEachOther) {
  BattleBench bench;
  for (int i = 0; i < 100; ++i) bench.battle->CreateNpc(900001, "", 3, 0);
  // The counter stands at 1 after a hundred monsters, so it begins anew instead of growing with
  // their number.
  EXPECT_EQ(bench.battle->PlayerObjMgr->m_incSortingOrder, 1);
}

TEST(ActorRegistry, ReportsMonstersThatItDoesNotKnow) {
  BattleBench bench;
  EXPECT_FALSE(bench.battle->CreateNpc(1, "", 0, 0));
  EXPECT_NE(bench.TakeErrors(), "");
  EXPECT_TRUE(bench.battle->PlayerObjMgr->ActorList.empty());
}

TEST(MainPlayers, AreTheLocalOneOrAllWhoLive) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  hero->Attr->SetHP(0);
  // Alone, the local player counts even with no health left. In local coop the dead are left out,
  // unless the dual mode call asks for them with true.
  EXPECT_THAT(bench.battle->GetAllMainPlayers(), ElementsAre(hero));
  bench.battle->IsLocalCoopMode = true;
  EXPECT_THAT(bench.battle->GetAllMainPlayers(), ElementsAre());
  EXPECT_THAT(bench.battle->GetAllMainPlayersForDualMode(true), ElementsAre(hero));
}

TEST(Spawning, TellsMonstersTheirGroup) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto spawn = [&](Fp x) {
    // The group number travels as text in the parameters, and the faction comes from the hero who
    // is passed along.
    return BattleUtils::SpawnMonster(900001, {x, 0}, -1, 0, hero, nullptr, MakeRef<ParamSet>("group=3"), "stand", "", true);
  };
  const Ptr<PlayerObj> first = spawn(4), second = spawn(6);
  EXPECT_EQ(first->GroupID, 3);
  EXPECT_EQ(first->Faction, hero->Faction);
  EXPECT_EQ(bench.battle->NPCSpawnProcessMgr->GetAliveNPCCountByGroup(3), 2);
  second->Attr->SetHP(0);
  // A monster without health no longer counts, although its object still exists. A destroyed one
  // must not count either, so the number goes from 2 to 1 to 0.
  EXPECT_EQ(bench.battle->NPCSpawnProcessMgr->GetAliveNPCCountByGroup(3), 1);
  GameObject::DestroyImmediate(first->gameObject());
  EXPECT_EQ(bench.battle->NPCSpawnProcessMgr->GetAliveNPCCountByGroup(3), 0);
}

}  // namespace
}  // namespace zarn
