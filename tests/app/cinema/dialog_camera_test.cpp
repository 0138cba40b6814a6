/*
 * Moves the battle camera in to the player for a dialogue and back out again. The fixture builds
 * the camera prefab and takes its control. A test then calls Prepare, which plans the way in, and
 * In and Out, which move along it over the following frames.
 */
#include "app/battle/bench.h"
#include "app/battle/camera/camera_director.h"
#include "app/cinema/dialog_camera_control.h"

namespace zarn {
namespace {

using ZarnDialogue::DialogCameraControl;

class DialogCamera : public testing::Test {
 protected:
  DialogCamera() {
    Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Logic/CameraRoot");
    // Read after the prefab is made, since its director is the one wanted here.
    camera = CameraDirector::Cur;
    camera->Mode = CameraControlMode::ManualFull;
    control = camera->GetComponentInChildren<DialogCameraControl>();
  }
  void Prepare() {
    control->Prepare("Default", true);
    // The limit of 60 frames turns endless waiting into a failed check.
    for (int frame = 0; frame < 60 && control->Waiting; ++frame) battle.Frame();
    EXPECT_FALSE(control->Waiting);
  }
  // The y of a curve's end is its value there, so for axis 0 it is an x coordinate.
  static float End(const Ptr<CameraManualControl>& way, size_t axis) { return way->Controls[axis]->EndPoint.y; }

  BattleBench battle;
  Ptr<CameraDirector> camera;
  Ptr<DialogCameraControl> control;
};

TEST_F(DialogCamera, ComesNearerAndGoesBack) {
  battle.Hero(3);
  const Vector3 before = camera->transform().position();
  Prepare();
  control->In(false, 0);
  control->Out();  // dropped: it moves
  battle.Frame(50);
  EXPECT_FALSE(control->Waiting);
  const Vector3 near = camera->transform().position();
  EXPECT_NEAR(near.x, 3, 0.01);
  EXPECT_FLOAT_EQ(near.z, -16);

  control->SkipOut();
  control->Out();
  EXPECT_FALSE(control->Waiting);
  Prepare();
  control->In(true, 7);  // there is no such step
  EXPECT_FALSE(control->Waiting);
  control->m_cachePos = before;
  control->Out();
  battle.Frame(50);
  EXPECT_EQ(camera->Mode, CameraControlMode::BaseLogic);
}

TEST_F(DialogCamera, StaysWhereThePlayerIsCloseBy) {
  // A player 0.4 to either side leaves the end at the camera's own x, one 0.6 away draws it along
  // by 0.6.
  struct {
    float away, end;
  } const cases[] = {{0.4f, 0}, {-0.4f, 0}, {0.6f, 0.6f}};
  const auto hero = battle.Hero(0);
  // Taken once for all cases: they only prepare the way in and don't call In.
  const float x = camera->transform().position().x;
  for (const auto& [away, end] : cases) {
    hero->SetPosition({x + away, 0.05f});
    Prepare();
    EXPECT_NEAR(End(control->CameraIn, 0) - x, end, 0.01) << away;
  }
}

TEST_F(DialogCamera, GivesUpWithoutAPlayer) {
  Prepare();
  EXPECT_TRUE(control->CameraIn->Controls.empty());
}

}  // namespace
}  // namespace zarn
