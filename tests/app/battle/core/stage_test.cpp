/*
 * Checks stages and what stands in them: entering and caching, bounds, interactable objects,
 * platforms, trigger regions and moving elements. Offline, elements move by their Transform on the
 * clock of the battle. Online, and with physics mode 2, the TransformFixed twins made by
 * AddFixedTwins count, and time comes through ManualUpdateMgr. So the online tests finish their
 * objects first, then make the twins, and where colliders matter fill the physics world from them.
 * The physics mode is global, and tests that change it set it back to 0 at the end.
 */
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/bench.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/battle_time_animation.h"
#include "app/battle/map/fixed_twins.h"
#include "app/battle/map/follow.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/map/map_data.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/regions.h"
#include "app/battle/map/scene_carry_platform.h"
#include "app/battle/player/drop_box_info.h"
#include "app/battle/spawn/spawn_monster_provider_region.h"
#include "engine/anim/clip/animator.h"
#include "engine/gfx/shader.h"
#include "math/curves/collider_animator_fp.h"
#include "math/online_battle.h"
#include "math/physics/b2_collider2d.h"
#include "math/physics/transform_fixed.h"

namespace zarn {
namespace {

using testing::HasSubstr;

// The element is put below the logic root of the current stage, because that is where the stage
// looks when it refreshes its cache.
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
  // Elements added after the stage was entered are found only after a refresh, and those of type
  // None not even then.
  stage.RefreshMapElementCache(true);
  EXPECT_EQ(stage.FindMapElementByName("Door"), door);
  EXPECT_FALSE(stage.FindMapElementByName("Nothing"));
  NamedObject::DestroyImmediate(&door->gameObject());
  // No refresh is needed after a destruction: the search must not return an element that is gone.
  EXPECT_FALSE(stage.FindMapElementByName("Door"));
  EXPECT_TRUE(bench.battle->MapMgr->FindLogicRegionByName("BoundsBase"));
}

TEST(Stages, GoOneFrameAfterTheNextHasCome) {
  BattleBench bench;
  const Ptr<GameObject> old = bench.battle->CurStageModel()->Model;
  int finished = 0;
  bench.battle->EnterStage(bench.battle->BattleContextBase, [&] { ++finished; });
  EXPECT_EQ(finished, 0);
  // The old stage is hidden at once but not destroyed yet. Its end and the callback come with the
  // frames that follow.
  EXPECT_FALSE(old->activeSelf());
  bench.Frame(2);
  EXPECT_EQ(finished, 1);
  // The pointer turns false when its object is destroyed, which is how the test sees that the old
  // stage is gone.
  EXPECT_FALSE(old);
}

TEST(Stages, AreEnteredEmptyWhenTheyAreMissing) {
  BattleBench bench;
  bench.battle->BattleContextBase->Stage = "Stage09/none";
  // A stage that can't be loaded is reported, and the battle goes on with an empty one. There is
  // no callback here, and the two frames at the end have to pass without either.
  bench.battle->EnterStage(bench.battle->BattleContextBase, nullptr);
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Stage09/none"));
  EXPECT_FALSE(bench.battle->MapMgr->FindMapElementByName("BoundsBase"));
  EXPECT_TRUE(bench.battle->StageCfg.IsNone());
  bench.Frame(2);
}

TEST(Stages, ComeFromTheCacheWithTheirColliders) {
  for (const int physics : {0, 2}) {
    BattleBench bench;
    PhysicsUtility::InitPhysics(physics);
    MapMgr& stages = *bench.battle->MapMgr;
    stages.CacheStageModel("Stage01/101001");
    const Ref<StageMapModel> cached = stages.CachedStageModels[0];
    EXPECT_FALSE(cached->Active());
    // A cached stage waits inactive. If its colliders were already in the physics world, actors of
    // the current stage would bump into things they can't see.
    EXPECT_TRUE(PhysicsUtility::B2Physics2D.Identities().empty()) << "it stands in the stage before";
    stages.StageEnter("Stage01/101001", nullptr);
    // Entering takes the very same model out of the cache instead of loading a second one.
    EXPECT_EQ(stages.CurStageModel(), cached);
    EXPECT_TRUE(stages.CachedStageModels.empty());
    EXPECT_LT(BattleUtils::GroundHeight({0, 2}), Fp(3)) << physics;
  }
  PhysicsUtility::InitPhysics(0);
}

TEST(Stages, HaveTheSameCollidersInBothPhysics) {
  BattleBench bench;
  const Ptr<GameObject> ledge = GameObject::Create("Ledge");
  ledge->layer = 10;
  ledge->transform().SetPosition({3, 4, 0});
  // The flipped and stretched box is the hard case. Its centre lies at 3 + 2 * 0.5 = 4 and 4 -
  // 0.25 = 3.75, and its size is 4 by 1, so both physics must give bounds from (2, 3.25) to (6,
  // 4.25).
  ledge->transform().SetLocalScale({2, -1, 1});
  const auto collider = ledge->AddComponent<BoxCollider2D>();
  collider->SetSize({2, 1});
  collider->SetOffset({0.5f, 0.25f});
  const Bounds own = collider->bounds();
  AddFixedTwins(*ledge);
  PhysicsUtility::InitPhysics(2);
  PhysicsUtility::InitPhysicsWorldByLogic(*ledge, {});
  const Corvex::AABB twin = ledge->GetComponent<CorvexPhysics::Hybrid::B2BoxCollider2D>()->bounds();
  EXPECT_EQ(twin.LowerBound, (Fp2{Fp(own.min().x), Fp(own.min().y)}));
  EXPECT_EQ(twin.UpperBound, (Fp2{Fp(own.max().x), Fp(own.max().y)}));
  PhysicsUtility::InitPhysics(0);
}

// Gives birth to one monster.
class Nest : public SpawnMonsterProviderRegion {
 public:
  // The attempt carries a tag and a score of two and a half, so the test can see what of it
  // arrives at the monster.
  Attempts GetMonstersToSpawn() override {
    const auto monster = MakeRef<SpawnRegionMonsterItem>();
    monster->MonsterID = 900001;
    monster->Tag = "Elite";
    return {{.Pos = {4, 0}, .Data = monster, .MonsterScore = Fp(5) / 2}};
  }
  Attempts GetMonstersForPreload() override { return {}; }
  int32_t GetMonsterToSpawnCount() override { return 1; }
  Attempts GetAllPossibleMonsters() override { return {}; }
  // Keeps the monster for the test; as long as born is empty, nothing has come out of this nest.
  void MonsterSpawnCallBack(Ptr<PlayerObj> monster) override { born = monster; }
  Fp2 GetSpawnPos(int32_t) override { return {}; }
  void UpdateRegionPosition() override {}

