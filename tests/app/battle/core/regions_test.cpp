/*
 * Checks the parts of a stage that react to where somebody or something is: bouncers, sound
 * regions, camera volumes, springy grass and switches for levels of detail. The tests build their
 * objects in code or take them from the bench's stage, move an actor or a query point, let time
 * pass and then read the result. Some step whole frames, while the volume and spring tests call
 * the update methods directly with chosen times, so their numbers can be worked out by hand. The
 * level and platform of MapLODSwitcher are static and outlive a test, so whoever changes them puts
 * them back at the end.
 */
#include <algorithm>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "app/battle/map/audio_selector_region.h"
#include "app/battle/map/bounce_players.h"
#include "app/battle/map/interactable_grass.h"
#include "app/battle/map/scene_volume.h"
#include "app/render/map_lod.h"
#include "math/physics/stage_markers.h"

namespace zarn {
namespace {

// One monster stands in the middle of the region at x = 2, the other 7 units away, so a bounce
// that ignored the region would show up in the second one.
TEST(Bouncers, ThrowThoseInTheirRegion) {
  BattleBench bench;
  const Ptr<PlayerObj> near = bench.Monster(2), far = bench.Monster(9, Fp::Point05, "far");
  bench.Frame(30);
  const auto bouncer = GameObject::Create("Bouncer")->AddComponent<BouncePlayers>();
  bouncer->detectAndBounce();  // without a region, nobody
  bouncer->BounceRegion = bouncer->gameObject().AddComponent<LogicRegion>();
  bouncer->transform().SetPosition({2, 0, 0});
  bouncer->BounceRegion->SetWidth(2);
  bouncer->BounceRegion->SetHeight(2);
  // The bounce is expected to end in an action called "freeDrop". The monster's "drop" action is
  // renamed to play that part, and it gets its own name back on the last line.
  const Ptr<GameActionLogic> fall = near->ActionMgr->ActionGroup()->FindAction("drop");
  fall->Name = "freeDrop";
  bouncer->detectAndBounce();
  EXPECT_EQ(bouncer->m_TargetList.size(), 1);
  EXPECT_EQ(near->ActionMgr->CurrentActionName(), "freeDrop");
  EXPECT_NE(far->ActionMgr->CurrentActionName(), "freeDrop");
  bench.Frame(10);
  // Ten frames later the monster has to be off the ground, so the bounce gives it real speed and
  // doesn't just change the action.
  EXPECT_GT(near->Position().y, 0.5f);
  fall->Name = "drop";
}

TEST(SoundRegions, ChangeTheSoundOfThePlayerWhoIsInside) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const BattleSounds sounds;
  std::string log;
  const auto region = GameObject::Create("Cave")->AddComponent<AudioSelectorRegion>();
  const auto wind = region->gameObject().AddComponent<SonavoxAudioAssist>();
  wind->ListAudio = {{{"sfx_wind_loop", Moxa::Sonavox::AudioSourceType::TwoD}, "wind"}};
  region->AudioAssists = {wind};
  region->EnterOperation = OperationType::Play;
  region->ExitOperation = OperationType::Stop;
  region->transform().SetPosition({5, 0, 0});
  // The scale is negative to show that a mirrored region still has a width of 4, which puts its
  // edges at 5 - 2 and 5 + 2.
  region->transform().SetLocalScale({-4, 4, 1});
  region->UseTransformScale = true;  // from 3 to 7
  // The hero is outside at 2, inside at 4 and 6, and outside again at 8. Going from 4 to 6 must
  // not start the sound again, so the log has one "on" and one "off".
  for (const Fp x : {Fp(2), Fp(4), Fp(6), Fp(8)}) {
    hero->SetPositionFp({x, 0});
    const int before = sounds.engine.PlayingCount();
    // Sixty steps of 0.01 s let a fade finish before the playing sounds are counted; counted
    // sooner, a sound that is fading out could still be among them.
    for (int i = 0; i < 60; ++i) MainLoop::Step(0.01);  // it fades
    const int after = sounds.engine.PlayingCount();
    if (after != before) log += after > before ? "on " : "off ";
  }
  EXPECT_EQ(log, "on off ");
}

// The query point moves from the wide volume (-5 to 5) into the narrow one (-1 to 1), which has
// the higher priority, and then out of both.
TEST(SceneVolumes, BlendByPriority) {
  SceneFrame frame;
  const auto add = [](float width, float offset, int32_t priority) {
    const auto volume = GameObject::Create("Volume")->AddComponent<SceneVolume>();
    volume->SetWidth(width);
    volume->SetHeight(2);
    volume->Data.CameraTargetYOffset = offset;
    volume->Priority = priority;
    return volume;
  };
  const auto wide = add(10, 1, 1), narrow = add(2, 3, 2);
  narrow->LerpInSpeed = 2;
  SceneVolumeDataMgr volumes;
  // The wide volume is registered twice, so the numbers below have to hold with a duplicate as
  // well.
  for (const auto& volume : {wide, narrow, wide}) volumes.Reg(volume);

  volumes.DoUpdate(0.25f, 4, 0);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Data.CameraTargetYOffset, 1);  // at once
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Weight, 0.25f);
  // Both volumes contain 0 and the narrow one wins by priority. Its speed of 2 over 0.25 s makes a
  // step of 0.5: the offset goes halfway from 1 to 3, and the weight from 0.25 to 0.75.
  volumes.DoUpdate(0.25f, 0, 0);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Data.CameraTargetYOffset, 2);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Weight, 0.75f);
  volumes.DoUpdate(0.5f, 5, 0);  // the right edge is outside
  // Outside the volumes the last offset is kept and just the weight sinks, here by 0.5 from 0.75
  // to 0.25, so the camera doesn't jump when somebody leaves.
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Data.CameraTargetYOffset, 2);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Weight, 0.25f);
  volumes.UnReg(narrow);
  EXPECT_EQ(volumes.GetCurVolume(0, 0), wide);
}

