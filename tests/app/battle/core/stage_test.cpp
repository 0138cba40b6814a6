#include "app/battle/bench.h"
#include "app/battle/map/battle_time_animation.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/regions.h"
#include "app/battle/map/scene_carry_platform.h"

namespace zarn {
namespace {

using testing::HasSubstr;

Ptr<MapElement> AddElement(BattleBase& battle, const std::string& name, MapElementType type) {
  const auto element = GameObject::Create(name, &battle.CurStageModel()->Logic->transform())->AddComponent<MapElement>();
  element->SetType(type);
  return element;
}

TEST(Stages, FindTheirElements) {
  BattleBench bench;
  StageMapModel& stage = *bench.battle->CurStageModel();
  EXPECT_TRUE(stage.FindLogicRegionByName("BoundsBase"));
  const Ptr<MapElement> door = AddElement(*bench.battle, "Door", MapElementType::Organ);
  AddElement(*bench.battle, "Nothing", MapElementType::None);
  EXPECT_FALSE(stage.FindMapElementByName("Door"));  // nobody has looked since
  stage.RefreshMapElementCache(true);
  EXPECT_EQ(stage.FindMapElementByName("Door"), door);
  EXPECT_FALSE(stage.FindMapElementByName("Nothing"));
  NamedObject::DestroyImmediate(&door->gameObject());
  EXPECT_FALSE(stage.FindMapElementByName("Door"));
  EXPECT_TRUE(bench.battle->MapMgr->FindLogicRegionByName("BoundsBase"));
}

TEST(Stages, GoOneFrameAfterTheNextHasCome) {
  BattleBench bench;
  const Ptr<GameObject> old = bench.battle->CurStageModel()->Model;
  int finished = 0;
  bench.battle->EnterStage(bench.battle->BattleContextBase, [&] { ++finished; });
  EXPECT_EQ(finished, 0);
  EXPECT_FALSE(old->activeSelf());
  bench.Frame(2);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(old);
}

TEST(Stages, AreEnteredEmptyWhenTheyAreMissing) {
  BattleBench bench;
  bench.battle->BattleContextBase->Stage = "Stage09/none";
  bench.battle->EnterStage(bench.battle->BattleContextBase, nullptr);
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Stage09/none"));
  EXPECT_FALSE(bench.battle->MapMgr->FindMapElementByName("BoundsBase"));
  bench.Frame(2);
}

TEST(Stages, ComeFromTheCacheWithTheirColliders) {
  BattleBench bench;
  MapMgr& stages = *bench.battle->MapMgr;
  stages.CacheStageModel("Stage01/101001");
  const Ref<StageMapModel> cached = stages.CachedStageModels[0];
  EXPECT_FALSE(cached->Active());
  stages.StageEnter("Stage01/101001", nullptr);
  EXPECT_EQ(stages.CurStageModel(), cached);
  EXPECT_TRUE(stages.CachedStageModels.empty());
  EXPECT_LT(BattleUtils::GroundHeight({0, 2}), Fp(3));
}

TEST(Bounds, LeaveAMarginToTheWalls) {
  BattleBench bench;
  bench.battle->SetCamAndPlayerBoundsRegion(RectFp(0, 0, 20, 10), false, {});
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(Fp::Point5, 0, 19, 10));
  bench.battle->SetAirWallDistance(1, 2, true);
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(1, 0, 17, 10));
}

TEST(Bounds, OpenWhereHeroesComeInAndGo) {
  BattleBench bench;
  bench.battle->SetAirWallDistance(0, 0, false);
  BattleUtils::SetBornSceneBounds();
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(-30, -2, 45, 20));
  BattleUtils::SetExitSceneBounds(true);
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(-20, -2, 44, 20));
  BattleUtils::SetExitSceneBoundsByExitPostion(true);
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(-20, -2, 40, 20));
  EXPECT_EQ(BattleUtils::GetBornPositionFloat(), Vector2(-15, 0));
}

TEST(Interactables, AreUsedByWhoStandsNear) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto add = [](float x) {
    const auto obj = GameObject::Create("Chest")->AddComponent<InteractableObj>();
    obj->transform().SetPosition({x, 0, 0});
    return obj;
  };
  const Ptr<InteractableObj> far = add(0.9f), near = add(0.5f);
  int uses = 0;
  bench.battle->BattleJs->JsPlayerInteract = [&](Ptr<InteractableObj>) { ++uses; };
  Ptr<InteractableObj> shown;
  bench.battle->BattleJs->JsInteractableObjChange = [&](Ptr<InteractableObj> obj) { shown = obj; };
  bench.Frame();
  EXPECT_EQ(shown, near);
  near->OnInteract(hero);
  near->CanInteract = false;
  near->OnInteract(hero);
  EXPECT_EQ(uses, 1);
  near->gameObject().SetActive(false);
  bench.Frame();
  EXPECT_EQ(shown, far);
  NamedObject::DestroyImmediate(&far->gameObject());
  EXPECT_FALSE(shown);
}

TEST(Platforms, CarryWhoStandsOnThem) {
  BattleBench bench;
  const Ptr<GameObject> lift = GameObject::Create("Lift");
  lift->layer = 10;
  lift->transform().SetPosition({30, 4, 0});
  lift->AddComponent<BoxCollider2D>()->SetSize({6, 2});
  lift->AddComponent<SceneCarryPlatform>();
  const Ptr<PlayerObj> hero = bench.Hero(30, 5 + Fp::Point05);
  bench.Frame(3);
  const Fp before = hero->PositionFp().x;
  for (int i = 0; i < 5; ++i) {
    lift->transform().Translate({0.25f, 0, 0});
    bench.Frame();
  }
  EXPECT_EQ(hero->PositionFp().x, before + Fp(5) / 4);
}

TEST(Elements, MoveToNamedPlacesOnTheClockOfTheBattle) {
  BattleBench bench;
  const Ptr<MapElement> lift = AddElement(*bench.battle, "Lift", MapElementType::Lift);
  const Ptr<TweenByBattleTime> tween = lift->gameObject().AddComponent<TweenByBattleTime>();
  tween->Positions = {{.Name = "up", .LocalPos = {0, 4, 0}}, {.Name = "down"}};
  tween->Curve01 = AnimationCurve::Linear(0, 0, 1, 1);
  const auto height = [&] { return lift->transform().localPosition().y; };
  EXPECT_EQ(lift->EstimateAnimationMoveDistance("up"), Fp(4));
  EXPECT_EQ(lift->PlayAnimation("up", MapElementAnimationMode::Normal, 1), Fp::One);
  bench.battle->Update(Fp::Point5);
  EXPECT_FLOAT_EQ(height(), 2);
  lift->SetAnimationPause(true);
  bench.battle->Update(Fp::Point5);
  EXPECT_FLOAT_EQ(height(), 2);
  EXPECT_EQ(lift->PlayAnimation("down", MapElementAnimationMode::Immediate, 0), Fp::Zero);
  EXPECT_FLOAT_EQ(height(), 0);
  EXPECT_FALSE(tween->enabled());
}

}  // namespace
}  // namespace zarn