  Ptr<PlayerObj> born;
};

TEST(Stages, BeginWithMonsters) {
  BattleBench bench;
  bench.Hero(9);
  StageMapModel& stage = *bench.battle->CurStageModel();
  const auto regions = GameObject::Create("StartSpawnRegions", &stage.Logic->transform());
  const auto add = [&](MapElementType type) {
    const auto nest = GameObject::Create("Nest", &regions->transform())->AddComponent<Nest>();
    nest->SetType(type);
    return nest;
  };
  const Ptr<Nest> off = add(MapElementType::None), on = add(MapElementType::SpawnRegion);
  stage.RefreshMapElementCache(true);
  // Regions below "StartSpawnRegions" spawn when the battle starts, except those whose type is
  // None.
  bench.battle->StartProcSpawnRegions();
  EXPECT_FALSE(off->born);
  ASSERT_TRUE(on->born);
  // The monster appears at 4 and the hero stands at 9, so it has to look to the right.
  EXPECT_EQ(on->born->DirFp(), Fp::One);  // towards the hero
  // The score of 2.5 arrives as a whole number, with its fraction dropped.
  EXPECT_EQ(on->born->MonsterScore, 2);
  EXPECT_TRUE(on->born->TagMgr->HasTag("Elite"));
}

TEST(Stages, TellShadersAboutFogAndWind) {
  SceneFrame frame;
  const auto data = GameObject::Create("Stage")->AddComponent<MapData>();
  const auto pixels = [](const char* name) { return Cast<Texture2D>(Shader::Globals().GetTexture(name))->Data(); };
  EXPECT_NEAR(pixels("_EmissionCurve")[32], 127, 1);
  // Wind is stored in bytes around a middle: no wind is 127, and the strength of 2 set below
  // reaches the upper end, 255.
  EXPECT_THAT(pixels("_WindTex"), testing::Each(127));
  data->WindX = AnimationCurve::Constant(2);
  data->EnableFog = true;
  data->FogOffset = 50;
  data->UpdateMapData();
  EXPECT_EQ(pixels("_WindTex")[0], 255);
  EXPECT_TRUE(Shader::IsKeywordEnabled("_FOG"));
  // The fog offset of 50 reaches the shader as 0.5.
  EXPECT_EQ(Shader::Globals().GetVector("_FogParam"), Vector4(10, 0.5f, 0, 0));
  // The fog keyword is global and would stay on for later tests, so it is switched off by another
  // update.
  data->EnableFog = false;
  data->UpdateMapData();
}

TEST(Bounds, LeaveAMarginToTheWalls) {
  BattleBench bench;
  bench.battle->SetCamAndPlayerBoundsRegion(RectFp(0, 0, 20, 10), false, {});
  // Half a unit is left free on both sides: x begins at 0.5, and the width is 20 - 1 = 19. The
  // height has no margin.
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(Fp::Point5, 0, 19, 10));
  // The distances are given as left and right. The left edge moves to 1, and the width becomes 20
  // - 1 - 2 = 17.
  bench.battle->SetAirWallDistance(1, 2, true);
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(1, 0, 17, 10));
}