TEST(Grass, BendsWhereItIsTouchedAndComesToRest) {
  SpringNet springs;
  springs.Init(2.5f, 1);
  // A width of 2.5 needs three cells, the last of them half covered.
  ASSERT_EQ(springs.Width(), 3);
  std::pair<int32_t, int32_t> first, end;
  // The area reaches from x = 1 to 10 and from y = -3 to 0.5. It is cut to the grid, and the end
  // is exclusive, so cells 1 and 2 of row 0 remain.
  springs.GetArea({1, -3, 9, 3.5f}, first, end);
  EXPECT_EQ(first, std::pair(1, 0));
  EXPECT_EQ(end, std::pair(3, 1)) << "no cells beyond the area";
  springs.AddSpeed({1, 0}, {0, 0, 0.5f, 1});
  springs.Update(0.1f);
  EXPECT_GT(springs[0].x, 0);
  EXPECT_EQ(springs[1].x, 0);
  springs.OverwriteSpeed({0.1f, 0}, {0, 0, 2.5f, 1});
  // The area ends at 2.5 and covers half of the last cell, which therefore gets half of the speed:
  // 0.1 * 0.5 = 0.05.
  EXPECT_FLOAT_EQ(springs._springs[2].Velocity, 0.05f);
  EXPECT_GT(springs._springs[0].Velocity, 0.5f);  // it moves too much to feel the wind
  // A value far out of range is forced in to show that the bend read back is limited to 1.
  springs._springs[0].Value = 7;
  springs.Update(0.01f);
  EXPECT_LE(springs[0].x, 1);
  for (int i = 0; i < 1000; ++i) springs.Update(0.01f);
  // Rest means exactly 0, not nearly 0. The next test compares with 0 to find out whether the
  // grass is still, and would wait in vain if a tiny rest remained.
  EXPECT_EQ(springs._springs[0].Value, 0);
  springs.Init(1e10f, 1e10f);
  EXPECT_EQ(springs.Width(), 1024) << "not more than there is memory for";

  Rect overlap;
  const Bounds patch({5, 0, 0}, {2, 2, 0});
  EXPECT_TRUE(InteractableGrass::Intersects(Bounds({4, 0, 9}, {1, 1, 0}), patch, overlap));
  // The patch reaches from 4 to 6 and from -1 to 1, the other box from 3.5 to 4.5 and from -0.5 to
  // 0.5. The overlap is given relative to the patch's lower left corner, hence x = 0 and y = 0.5.
  // The different z of 9 plays no part.
  EXPECT_EQ(overlap, Rect(0, 0.5f, 0.5f, 1));
  EXPECT_FALSE(InteractableGrass::Intersects(Bounds({2, 0, 0}, {1, 1, 0}), patch, overlap));
}

