/*
 * Tests a map whose elements, monsters and gates come and go with the view. Two spatial indexes
 * are tried alone first. Most other tests share a fixture that enters a sample stage with a hero
 * in it, then move the view or change item counts and look at which objects exist and are active.
 * Items live in a plain map that script functions read, and a separate event tells the stage about
 * changes. Loading is spread over frames, so tests either let frames pass or force it before they
 * look.
 */
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/map/battle_time_animation.h"
#include "app/battle/map/scene_carry_platform.h"
#include "app/level/bench.h"
#include "app/level/dynamic_map/dm_component_proc.h"
#include "app/level/dynamic_map/dm_doors.h"
#include "app/level/dynamic_map/dm_pickups.h"
#include "app/level/dynamic_map/dynamic_map_mgr.h"
#include "app/level/guests/grimhold_mode_event.h"
#include "app/level/guests/treasure_box.h"

namespace zarn {
namespace {

using GamePlay::BattleGrimhold::BattleGrimholdModeEvent;
using testing::ElementsAre;

// ---- Finding by place

class Placed : public Object, public IDMObject {
 public:
  // All three answers come from the one rectangle, so centre, size and bounds can't disagree.
  explicit Placed(Rect place) : place(place) {}
  Vector3 GetCenter() const override { return {place.center(), 0}; }
  Vector3 GetSize() const override { return {place.width, place.height, 0}; }
  Rect GetRect() const override { return place; }

 private:
  const Rect place;
};

TEST(DynamicMapIndexes, HalveWhatHoldsMany) {
  DMBinSpaceIndexer tree;
  EXPECT_TRUE(tree.FindObjectsInRange({0, 0, 99, 99}).empty()) << "nobody has made it yet";
  tree.Init(0, 0, 40, 10);
  List<Ref<Placed>> objects;
  const auto add = [&](float x, float width) {
    objects.push_back(MakeRef<Placed>(Rect(x, 1, width, 2)));
    tree.AddObject(objects.back());
  };
  // Four objects fit into one node. The fifth makes the root split across its longer side, so 40
  // by 10 becomes two halves of 20 by 10.
  for (int i = 0; i < 4; ++i) add(static_cast<float>(i), 1);
  EXPECT_FALSE(tree.Root->Left);
  add(30, 1);
  ASSERT_TRUE(tree.Root->Left);
  EXPECT_EQ(tree.Root->Right->Bounds, Rect(20, 0, 20, 10));
  // It spans 19 to 21 and so crosses the middle at 20 by 1, yet it goes into the left half. The
  // next one spans 17 to 23 and stays in the root's own list. That makes 5 on the left, 1 on the
  // right and 1 in the root.
  add(19, 2);  // sticks out a little
  add(17, 6);  // belongs to neither half
  EXPECT_EQ(tree.Root->Left->TotalObjectCount(), 5);
  EXPECT_EQ(tree.Root->ObjList.Count(), 1);
  EXPECT_EQ(tree.Root->TotalObjectCount(), 7);

  const auto count = [&](Rect area) { return tree.FindObjectsInRange(area).Count(); };
  // The area from 18 to 19.5 meets the objects at 17 to 23 and 19 to 21. The last area, from 20.5
  // to 20.7, lies inside both too, but the left half isn't searched for it, so only the root's
  // object is found.
  EXPECT_EQ(count({18, 0, 1.5f, 5}), 2);
  EXPECT_EQ(count({4, 0, 9, 5}), 0) << "edges only touch";
  EXPECT_EQ(count({20.5f, 0, 0.2f, 5}), 1) << "what sticks out isn't found beyond the half that holds it";
}

TEST(DynamicMapIndexes, GridsKeepWhatLiesBeyondThemAtTheirEdge) {
  DMBlockedIndexer grid;
  grid.Init(-5, 0, 300, 10, 10, 10);
  // Columns count from the left edge at -5, so x = 5 is 10 further on and falls into column 1.
  // Places outside get the nearest block instead of an index out of range.
  EXPECT_EQ(grid.GetBlockIndex(5, 0), Vector2Int(1, 0));
  EXPECT_EQ(grid.GetBlockIndex(-90, 250), Vector2Int(0, 9));
  // An object without size is found only when the area reaches past it on both sides: 240 to 260
  // does, 250 to 270 merely starts there.
  const Ref<Placed> far = MakeRef<Placed>(Rect(250, 3, 0, 0));
  grid.AddObject(far);
  EXPECT_EQ(grid.FindObjectsInRange({240, 0, 20, 9}).Count(), 1);
  EXPECT_EQ(grid.FindObjectsInRange({250, 0, 20, 9}).Count(), 0) << "a point at the edge";
  grid.Clear();
  EXPECT_TRUE(grid.FindObjectsInRange({240, 0, 20, 9}).empty());
}

// ---- The stairwell of the sample

class DynamicMaps : public testing::Test {
 protected:
  // The bench's own battle is left and begun again with a context that asks for a dynamic map,
  // which is why the map manager is fetched only after the stage is entered. The item functions
  // are registered before that, so that they can answer from the start. An item nobody has set
  // counts as 0.
  DynamicMaps() {
    CameraParamMgr::Init();
    bench.Function("BattleMorveGetPackageItemNum", [this](const std::string& item) { return Any(items[item]); });
    bench.Function("BattleMorveAddPackageItem", [](const std::string& change) { return Bench::Note(change), Any(); });
    bench.battle->Exit();
    const auto context = MakeRef<BattleContextBase>();
    context->UseDynamicMap = true;
    context->Stage = "Stairwell/Well";
    bench.battle->Init(context);
    bench.battle->EnterStage(context, nullptr);
    map = Cast<DynamicMapMgr>(bench.battle->MapMgr);
    hero = bench.battle->CreatePlayerSelf(103501, 24, 20 + Fp::Point05, "stand", "", nullptr, false, "");
    bench.battle->BattleStart();
    bench.battle->CameraDirector()->ResetDefaultZLevel();
    bench.battle->ClearCamAndPlayerBoundsRegion();
    LookAtHero();
    bench.TakeLog();
  }