TEST(Bounds, OpenWhereHeroesComeInAndGo) {
  BattleBench bench;
  // Without margins the numbers below are the bare bounds, as x, y, width and height.
  bench.battle->SetAirWallDistance(0, 0, false);
  BattleUtils::SetBornSceneBounds();
  // Heroes come in from the left, so the bounds reach from -30 to 15. For leaving they reach from
  // -20 to 24, or just to 20 when the exit position decides.
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(-30, -2, 45, 20));
  BattleUtils::SetExitSceneBounds(true);
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(-20, -2, 44, 20));
  BattleUtils::SetExitSceneBoundsByExitPostion(true);
  EXPECT_EQ(bench.battle->PlayerMoveBounds, RectFp(-20, -2, 40, 20));
  EXPECT_EQ(BattleUtils::GetBornPositionFloat(), Vector2(-6, 0.05f));
}

TEST(Interactables, AreUsedByWhoStandsNear) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto add = [](float x) {
    const auto obj = GameObject::Create("Chest")->AddComponent<InteractableObj>();
    obj->transform().SetPosition({x, 0, 0});
    return obj;
  };
  // Both chests are within reach. The farther one is created first, so the order of creation can't
  // be what makes the nearer one win.
  const Ptr<InteractableObj> far = add(0.9f), near = add(0.5f);
  int uses = 0;
  bench.battle->BattleJs->JsPlayerInteract = [&](Ptr<InteractableObj>) { ++uses; };
  Ptr<InteractableObj> shown;
  bench.battle->BattleJs->JsInteractableObjChange = [&](Ptr<InteractableObj> obj) { shown = obj; };
  bench.Frame();
  EXPECT_EQ(shown, near);
  near->OnInteract(hero);
  // An object that can't be used ignores the call itself; the second OnInteract doesn't reach the
  // script.
  near->CanInteract = false;
  near->OnInteract(hero);
  EXPECT_EQ(uses, 1);
  near->gameObject().SetActive(false);
  bench.Frame();
  EXPECT_EQ(shown, far);
  // A destroyed object is taken back at once, without waiting for a frame, so the display never
  // holds on to something that is gone.
  NamedObject::DestroyImmediate(&far->gameObject());
  EXPECT_FALSE(shown);
}

TEST(Interactables, KeepTheFocusWhileOneOfTwoStandsNear) {
  BattleBench bench;
  bench.Hero(8);
  // The first hero, far away at 8, thus becomes the other player, and the one near the chest the
  // local one.
  bench.battle->PlayerSelf = nullptr;  // the next one becomes that
  const Ptr<PlayerObj> second = bench.Hero(0);
  bench.battle->IsLocalCoopMode = true;
  bench.battle->InteractableObjCheckMode = InteractableObjCheckMode::MultiPlayer;
  const auto chest = GameObject::Create("Chest")->AddComponent<InteractableObj>();
  std::vector<int> changes;
  chest->OnFocusStateChanged.Add([&](int32_t state) { changes.push_back(state); });
  bench.Frame(3);
  second->SetPositionFp({4, 0});
  bench.Frame(3);
  // The far hero is checked in the same frames as the near one. If he could take the focus away,
  // the list would have more than one 1 and one 0.
  EXPECT_THAT(changes, testing::ElementsAre(1, 0));
  EXPECT_FALSE(bench.battle->InteractableObj);
}

