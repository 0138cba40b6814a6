/*
 * Steps a layer whose sensor reads the tilt from a replaceable function: a change of tilt shifts
 * it in x, and a tilt that stays lets it come back.
 */
#include "math/physics/gravity_sensor2d.h"

#include <gtest/gtest.h>

#include "engine/bench.h"

namespace zarn {
namespace {

TEST(GravitySensor2D, ShiftsWhileTheTiltChanges) {
  Bench bench;
  const auto acceleration = GravitySensor2D::getAcceleration;
  const auto layer = GameObject::Create();
  layer->transform().SetPosition({5, 0, 3});
  layer->AddComponent<GravitySensor2D>();
  bench.Step(50);
  EXPECT_EQ(layer->transform().position(), Vector3(5, 0, 3));
  GravitySensor2D::getAcceleration = [] { return Vector3(0.5f, 0, 0.8f); };
  bench.Step(10);
  EXPECT_GT(layer->transform().position().x, 15);
  EXPECT_EQ(layer->transform().position().z, 3);
  bench.Step(500);
  EXPECT_NEAR(layer->transform().position().x, 5, 0.01f);
  // The function is static, so the fake one would outlive this test. An ASSERT further up could
  // leave the test before this line.
  GravitySensor2D::getAcceleration = acceleration;
}

}  // namespace
}  // namespace zarn
