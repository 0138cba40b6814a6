/*
 * Checks the meshes of two drawers: one shows the colliders of the physics world, the other
 * gathers shapes until its next Update. The tests call Describe again after each change, since
 * what it returns depends on the state at that moment.
 */
#include "math/physics/engine_drawer.h"

#include <gtest/gtest.h>

#include "math/physics/debug_drawer.h"
#include "math/physics/stage_bench.h"

namespace zarn {
namespace {

class EngineDrawerTest : public StageBench {};

TEST_F(EngineDrawerTest, DrawsWhatStandsInTheWorld) {
  const auto box = AddBox("turned", {3, 0}, {4, 2});
  // Set before Enter, which loads the stage. A quarter turn makes the 4 by 2 box 2 wide.
  box->GetComponent<TransformFixed>()->globalRot.z = 90;
  AddBox("off", {3, 0}, {4, 2})->SetActive(false);
  Enter(2);
  const auto drawer = GameObject::Create()->AddComponent<CorvexPhysics::Hybrid::EngineDrawer>();
  const Mesh& mesh = *drawer->Describe().mesh;
  EXPECT_EQ(mesh.vertexCount(), 4);
  EXPECT_NEAR(mesh.bounds().size().x, 2, 1e-3);
  EXPECT_NEAR(mesh.bounds().center.x, 3, 1e-3);
  PhysicsUtility::UninitPhysics();
  EXPECT_EQ(drawer->Describe().mesh->vertexCount(), 0);
}

TEST_F(EngineDrawerTest, DrawsShapesForOneFrame) {
  GameObject::Create("camera")->tag = "MainCamera";
  CorvexPhysics::Hybrid::DebugDrawer shapes;
  ASSERT_TRUE(shapes.Drawer);
  const auto corners = [&] { return shapes.Drawer->Describe().mesh->vertexCount(); };
  shapes.DrawAABB({{}, Fp2(4, 2)}, Corvex::Common::Color::Red);
  // The outline has four edges with four corners each; the point below adds one more set of four.
  EXPECT_EQ(corners(), 4 * 4);
  EXPECT_EQ(shapes.Drawer->Describe().mesh->Vertices()[0].color, Color32(255, 0, 0));
  EXPECT_NEAR(shapes.Drawer->Describe().mesh->bounds().size().x, 4, 0.1);
  shapes.DrawPoint(Fp2(1, 1), 100, Corvex::Common::Color::Blue);
  EXPECT_EQ(corners(), 5 * 4);
  shapes.Drawer->Update();
  EXPECT_EQ(corners(), 0);
}

}  // namespace
}  // namespace zarn
