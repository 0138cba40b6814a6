#include "math/physics/engine_drawer.h"

#include <gtest/gtest.h>

#include "math/physics/stage_bench.h"

namespace zarn {
namespace {

class EngineDrawerTest : public StageBench {};

TEST_F(EngineDrawerTest, DrawsWhatStandsInTheWorld) {
  const auto box = AddBox("turned", {3, 0}, {4, 2});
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

}  // namespace
}  // namespace zarn
