#include "app/battle/action/action_logic_group.h"
#include "app/battle/bench.h"
#include "app/battle/map/bounce_players.h"
#include "app/battle/map/scene_volume.h"

namespace zarn {
namespace {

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
  const Ptr<GameActionLogic> fall = near->ActionMgr->ActionGroup()->FindAction("drop");
  fall->Name = "freeDrop";
  bouncer->detectAndBounce();
  EXPECT_EQ(bouncer->m_TargetList.size(), 1);
  EXPECT_EQ(near->ActionMgr->CurrentActionName(), "freeDrop");
  EXPECT_NE(far->ActionMgr->CurrentActionName(), "freeDrop");
  bench.Frame(10);
  EXPECT_GT(near->Position().y, 0.5f);
  fall->Name = "drop";
}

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
  for (const auto& volume : {wide, narrow, wide}) volumes.Reg(volume);

  volumes.DoUpdate(0.25f, 4, 0);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Data.CameraTargetYOffset, 1);  // at once
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Weight, 0.25f);
  volumes.DoUpdate(0.25f, 0, 0);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Data.CameraTargetYOffset, 2);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Weight, 0.75f);
  volumes.DoUpdate(0.5f, 5, 0);  // the right edge is outside
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Data.CameraTargetYOffset, 2);
  EXPECT_FLOAT_EQ(volumes.GetCurVolumeData().Weight, 0.25f);
  volumes.UnReg(narrow);
  EXPECT_EQ(volumes.GetCurVolume(0, 0), wide);
}

}  // namespace
}  // namespace zarn