TEST(Interactables, OfTriggerRegionsTellTheirRegion) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  struct Region : TriggerRegion {
    // Counts the call and returns false, which lets the bell go on and tell its own listeners.
    bool OnInteractObj(Ptr<InteractableObj>, Ptr<PlayerObj>) override { return ++regionUses, false; }
    int regionUses = 0;
  };
  const auto region = GameObject::Create("Yard")->AddComponent<Region>();
  const auto bell = GameObject::Create("Bell", &region->transform())->AddComponent<InteractableObjInTriggerRegion>();
  int uses = 0;
  bell->OnInteractEvent.Add([&](Ptr<InteractableObj>) { ++uses; });
  // The first use reaches the region and the listener. The second comes within the interval and
  // reaches neither. The third, at time 3, reaches the region again but not the listener, which
  // leaves 2 and 1.
  bell->OnInteract(hero);
  bell->InteractInterval = 2;
  bell->OnInteract(hero);  // too early
  bench.battle->FightTimeFp = 3;
  bell->OnInteract(hero);  // now the interval keeps it from others
  EXPECT_EQ(region->regionUses, 2);
  EXPECT_EQ(uses, 1);
}

TEST(DropBoxes, AreThoseOfNearOwnersWithoutAPile) {
  BattleBench bench;
  bench.Hero(0);
  const Ptr<PlayerObj> owner = bench.Monster(1);
  owner->bePickId = 7;
  owner->bePickCount = 3;
  const auto box = GameObject::Create("Box")->AddComponent<InteractableObj>();
  // The box refers to its owner through its parameters. What can be picked up, here id 7, is read
  // from the owner and not from the box.
  box->ParamSet->Set("PickType", 1);
  box->ParamSet->Set("Owner", owner);
  // No frame has passed yet, so the box hasn't been noticed as near.
  EXPECT_FALSE(bench.battle->IsExistDropList(false));
  bench.Frame();
  EXPECT_TRUE(bench.battle->IsExistDropList(true));
  ASSERT_EQ(bench.battle->DropBoxList.size(), 1);
  EXPECT_EQ(bench.battle->DropBoxList[0]->id, 7);
  EXPECT_EQ(bench.battle->DropBoxList[0]->uid, owner->UniqueId);
}

TEST(Platforms, CarryWhoStandsOnThem) {
  BattleBench bench;
  const Ptr<GameObject> lift = GameObject::Create("Lift");
  lift->layer = 10;
  lift->transform().SetPosition({30, 4, 0});
  lift->AddComponent<BoxCollider2D>()->SetSize({6, 2});
  lift->AddComponent<SceneCarryPlatform>();
  // The top of the lift is at 4 + 1 = 5. The hero starts slightly above it and has three frames to
  // land before his position is noted.
  const Ptr<PlayerObj> hero = bench.Hero(30, 5 + Fp::Point05);
  bench.Frame(3);
  const Fp before = hero->PositionFp().x;
  for (int i = 0; i < 5; ++i) {
    lift->transform().Translate({0.25f, 0, 0});
    bench.Frame();
  }
  // Five moves of 0.25 make 1.25. The comparison is exact, so the hero may neither slip nor lag a
  // frame behind.
  EXPECT_EQ(hero->PositionFp().x, before + Fp(5) / 4);
}

TEST(Platforms, MoveAgainOnlineWhenTheirStageComesBack) {
  BattleBench bench;
  const OnlineBattle online;
  const Ptr<GameObject> lift = GameObject::Create("Lift");
  lift->AddComponent<SceneCarryPlatform>();
  const auto& clock = bench.battle->ManualUpdateMgr;
  lift->SetActive(false);
  // Switching the platform off doesn't take it off the clock. After RemoveAll it can come back
  // only by entering itself anew when it is switched on.
  EXPECT_EQ(clock->Items.size(), 1);
  clock->RemoveAll();  // as the next stage does
  lift->SetActive(true);
  EXPECT_EQ(clock->Items.size(), 1);
}

