/*
 * Checks how regions bring monsters into a battle: in batches, by way of a trigger, from scripts,
 * and with their buffs in the region's fixed-point twin. Most tests share one region with five
 * monsters, which instruction lists call up by its name. A group's count of the living includes
 * those still to come, so it differs from the number of actors present. Deaths and new batches
 * take effect as frames pass, so each test lets some go by before it counts.
 */
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/map/fixed_twins.h"
#include "app/battle/spawn/npc_spawn_process_mgr.h"
#include "app/battle/spawn/spawn_regions.h"
#include "app/level/bench.h"

namespace zarn {
namespace {

// A region with five monsters in a row.
void AddNest(LevelBench& bench) {
  std::string monsters;
  // The shared tag lets a list address the monsters together, as `KillPlayers ID=tag:cub` does
  // below.
  for (int i = 0; i < 5; ++i) monsters += "{MonsterID: 900001, Tag: 'cub'},";
  bench.Add(
      "{name: 'Nest', transform: {localPosition: [5, 1, 0]}, components: [{$type: 'SpawnRegion', m_width: 4, GenPosType: "
      "'Grid', "
      "GridXCount: 5, GridYCount: 1, CollisionProcType: 'NoPush', FixedSpawnList: [" +
      monsters + "]}]}");
}

TEST(Waves, ComeInBatchesAndNeverTooMany) {
  LevelBench bench;
  AddNest(bench);
  const BattleNPCSpawnProcessMgr& groups = *bench.battle->NPCSpawnProcessMgr;
  // Counts the actors that are really there, to be set against the group's own count.
  const auto present = [&] { return bench.battle->PlayerObjMgr->FindByGroupId(3).Count(); };
  // Five monsters, two at a time and at most three at once: first 2, then just 1 of the next pair,
  // while the other two wait for room.
  const auto list = bench.List("Wave", {"SpawnFixRegionPlayers Pos=Nest;Group=3;NumPerBatch=2;Interval=0.2;MaxNum=3"});
  EXPECT_EQ(groups.GetAliveNPCCountByGroup(3), 5) << "they count before they come";
  list->DoStart();
  bench.Frame();
  EXPECT_EQ(present(), 2);
  bench.Frame(30);
  EXPECT_EQ(present(), 3);
  EXPECT_EQ(groups.GetAliveNPCCountByGroup(3), 5);
  EXPECT_TRUE(list->Executing());
  // One of the three dies, so of five there are four left, whether present or still waiting.
  bench.battle->PlayerObjMgr->FindByGroupId(3)[0]->AsPlayer()->Attr->SetHP(0);
  bench.Frame(15);
  EXPECT_EQ(groups.GetAliveNPCCountByGroup(3), 4);
  // Clears the field again and again, since each death makes room for those who wait. Nine rounds
  // are more than the four remaining monsters need.
  for (int i = 0; i < 9; ++i) {
    for (const Ptr<ActorBase>& monster : PlayerObjMgr::Actors(bench.battle->PlayerObjMgr->FindByGroupId(3)))
      monster->Attr->SetHP(0);
    bench.Frame(15);
  }
  EXPECT_EQ(groups.GetAliveNPCCountByGroup(3), 0);
  // The list runs as long as the group has somebody left, and can be started again after that with
  // its full number.
  EXPECT_FALSE(list->Executing());
  list->DoStart();
  bench.Frame();
  EXPECT_EQ(present(), 2) << "the same once more";
}

// Started anew by a region, it counts as before: what it was registered for the first time doesn't stay.
TEST(Waves, EndWhenARegionHasStartedThem) {
  LevelBench bench;
  AddNest(bench);
  const Ptr<PlayerObj> hero = bench.Hero(-9);
  // The list spawns all five at once, as a batch may have nine, kills them and waits until the
  // group is empty. Were the five from the first registration still counted beside the new ones,
  // the wait would not end and `clear` would not be noted.
  bench.Add(
      "{name: 'Gate', components: [{$type: 'TriggerRegion', m_width: 4, m_height: 4, DisableOnTrigger: true, "
      "EnterCallBack: {CallType: 'BLLInstruction', CallFunc: 'Ambush'}}], children: [{name: 'Ambush', components: [{"
      "$type: 'BLLInstructionComp', Lines: ['SpawnFixRegionPlayers Pos=Nest;Group=4;NumPerBatch=9', "
      "'KillPlayers ID=tag:cub', 'WaitForNPCGroupClearCheck Group=4', 'ScriptRun Func=note;Params=clear']}]}]}");
  bench.Frame(3);
  EXPECT_EQ(bench.TakeNotes(), "");
  hero->SetPositionFp({0, Fp::Point05});
  bench.Frame(5);
  EXPECT_EQ(bench.TakeNotes(), "clear");
  hero->SetPositionFp({-9, Fp::Point05});
  bench.Frame(3);
  // A second visit. The region has disabled itself, so no second `clear` may come.
  hero->SetPositionFp({0, Fp::Point05});
  bench.Frame(5);
  EXPECT_EQ(bench.TakeNotes(), "") << "once is enough";
}

TEST(Waves, CanComeFromScripts) {
  LevelBench bench;
  AddNest(bench);
  const Any nest(bench.battle->CurStageModel()->FindLogicRegionByName("Nest"));
  // Goes by the names of members, as a script does, so it also fails when one of them can no
  // longer be found under its name.
  const AnyList monsters = CallMember(nest, "GetMonstersToSpawn", {}).ToList();
  ASSERT_EQ(monsters.size(), 5u);
  EXPECT_EQ(GetMember(GetMember(monsters[0], "Data"), "MonsterID").ToInt(), 900001);
}

// Online, the region's twin has the buffs of its monsters.
TEST(Waves, KeepTheirBuffsOnline) {
  LevelBench bench;
  const auto nest = bench.Add(
      "{name: 'Nest', components: [{$type: 'SpawnRegion', m_width: 2.5, RandomWeight: 0.5, FixedSpawnList: [{}, "
      "{Buffs: [{Idx: 'burn', Duration: 1.25, Stack: 2}]}]}]}");
  AddFixedTwins(*nest);
  const auto twin = nest->GetComponent<SpawnRegionFixed>();
  ASSERT_TRUE(twin);
  EXPECT_EQ(twin->Width, Fp(2.5));
  EXPECT_EQ(twin->RandomWeight, Fp::Point5);
  ASSERT_EQ(twin->FixedSpawnList.Count(), 2);
  EXPECT_TRUE(twin->FixedSpawnList[0]->Buffs.empty());
  const BuffAddConfigFp& buff = twin->FixedSpawnList[1]->Buffs[0];
  EXPECT_EQ(buff.Idx + " " + buff.Duration.ToString() + " " + std::to_string(buff.Stack), "burn 1.25 2");
}

}  // namespace
}  // namespace zarn