TEST(Grass, LiesDownForWhoeverComes) {
  BattleBench bench;
  MapLODSwitcher::Platform = MapPlatform::PC;
  const Ptr<PlayerObj> hero = bench.Hero(-13);
  const Ptr<GameObject> wind = Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Map/Element/Prefab/Wind");
  // The wind hangs on the hero's model without keeping its world position, so it goes where he
  // goes.
  wind->transform().SetParent(&hero->ActorModel->transform(), false);
  const auto grass = GameObject::Find("SedgeLeft")->GetComponent<InteractableGrass>();
  const auto isStill = [&] {
    return std::ranges::all_of(grass->Springs->_springs, [](const Spring& spring) { return spring.Value == 0; });
  };
  bench.Until([&] { return !isStill(); }, [&] { hero->ActorPosition->ForceSetCurrentPhysicsVelocity({6, 0}); });
  // He started at -13, so these limits show that the grass moved when he reached it and not from
  // the beginning.
  EXPECT_GT(hero->Position().x, -12.5f);
  EXPECT_LT(hero->Position().x, -10);
  // The grass has to come to rest first, or the movement awaited after the attack could be left
  // over from the walk.
  bench.Until(isStill);
  BattleBench::Attack(hero);
  bench.Until([&] { return !isStill(); });
  EXPECT_EQ(hero->ActorBehitHistory->HitCountInAction, 0);  // it isn't hit as fighters are
  MapLODSwitcher::Platform = MapPlatform::None;
}

TEST(LevelsOfDetail, SwitchPartsOfAStage) {
  Bench bench;
  const auto stage = GameObject::Create("Stage"), far = GameObject::Create("Far"), desk = GameObject::Create("Desk");
  stage->AddComponent<MapVisualRoot>();
  const auto switcher = stage->AddComponent<MapLODSwitcher>();
  // The distant object belongs to L2: it is on at L0 and L2 and off at L3. The desk depends on the
  // platform alone.
  switcher->Components = {{.target = far, .lod = MapLOD::L2}};
  switcher->PlatformSwitch = {{.target = desk, .platform = MapPlatform::PC}};
  const struct {
    MapLOD level;
    MapPlatform platform;
    bool isFarOn, isDeskOn;
  } cases[] = {{MapLOD::L2, MapPlatform::Mobile, true, false},
               {MapLOD::L3, MapPlatform::PC, false, true},
               {MapLOD::L0, MapPlatform::PC, true, true}};
  for (const auto& [level, platform, isFarOn, isDeskOn] : cases) {
    MapLODSwitcher::LOD = level;
    MapLODSwitcher::Platform = platform;
    bench.Step();
    EXPECT_EQ(far->activeSelf(), isFarOn);
    EXPECT_EQ(desk->activeSelf(), isDeskOn);
  }
  MapLODSwitcher::LOD = MapLOD::L0;
  MapLODSwitcher::Platform = MapPlatform::None;
}

}  // namespace
}  // namespace zarn