  ~DynamicMaps() override { CameraParamMgr::Uninit(); }

  // The camera jumps instead of gliding, so the frames that follow are spent on loading around the
  // hero's new place.
  void LookAtHero() {
    bench.battle->CameraDirector()->TeleportToTarget();
    bench.Frame(20);  // in which everything near appears
  }

  // Gives null both when no entity of that name is in view and when one is still waiting for its
  // object.
  Ptr<GameObject> Shown(const std::string& name) const {
    for (const Ref<DMEntity>& entity : map->EntityMgr->Entities()) {
      if (entity->EntityName == name) return entity->ObjInstantiated;
    }
    return {};
  }
  // Keys are the whole JSON argument that scripts pass, such as {"id":"key"}. The new count is
  // stored before the event goes out, so that whoever reacts by asking gets the new one. Tests
  // that write to the items directly change the count without telling anybody.
  void SetItem(const std::string& name, int32_t count) {
    const int32_t before = std::exchange(items["{\"id\":\"" + name + "\"}"], count);
    BattleGrimholdModeEvent::GrimholdPackageItemChange(name, before, count);
  }
  Ptr<PlayerObj> Monster(int32_t id) const {
    const Ptr<ActorBase> actor = bench.battle->PlayerObjMgr->FindByUniqueId(id);
    return actor ? actor->AsPlayer() : nullptr;
  }

