/*
 * Gives tests a stage whose boxes have matching colliders for the different physics types. AddBox
 * fills the stage, then Enter starts the chosen type and loads what stands there. The destructor
 * ends physics while stage and bench still exist, and resets the static type and grid world so
 * that the next test does not inherit them.
 */
#pragma once

#include <vector>

#include "math/online_battle.h"
#include "math/physics/physics_utility.h"
#include "math/physics/stage_markers.h"
#include "math/physics/transform_fixed.h"

namespace zarn {

using CorvexPhysics::Hybrid::B2BoxCollider2D;

// A stage of boxes, as its authors leave it: each has a collider for either physics.
class StageBench : public testing::Test {
 protected:
  static constexpr int32_t Solid = LayerHelper::LayerMaskEx::Solid;

  StageBench() { stage->AddComponent<MapLogicalRoot>(); }
  ~StageBench() {
    PhysicsUtility::UninitPhysics();
    PhysicsUtility::PhysicsType = 0;
    PhysicsUtility::CollideGridWorld = nullptr;
  }

  Ptr<GameObject> AddBox(std::string name, Vector2 centre, Vector2 size, int layer = 10, float scaleX = 1) {
    const Ptr<GameObject> box = GameObject::Create(std::move(name), &stage->transform());
    box->layer = layer;
    box->transform().SetPosition(centre);
    box->AddComponent<BoxCollider2D>()->SetSize(size);
    box->AddComponent<B2BoxCollider2D>()->_size = PvpDefine::GetFp2Safe(size);
    const auto place = box->AddComponent<TransformFixed>();
    place->globalPos = {PvpDefine::GetFp2Safe(centre), 0};
    // scaleX goes only into the fixed-point transform, so the two colliders agree only while it is
    // 1.
    place->globalScale = {Fp(scaleX), 1, 1};
    return box;
  }

  void Enter(int32_t type) {
    PhysicsUtility::InitPhysics(type);
    // The grid needs its size after it has been created and before the stage is loaded; 100 by 50
    // cells are 20 by 10 units.
    if (type == 3) PhysicsUtility::CollideGridWorld->InitStartParams(100, 50);
    PhysicsUtility::InitPhysicsWorldByLogic(*stage, {});
  }

  Bench bench;
  Ptr<GameObject> stage = GameObject::Create("stage");
};

}  // namespace zarn