TEST(TriggerRegions, GoWithTheirAnimationOnline) {
  BattleBench bench;
  const auto region =
      GameObject::Create("Region", &bench.battle->CurStageModel()->Logic->transform())->AddComponent<TriggerRegion>();
  region->transform().SetPosition({3, 4, 0});
  const auto animator = region->gameObject().AddComponent<ColliderAnimatorFpComponent>();
  // The twins are made after the region has its place and its components, because they start from
  // what is there.
  AddFixedTwins(region->gameObject());
  PhysicsUtility::InitPhysics(2);
  PhysicsUtility::InitPhysicsWorldByLogic(region->gameObject(), {});
  PhysicsUtility::UpdatePhysicsWorld({});
  const auto place = region->GetComponent<TransformFixed>();
  EXPECT_TRUE(region->LogicActiveState);
  EXPECT_EQ(place->globalPos, Fp3(3, 4, 0)) << "it stays until a clip is played";
  // Stands in for a playing clip: the position and the active state are written where the region
  // reads them on the next physics update.
  animator->cachedTransformChanges = {{5, 6}, 0, false};
  PhysicsUtility::UpdatePhysicsWorld({});
  EXPECT_FALSE(region->LogicActiveState);
  EXPECT_EQ(place->globalPos, Fp3(5, 6, 0));
  PhysicsUtility::InitPhysics(0);
}

TEST(TriggerRegions, FollowOtherElementsOnline) {
  BattleBench bench;
  const Ptr<GameObject> stage = GameObject::Create("Stage"), lift = GameObject::Create("Lift", &stage->transform());
  lift->AddComponent<MapElement>();
  const auto region = GameObject::Create("Region", &stage->transform())->AddComponent<TriggerRegion>();
  const auto follower = region->gameObject().AddComponent<Follow>();
  follower->PosOffset = {0, 1, 0};
  AddFixedTwins(*stage);
  follower->SetTarget(&lift->transform());
  // Only the fixed twin of the lift is moved, not its Transform. The region can get to (5, 7) only
  // by following the twin and adding its offset of 1.
  lift->GetComponent<TransformFixed>()->globalPos = {5, 6, 0};
  follower->LogicUpdate();
  EXPECT_EQ(region->GetComponent<TransformFixed>()->globalPos, Fp3(5, 7, 0));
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
  // The move takes 1 s along a straight curve, so half a second leads halfway to 4.
  bench.battle->Update(Fp::Point5);
  EXPECT_FLOAT_EQ(height(), 2);
  lift->SetAnimationPause(true);
  // Time passes while the element is paused, and the height must stay as it is.
  bench.battle->Update(Fp::Point5);
  EXPECT_FLOAT_EQ(height(), 2);
  // An immediate move takes no time: it returns zero, ends at its goal at once and switches the
  // tween off, so that no later update moves it again.
  EXPECT_EQ(lift->PlayAnimation("down", MapElementAnimationMode::Immediate, 0), Fp::Zero);
  EXPECT_FLOAT_EQ(height(), 0);
  EXPECT_FALSE(tween->enabled());
}

TEST(Elements, TellHowLongTheyMoveAlsoWithACollidersTwinAnimation) {
  BattleBench bench;
  const Ptr<MapElement> door = AddElement(*bench.battle, "Door", MapElementType::Organ);
  const auto controller = MakeRef<AnimatorController>();
  controller->states = {{.name = "closed"}, {.name = "open"}};
  door->gameObject().AddComponent<Animator>()->SetController(controller);
  door->gameObject().AddComponent<ColliderAnimatorFpComponent>();
  // The states have no clips and no duration is asked for, yet a length of 1 is returned, and the
  // collider's animator beside it must not replace that answer.
  EXPECT_EQ(door->PlayAnimation("open", MapElementAnimationMode::Normal, 0), 1);
  EXPECT_EQ(door->gameObject().GetComponent<Animator>()->stateName(), "open");
}

// Halfway up and halfway back from there.
void ExpectToTurnBack(BattleBench& bench, MapElement& door) {
  // Moves the clock for logical animations alone, without running a whole frame, and returns the
  // height reached.
  const auto heightAfter = [&](Fp seconds) {
    DeltaTimeAndScale time;
    time.SetRealTimeAndScale(seconds, 1);
    bench.battle->ManualUpdateMgr->ManualUpdate(time, ManualUpdateCategory::LogicalAnimation);
    return door.transform().localPosition().y;
  };
  door.PlayAnimation("up", MapElementAnimationMode::Normal, 2);
  EXPECT_FLOAT_EQ(heightAfter(1), 2);
  // The way back starts at 2, where the door is, so after one of two seconds it is at 1. Starting
  // from the upper stop at 4 would give 2.
  door.PlayAnimation("down", MapElementAnimationMode::Normal, 2);
  EXPECT_FLOAT_EQ(heightAfter(1), 1);
}