  LevelBench bench;
  std::map<std::string, int32_t> items;
  Ptr<DynamicMapMgr> map;
  Ptr<PlayerObj> hero;
};

TEST_F(DynamicMaps, ShowElementsAFewAtATime) {
  map->EntityMgr->UpdateViewPort({900, 900, 1, 1});
  EXPECT_TRUE(map->EntityMgr->Entities().empty());
  map->EntityMgr->UpdateViewPort({1, 1, 48, 2});  // the lowest floor
  // Notes the length of the queue before the first step and after each one, so that neighbouring
  // values differ by what a step has finished: 1 in the first, 2 in the second.
  List<int32_t> waiting{map->EntityMgr->LoadQueueCount()};
  while (waiting.back() > 0) {
    map->EntityMgr->UpdateDynamicLoad();
    waiting.push_back(map->EntityMgr->LoadQueueCount());
  }
  EXPECT_GT(waiting[0], 6);
  EXPECT_EQ(waiting[0] - waiting[1], 1) << "the second one is looked at again";
  EXPECT_EQ(waiting[1] - waiting[2], 2);
  const Ptr<GameObject> hall = Shown("Hall00");
  ASSERT_TRUE(hall);

  // Another floor takes them over.
  map->EntityMgr->UpdateViewPort({1, 21, 48, 2});
  EXPECT_FALSE(hall->activeInHierarchy());
  // The hall's object isn't destroyed when it leaves the view. It is handed to an element of the
  // floor above, with that one's name and height.
  map->ForceLoadAll();
  EXPECT_TRUE(hall->activeInHierarchy());
  EXPECT_NE(hall->name(), "Hall00");
  EXPECT_EQ(hall->transform().position().y, 20);
  map->EntityMgr->Release();
  // The release takes effect by the end of a frame, after which the pointer to the destroyed
  // object reads as null.
  bench.Frame();
  EXPECT_FALSE(hall);
}

TEST_F(DynamicMaps, BringLiftsBackToWhereTheyWait) {
  // Forces loading without letting a frame pass, so the first frame after a lift's return can be
  // examined by itself.
  const auto look = [&](Rect view) { map->EntityMgr->UpdateViewPort(view), map->EntityMgr->ForceLoadAll(); };
  look({41, 15, 2, 2});
  const Ref<DMEntity> lift = *std::ranges::find(map->EntityMgr->Entities(), "Lift", &DMEntity::EntityName);
  const auto cabin = lift->ObjInstantiated->GetComponentInChildren<SceneCarryPlatform>();
  const auto element = cabin->GetComponent<MapElement>();
  element->PlayAnimation("down", MapElementAnimationMode::Normal, 0);
  bench.Frame(30);
  EXPECT_LT(cabin->transform().localPosition().y, 10);

  look({900, 900, 1, 1});
  // Shifts the place the lift will return to. Without this its jump back might go unnoticed,
  // whereas now a cabin that took the jump for movement would report a delta and drag its riders
  // along.
  lift->TransformData.VValues[0].x += 7;
  look({41, 15, 2, 2});
  bench.Frame();
  EXPECT_EQ(cabin->LastFrameMoveDelta, Fp2()) << "nobody is carried along";
  // The further frames show that the old "down" animation doesn't go on after the return.
  bench.Frame(30);
  EXPECT_EQ(cabin->transform().localPosition().y, 10);
  EXPECT_EQ(element->LastAnimationName(), "");
}

TEST_F(DynamicMaps, EnterAnotherStageWithoutWhatTheyHadBefore) {
  const Ptr<GameObject> before = Shown("Hall22");
  ASSERT_TRUE(before);
  // It is the same stage again, so the names are the same and only the old pointer tells the
  // former objects from the new ones.
  bench.battle->EnterStage(bench.battle->BattleContextBase, nullptr);
  bench.Frame(10);
  EXPECT_FALSE(before);
  EXPECT_TRUE(Shown("Hall22")) << "although the camera hasn't moved";
}

TEST_F(DynamicMaps, OpenGatesByWhatThePlayerHas) {
  const Ptr<GameObject> gate = Shown("GateOil");
  ASSERT_TRUE(gate);
  const auto height = [&] { return gate->transform().Find("Grating")->localPosition().y; };
  bench.Frame(90);
  EXPECT_EQ(height(), 0);
  SetItem("key", 1);
  SetItem("oil", 1);
  bench.Frame(90);
  EXPECT_NEAR(height(), 3.8f, 0.01f);
  // The key stays, so losing the oil alone is enough to shut the gate.
  SetItem("oil", 0);
  bench.Frame(90);
  EXPECT_NEAR(height(), 0, 0.01f);

  // It also knows what has happened while it was away.
  hero->SetPositionFp({2, 20 + Fp::Point05});
  LookAtHero();
  EXPECT_FALSE(gate->activeInHierarchy());
  // The gate is inactive now and the change is made behind its back. To be open on return it has
  // to ask for the counts when it appears and not rely on events alone.
  SetItem("oil", 1);
  hero->SetPositionFp({30, 20 + Fp::Point05});
  LookAtHero();
  bench.Frame(90);
  EXPECT_TRUE(gate->activeInHierarchy());
  EXPECT_NEAR(height(), 3.8f, 0.01f);
}

// This gate stands open while the hero is 26 along the floor. It shuts as he comes to 18 without
// the key and opens again once he has it, without his moving.
TEST_F(DynamicMaps, CloseGatesBeforeThoseWhoMayNotPass) {
  hero->SetPositionFp({26, 10 + Fp::Point05});
  LookAtHero();
  bench.Frame(30);
  const Ptr<GameObject> gate = Shown("GateKey");
  ASSERT_TRUE(gate);
  const auto isOpen = [&] { return gate->transform().Find("Grating")->localPosition().y > 3; };
  EXPECT_TRUE(isOpen());
  hero->SetPositionFp({18, 10 + Fp::Point05});
  bench.Frame(60);
  EXPECT_FALSE(isOpen());
  SetItem("key", 1);
  bench.Frame(60);
  EXPECT_TRUE(isOpen());
}

TEST_F(DynamicMaps, FillItemsUpToTheirLimit) {
  const Ptr<GameObject> place = Bench::Make(
      "{name: 'Oil', components: [{$type: 'DMEnterAddItem', DMItemId: 'oil', MaxItemNumLimit: 3, AutoSave: true, "
      "TrigRegion: '@Reach'}], "
      "children: [{name: 'Reach', components: [{$type: 'TriggerRegion', m_width: 2, m_height: 2}]}]}");
  const Ptr<TriggerRegion> region = place->GetComponentInChildren<TriggerRegion>();
  // Written directly, as only the count that the place asks for on entry matters here. With 1 of
  // at most 3 it adds 2.
  items["{\"id\":\"oil\"}"] = 1;
  region->ForceTriggerEnterOnce(hero);
  EXPECT_EQ(bench.TakeNotes(), R"({"id":"oil","num":2,"autosave":1})");
  EXPECT_FALSE(region->gameObject().activeSelf());
  region->gameObject().SetActive(true);
  // The region switched itself off after the first entry. It is turned on again, and the whole
  // place goes off and on, to make it ready for a second one.
  for (const bool isShown : {false, true}) place->SetActive(isShown);
  // More than the limit adds 0 and takes nothing away, though 3 - 5 would be -2.
  items["{\"id\":\"oil\"}"] = 5;
  region->ForceTriggerEnterOnce(hero);
  EXPECT_EQ(bench.TakeNotes(), R"({"id":"oil","num":0,"autosave":1})");
}

TEST_F(DynamicMaps, SwitchThingsByItems) {
  // Steps are tried in order and the first that holds decides. With oil and key both "Closed" and
  // "Triggered" hold, and "Closed" comes first. With oil alone only the one with "AnyTrue" does.
  // "Idle" asks for nothing and catches the rest.
  const Ptr<GameObject> place = Bench::Make(
      "{name: 'All', components: [{$type: 'DMScenariorSection', CheckItemSteps: ["
      "   {DestState: 'Closed', Items: [{ItemId: 'oil', Have: true}, {ItemId: 'key', Have: true}]},"
      "   {DestState: 'Triggered', Items: [{ItemId: 'oil', Have: true}, {ItemId: 'key', Have: true}], Combine: 'AnyTrue'},"
      "   {DestState: 'None', Items: [{ItemId: 'nothing', Have: true}]}, {DestState: 'Idle'}],"
      "  GameObjets: [{Target: '@Idle', Active_Idle: true}, {Target: '@Triggered', Active_Triggered: true}, {Target: "
      "'@Closed', Active_Closed: true}]},"
      "  {$type: 'DMEnableOrPlayByItem', ItemReqs: [{ItemId: 'oil', Have: true}], Targets: [{Target: '@Lit', HasItemMethod: "
      "'Enable', NoItemMethod: 'Disable'}]}],"
      " children: [{name: 'Idle'}, {name: 'Triggered'}, {name: 'Closed'}, {name: 'Lit'}]}");
  // Lists the active children in their order, each followed by a space, so one comparison also
  // proves that the others are off.
  const auto active = [&] {
    std::string names;
    for (int i = 0; i < place->transform().childCount(); ++i) {
      const GameObject& child = place->transform().GetChild(i)->gameObject();
      if (child.activeSelf()) names += child.name() + " ";
    }
    return names;
  };
  bench.Frame(2);
  EXPECT_EQ(active(), "Idle ");
  SetItem("oil", 1);
  EXPECT_EQ(active(), "Idle Lit ") << "sections wait to be asked";
  map->ScenariorSectionMgr->RefreshAll();
  EXPECT_EQ(active(), "Triggered Lit ");
  SetItem("key", 1);
  map->ScenariorSectionMgr->RefreshAll();
  EXPECT_EQ(active(), "Closed Lit ");
  // A section that is switched off leaves the manager's list, so a later refresh won't reach it.
  place->SetActive(false);
  EXPECT_TRUE(map->ScenariorSectionMgr->ScenariorSectionList.empty());
}

// ---- Monsters

TEST_F(DynamicMaps, BringMonstersAgainUnlessTheyWereKilled) {
  const Rect top{0, 15, 40, 12}, below{0, 0, 40, 5};
  // The data and the controller are given the same view, data first, and a frame passes before
  // anyone looks for monsters.
  const auto show = [&](const Rect& view) {
    map->MonsterDataMgr->UpdateViewPort(view);
    map->MonsterCtrl->UpdateViewPort(view);
    bench.Frame();
  };
  show(top);
  ASSERT_TRUE(Monster(1));
  ASSERT_TRUE(Monster(2));
  EXPECT_TRUE(Monster(1)->TagMgr->HasTag("thinks"));
  BattleUtils::ActorDirectDamage(hero, Monster(1), 999, {});
  // Death takes a while, so this waits until the actor is really gone. Otherwise its absence after
  // the change of view would prove nothing.
  bench.Until([&] { return !Monster(1); });
  EXPECT_TRUE(map->MonsterCtrl->KilledMonsterIds.contains(1));
  show(below);
  EXPECT_FALSE(Monster(2)) << "nobody sees it any more";
  show(top);
  EXPECT_TRUE(Monster(2));
  EXPECT_FALSE(Monster(1));
  // Resetting forgets who was killed, which is what lets the first monster return.
  map->MonsterCtrl->ResetAndClearQueue();
  show(top);
  EXPECT_TRUE(Monster(1));
}

TEST_F(DynamicMaps, LetOnlySoManySkeletonsLive) {
  const auto data = [](int32_t id, float x) {
    const auto monster = MakeRef<DMMonsterData>();
    monster->UniqueId = id, monster->MonsterID = 900002, monster->Pos = {x, 20.05f},
    monster->Faction = ActorFaction::Monster;
    return monster;
  };
  DMMonsterController& control = *map->MonsterCtrl;
  // With one already living there, a limit of 2 leaves room for one of the three.
  control.SkeldaMonsterMaxCount = 2;  // one of them lives there
  for (const Ref<DMMonsterData>& monster : {data(71, 20), data(72, 22), data(73, 22)})
    control.DynamicMapSpawnMonster(monster);
  EXPECT_FALSE(Monster(71));
  // Spawning only queues a monster, and these updates bring it in. The second update shows that 72
  // keeps waiting for room and not just for its turn.
  control.UpdateSecond();
  control.UpdateSecond();
  EXPECT_TRUE(Monster(71));
  EXPECT_FALSE(Monster(72));
  control.SkeldaMonsterMaxCount = 9;
  // A single update brings both that were waiting, so the limit holds them back and not a pace of
  // one per update.
  control.UpdateSecond();
  EXPECT_TRUE(Monster(72));
  EXPECT_TRUE(Monster(73));
}

// ---- Settings of components

TEST(DynamicMapSettings, GoIntoComponentsAndBack) {
  Bench bench;
  const Ptr<GameObject> root = Bench::Make(
      "{name: 'Root', children: [{name: 'Part', components: [{$type: 'TriggerRegion'}, {$type: 'DMElevatorTween'}, {$type: "
      "'MeshRenderer'}]}]}");
  const Ptr<GameObject> part(&root->transform().Find("Part")->gameObject());
  DMComponentData region{.CompType = DMComponentType::TriggerRegion, .Path = "Part", .FValues = {4, 2}};
  DMComponentProc::DataToComp(root, region);
  EXPECT_EQ(part->GetComponent<TriggerRegion>()->Width(), 4);
  // Only x and y survive: the 9 given as z comes back as 0 in both points.
  DMComponentProc::DataToComp(
      root,
      {.CompType = DMComponentType::DMElevatorTween, .Path = "Part", .FValues = {3}, .VValues = {{0, 1, 9}, {0, 8, 9}}});
  DMComponentData written;
  DMComponentProc::CompToData(root, part, DMComponentType::DMElevatorTween, written);
  EXPECT_EQ(written.Path, "Part");
  EXPECT_THAT(written.FValues, ElementsAre(3));
  EXPECT_THAT(written.VValues, ElementsAre(Vector3(0, 1, 0), Vector3(0, 8, 0)));
  // Too few values, a path that leads nowhere, and a type that isn't the renderer's. Each must be
  // passed over quietly, and as they all carry 1, a layer that is still 0 shows that none got
  // through.
  for (const DMComponentData& wrong :
       {DMComponentData{.CompType = DMComponentType::MeshRenderer, .Path = "Part", .IValues = {1}},
        DMComponentData{.CompType = DMComponentType::MeshRenderer, .Path = "Nowhere", .IValues = {1, 1}},
        DMComponentData{.CompType = DMComponentType::EntityRootTrans, .IValues = {1, 1}}}) {
    DMComponentProc::DataToComp(root, wrong);
  }
  EXPECT_EQ(part->GetComponent<MeshRenderer>()->sortingLayerID, 0);
}

TEST_F(DynamicMaps, HaveBoxesThatOpenOnce) {
  const Ptr<GameObject> place = Bench::Make(
      "{name: 'Box', components: [{$type: 'GamePlay.BattleGrimhold.MorveTreasureBox', Timer: 0.05, "
      "IsAutoTrigger: true, treasureTag: 'Monster'}]}");
  place->transform().SetPosition(Vector3(hero->Position(), 0));
  const auto box = place->GetComponent<GuestTreasureBox>();
  bench.Frame();
  // The timer of 0.05 has to run out first, so a single frame beside the box isn't enough. The six
  // that follow are, and they open it just once.
  EXPECT_EQ(box->InteractTimes, 0);
  bench.Frame(6);
  EXPECT_EQ(box->InteractTimes, 1) << "for whoever has waited beside it";
  box->TryPlayAside();  // it has none
  box->Close();
  EXPECT_FALSE(place->activeSelf());
}

}  // namespace
}  // namespace zarn
