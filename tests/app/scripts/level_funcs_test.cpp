/*
 * Calls level functions by name with their parameters as one line of text, and looks at what
 * happens to players, triggers and map elements. Players are named inside that text, by index or
 * by id, so parsing is tested along with the effect. The last test covers the helpers for lists
 * and for waiting that scripts use.
 */
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/map/fixed_twins.h"
#include "app/battle/map/stage_map_model.h"
#include "app/scripts/runtime/script_support.h"
#include "math/online_battle.h"
#include "math/physics/physics_utility.h"
#include "script_bench.h"

namespace zarn {
namespace {

TEST(LevelFuncs, ActOnPlayersAndTriggers) {
  ScriptBench bench;
  const Ptr<PlayerObj> hero = bench.hero;
  const auto call = [&](const std::string& given, const char* name, const char* params) {
    return bench.Do(given, [&](const Any&) { BLLScriptManager::Call(nullptr, name, params); });
  };
  EXPECT_EQ(call("", "TeamPveHoldLogicStart", "12.5"),
            "hero: 2103 12.5 s; hero: 2207 12.5 s; foe: 2103 12.5 s; foe: 2207 12.5 s");
  EXPECT_EQ(call("hero+2103=9 | foe+2207=9", "TeamPveHoldLogicEnd", ""), "hero: no 2103; foe: no 2207");
  // The spaces around ' Player:0 ' must not matter. The hero, who is player 0, lands at 2, where
  // the foe with id 900001 stands.
  EXPECT_EQ(call("", "PlayerWrapMoveTransparent", "'0', 'Player:id:900001', ' Player:0 ', 2, True"),
            "hero: does drop; hero: at 2,0.05; hero: chongdong_2 1 s");
  EXPECT_EQ(call("", "SetPlayerPosXToMapElement", "'0', 'Player:0', 4"), "hero: at 4,0.05");
  EXPECT_EQ(call("2123=1", "SetTriggerCD", "21234, 7"), "nothing");
  // The call names 21234 and the trigger comes from passive 2123, so the last digit belongs to the
  // trigger and not to the passive.
  EXPECT_EQ(hero->TriggerMgr->GetAllTriggers(true)[0]->CDRemain, 7);
  EXPECT_EQ(BLLScriptManager::Call(nullptr, "IsPc", "").ToInt(), 0);

  const Ref<ParamSet> objects = MakeRef<ParamSet>();
  objects->SetObj("player", hero);
  BLLScriptManager::Call(nullptr, "SetActorExtParams", "ExtParams:'a=5;b=fox'", objects);
  EXPECT_EQ(hero->ExtParams->GetI("a"), 5);
}

TEST(LevelFuncs, MoveElementsWithTheirColliders) {
  ScriptBench bench;
  OnlineBattle online;
  PhysicsUtility::InitPhysics(2);
  StageMapModel& stage = *bench.battle->CurStageModel();
  const Ptr<GameObject> door = GameObject::Create("Door", &stage.Logic->transform());
  door->layer = static_cast<int>(LayerHelper::ObjectLayer::Solid);
  door->AddComponent<MapElement>()->SetType(MapElementType::Organ);
  door->AddComponent<BoxCollider2D>()->SetOffset({0, 0.5f});
  // The fixed-point twins are made after the collider has its offset and before the physics world
  // is built from them. RefreshMapElementCache then lets the call find the door by name.
  AddFixedTwins(*door);
  PhysicsUtility::InitPhysicsWorldByLogic(*door, {});
  stage.RefreshMapElementCache(true);
  bench.battle->BattleTimeDeltaInFrame = Fp::Point5;
  BLLScriptManager::Call(nullptr, "MapElementDeltaMove", "Door, 6, 2");
  // The movement is per second: 6 and 2 over a frame of 0.5 s give 3 and 1. The collider follows
  // with its offset of 0.5, so it is at 1.5.
  EXPECT_EQ(door->GetComponent<MapElement>()->GetGlobalPosFp(), Fp2(3, 1));
  EXPECT_EQ(door->GetComponent<CorvexPhysics::Hybrid::B2BoxCollider2D>()->GetB2Transform().Position, Fp2(3, Fp(1.5)));
  PhysicsUtility::InitPhysics(0);
}

TEST(ScriptSupport, SplicesAndWaits) {
  List<int> list{1, 2, 3, 4};
  EXPECT_EQ(ListExtensionsFromTs::Splice(list, 1, 2), (List<int>{2, 3}));
  EXPECT_EQ(list, (List<int>{1, 4}));
  // Only one element is left from index 1 on, so taking two throws, and the list must stay as it
  // was.
  EXPECT_THROW(ListExtensionsFromTs::Splice(list, 1, 2), IndexError);
  EXPECT_EQ(list, (List<int>{1, 4}));

  Bench loop;
  EXPECT_TRUE(AsyncUtils::WaitUntil([] { return true; }, 1, 0).IsCompleted());
  // The condition stays true, so only the time limit can end this wait. Its Result then throws
  // instead of returning as if the condition had been met.
  const Task<> never = AsyncUtils::WaitWhile([] { return true; }, 1, 20);
  while (!never.IsCompleted()) MainLoop::Step(1 / 60.0);
  EXPECT_THROW(never.Result(), InvalidOperationError);
}

}  // namespace
}  // namespace zarn