TEST(Elements, TurnBackWhereTheyAre) {
  BattleBench bench;
  const Ptr<MapElement> door = AddElement(*bench.battle, "Door", MapElementType::Organ);
  door->gameObject().AddComponent<BoxCollider2D>();
  const auto tween = door->gameObject().AddComponent<TweenByBattleTime>();
  tween->Positions = {{.Name = "up", .LocalPos = {0, 4, 0}}, {.Name = "down", .LocalPos = {0, 0, 0}}};
  tween->Curve01 = AnimationCurve::Linear(0, 0, 1, 1);
  ExpectToTurnBack(bench, *door);

  const Ptr<MapElement> shaft = AddElement(*bench.battle, "Shaft", MapElementType::Organ);
  const auto lift = shaft->gameObject().AddComponent<DMElevatorTween>();
  // The lower stop stays at its default of zero, so this lift has the same two heights as the door
  // above and the same expectations fit both.
  lift->LocalPosUp = {0, 4};
  lift->Curve01 = AnimationCurve::Linear(0, 0, 1, 1);
  ExpectToTurnBack(bench, *shaft);
}

TEST(Elements, TakeTheirCollidersAlongOnline) {
  BattleBench bench;
  Transform& shaft = GameObject::Create("Shaft", &bench.battle->CurStageModel()->Logic->transform())->transform();
  shaft.SetPosition({10, 0, 0});
  const auto addPart = [](Transform& parent, Vector3 place) {
    const Ptr<GameObject> part = GameObject::Create("Part", &parent);
    part->layer = 10;
    part->transform().SetLocalPosition(place);
    part->AddComponent<BoxCollider2D>()->SetOffset({0, 0.5f});
    return part;
  };
  // The lift stands at 10 + 1 = 11. The rail hangs on it one unit higher and has to come along,
  // although only the lift has a tween.
  const Ptr<GameObject> lift = addPart(shaft, {1, 0, 0}), rail = addPart(lift->transform(), {0, 1, 0});
  const auto element = lift->AddComponent<MapElement>();
  const auto tween = lift->AddComponent<TweenByBattleTime>();
  tween->Positions = {{.Name = "up", .LocalPos = {1, 4, 0}}, {.Name = "down", .LocalPos = {1, 0, 0}}};
  tween->Curve01 = AnimationCurve::Linear(0, 0, 1, 1);
  PhysicsUtility::InitPhysics(2);
  AddFixedTwins(shaft.gameObject());
  // The offset of the room goes to the element and to the physics world alike. Bodies in that
  // world are shifted by 100, while the fixed transforms stay in the coordinates of the stage.
  element->m_pvpRootPos = {100, 0};  // of its room
  PhysicsUtility::InitPhysicsWorldByLogic(shaft.gameObject(), element->m_pvpRootPos);
  const OnlineBattle online;

  const auto pass = [&](Fp seconds) {
    DeltaTimeAndScale time;
    time.SetRealTimeAndScale(seconds, 1);
    bench.battle->ManualUpdateMgr->ManualUpdate(time, ManualUpdateCategory::LogicalAnimation);
  };
  // A duration of 0 asks for the tween's own, which is 2 s here.
  EXPECT_EQ(element->PlayAnimation("up", MapElementAnimationMode::Normal, 0), 2);
  pass(1);
  EXPECT_NEAR(static_cast<float>(lift->GetComponent<TransformFixed>()->globalPos.y), 2, 0.001f);
  pass(1);
  EXPECT_EQ(lift->GetComponent<TransformFixed>()->globalPos, Fp3(11, 4, 0));
  EXPECT_EQ(rail->GetComponent<TransformFixed>()->globalPos, Fp3(11, 5, 0));
  // The body's position includes the room and the collider's offset: 100 + 11 across, and 5 + 0.5
  // up.
  EXPECT_EQ(rail->GetComponent<CorvexPhysics::Hybrid::B2BoxCollider2D>()->GetB2Transform().Position,
            Fp2(111, 5 + Fp::Point5));
  EXPECT_EQ(lift->transform().localPosition(), Vector3(1, 4, 0)) << "it is seen there, too, however few pictures there were";
  // One second down leads from 4 to 2. The next move up starts there and covers half of the
  // remaining 2, which makes 3.
  element->PlayAnimation("down", MapElementAnimationMode::Normal, 0);
  pass(1);
  element->PlayAnimation("up", MapElementAnimationMode::Normal, 0);
  pass(1);
  EXPECT_NEAR(static_cast<float>(lift->GetComponent<TransformFixed>()->globalPos.y), 3, 0.001f) << "it turns where it is";

  // With both defaults at zero the move has no length. It must still end at its goal on the next
  // update and not divide by that zero.
  tween->DefaultDuration = 0;
  tween->NewDefaultDurationFp = 0;
  EXPECT_EQ(element->PlayAnimation("down", MapElementAnimationMode::Normal, 0), 0);
  pass(Fp::Point1);
  EXPECT_EQ(lift->GetComponent<TransformFixed>()->globalPos, Fp3(11, 0, 0)) << "no time is enough to get there";
  PhysicsUtility::InitPhysics(0);
}

TEST(Elements, StayWhereTheirCurveEndsOnline) {
  BattleBench bench;
  const auto tween = GameObject::Create("Lift")->AddComponent<TweenByBattleTime>();
  tween->Curve01 = AnimationCurve::Linear(0, 0, 0.5f, 1);
  AddFixedTwins(tween->gameObject());
  // The curve ends at 0.5 with the value 1. Read at 1 it has to keep that value; drawn on as a
  // line it would give 2 and carry the lift past its stop.
  EXPECT_EQ(tween->Curve01Fp.Evaluate(1), 1);
}

TEST(Followers, AreAsLargeAsTheirTargetOnceTheirParentIsSeen) {
  BattleBench bench;
  Transform& parent = GameObject::Create("Popup")->transform();
  Transform& target = GameObject::Create("Target")->transform();
  // Below a parent of scale zero no local scale can give the follower a size of 3. The first frame
  // must do no lasting harm, so that with the parent at 2 the follower gets 3 / 2 = 1.5 and
  // appears as large as its target.
  parent.SetLocalScale({0, 0, 0});
  target.SetLocalScale({3, 3, 3});
  const Ptr<Follow> follower = GameObject::Create("Follower", &parent)->AddComponent<Follow>();
  follower->Scale = FollowType::Keep;
  follower->SetTarget(&target);
  bench.Frame();
  parent.SetLocalScale({2, 2, 2});
  bench.Frame();
  EXPECT_EQ(follower->transform().lossyScale().XY(), Vector2(3, 3));
}

TEST(Elements, LiftsGoBetweenTwoStops) {
  BattleBench bench;
  const Ptr<MapElement> element = AddElement(*bench.battle, "Elevator", MapElementType::Lift);
  element->transform().SetLocalPosition({1, 1, 0});
  const Ptr<DMElevatorTween> lift = element->gameObject().AddComponent<DMElevatorTween>();
  lift->LocalPosUp = {1, 5};
  lift->LocalPosDown = {1, 1};
  const auto height = [&] { return element->transform().localPosition().y; };
  element->SetAnimationPause(false);  // it has never moved, and stays where it is
  bench.battle->Update(3);
  EXPECT_FLOAT_EQ(height(), 1);
  EXPECT_EQ(element->EstimateAnimationMoveDistance("up"), Fp(4));
  // Without a given duration the 4 units take 2 s, so after one second the lift is halfway, at 3.
  EXPECT_EQ(element->PlayAnimation("up", MapElementAnimationMode::Normal, 0), Fp(2));
  bench.battle->Update(1);
  EXPECT_FLOAT_EQ(height(), 3);
  element->SetAnimationPause(true);
  bench.battle->Update(1);
  EXPECT_FLOAT_EQ(height(), 3);
  element->SetAnimationPause(false);  // it goes on from there
  bench.battle->Update(Fp::Point05);
  EXPECT_GT(height(), 3);
  // Two seconds are the whole length of the move, so this sets the lift on its upper stop and ends
  // the tween.
  element->FastForwardAnimationTo(2);
  EXPECT_FLOAT_EQ(height(), 5);
  EXPECT_FALSE(lift->enabled());
  EXPECT_EQ(element->PlayAnimation("down", MapElementAnimationMode::Immediate, 0), Fp::Zero);
  EXPECT_FLOAT_EQ(height(), 1);
}

}  // namespace
}  // namespace zarn
