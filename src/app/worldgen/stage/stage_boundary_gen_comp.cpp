/*
 * Turns stage data into objects of the scene. Decorations are built as one mesh per kind from the
 * component's own lists, so they need no session; boundary models and airwalls are read from
 * m_GenSessionTemp and are skipped without one. Models and airwalls are both placed from the lower
 * left corner of GetGlobalRect, which keeps them aligned with each other. One method goes the
 * opposite way and reads colliders in the scene back into a session's collision field.
 */
#include "app/worldgen/stage/stage_boundary_gen_comp.h"

#include <algorithm>
#include <random>

#include "app/worldgen/stage/stage_boundary_gen_utils.h"
#include "engine/core/random.h"
#include "engine/physics2d/collider2d.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

using Moxa::Asset::AssetHelper;

// An object that holds the mesh, from the template at the path.
Ptr<GameObject> MakeDecoration(const std::string& path, GameObject& parent, Ref<Mesh> mesh) {
  // Null when the template can't be instantiated. An object without a MeshFilter is still
  // returned, but the mesh is dropped.
  const Ptr<GameObject> made = AssetHelper::InstantiatePrefab(path);
  if (!made) return {};
  made->transform().SetParent(&parent.transform(), false);
  // The template's own offset, rotation and scale are overwritten, so that the mesh's coordinates
  // count directly from the parent.
  made->transform().SetLocalPosition({});
  made->transform().SetLocalRotation({});
  made->transform().SetLocalScale({1, 1, 1});
  if (const Ptr<MeshFilter> holder = made->GetComponent<MeshFilter>()) holder->sharedMesh = std::move(mesh);
  return made;
}

void MakeAirwalls(const List<Rect>& places, const std::string& name, Vector2 origin, GameObject& parent) {
  for (int32_t i = 0; i < places.Count(); ++i) {
    const Rect& place = places[static_cast<size_t>(i)];
    const Ptr<GameObject> wall = GameObject::Create(name + std::to_string(i), &parent.transform());
    // A box collider is centred on its object, so the object goes to the middle of the rectangle.
    // With the origin (10, 4), a place of 2 x 6 at (0, 0) puts it at (11, 7).
    wall->transform().SetPosition(origin + place.center());
    wall->layer = static_cast<int>(LayerHelper::ObjectLayer::Solid);
    wall->AddComponent<BoxCollider2D>()->SetSize(place.size());
  }
}

}  // namespace

void StageBoundaryGenComp::RefreshSeed() {
  // Both ends of the distribution are inclusive, so seeds run from 0 to INT32_MAX - 1 and are
  // never negative.
  RandSeed = std::uniform_int_distribution<int32_t>(0, INT32_MAX - 1)(engineRandom);
}

Rect StageBoundaryGenComp::GetGlobalRect() const {
  // The corner is snapped to the grid of world cells, so an object slightly off the grid still
  // gives an aligned stage.
  return {WorldGenDefine::SnapToWorldCell(transform().position().XY()), {GenParams.WorldSizeX(), GenParams.WorldSizeY()}};
}

void StageBoundaryGenComp::validatePosAndGates() {
  for (WorldGenRoomPathGate& gate : GenParams.Gates) {
    const bool isHorizontal = WorldGenDefine::IsAxisDirHorizontal(gate.ExitDirection);
    // A gate with a horizontal exit lies in a side wall and moves along y. With 10 cells there,
    // places 1 to 7 are allowed.
    const int32_t last = (isHorizontal ? GenParams.CellCountY : GenParams.CellCountX) - 3;
    // In a very small stage last may fall below 1; std::max keeps the upper bound from going under
    // the lower one, which std::clamp requires.
    gate.CellPosAlongWall = std::clamp(gate.CellPosAlongWall, 1, std::max(1, last));
  }
}

// Reuses a child of that name, so repeated runs don't pile up parents.
Ptr<GameObject> StageBoundaryGenComp::ensureChild(GameObject& parent, const std::string& childName) {
  const Ptr<Transform> present = parent.transform().Find(childName);
  return present ? Ptr<GameObject>(&present->gameObject()) : GameObject::Create(childName, &parent.transform());
}

void StageBoundaryGenComp::instantiateDecorationsFromExistingData() {
  const auto emptyChild = [this](const std::string& name) {
    const Ptr<GameObject> child = ensureChild(gameObject(), name);
    // The decoration methods create a new object at each call, so what an earlier run left is
    // cleared first.
    clearChildren(*child);
    return child;
  };
  const auto stripes = emptyChild("Deco_Stripes"), glows = emptyChild("Deco_Glows"), fills = emptyChild("Deco_WallFills");
  instantiateDecorationStripes(*stripes, DecorateStripes);
  instantiateDecorationGlows(*glows, DecorateGroundGlows);
  instantiateInnerWallFills(*fills, InnerWallFills);
}

Ptr<GameObject> StageBoundaryGenComp::instantiateDecorationStripes(GameObject& stripeParent,
                                                                   const List<DecorateStripe>& stripes) const {
  return MakeDecoration(GenParams.StripesPrefabPath, stripeParent, StageBoundaryGenUtils::GenerateStripesMesh(stripes));
}

Ptr<GameObject> StageBoundaryGenComp::instantiateDecorationGlows(GameObject& glowParent,
                                                                 const List<DecorateGroundGlow>& glows) const {
  return MakeDecoration(GenParams.GroundGlowPrefabPath, glowParent, StageBoundaryGenUtils::GenerateGroundGlowMesh(glows));
}

Ptr<GameObject> StageBoundaryGenComp::instantiateInnerWallFills(GameObject& fillParent, const List<Rect>& fills) const {
  return MakeDecoration(GenParams.WallFillPrefabPath, fillParent, StageBoundaryGenUtils::GenerateWallFillMesh(fills));
}

void StageBoundaryGenComp::instantiateBoundaryModels(GameObject& wallParent) const {
  // Without a session there are no placements, and the parent stays as it is.
  if (!m_GenSessionTemp) return;
  for (const auto* placements : {&m_GenSessionTemp->ModelPlacements, &m_GenSessionTemp->ModelPlacementsUpper}) {
    for (const BoundaryModelPlacement& placement : *placements) instantiateOneBoundaryModel(placement, wallParent);
  }
}

Ptr<GameObject> StageBoundaryGenComp::instantiateOneBoundaryModel(const BoundaryModelPlacement& placement,
                                                                  GameObject& wallParent) const {
  const std::string& res = placement.ModelConfig.Res();
  const Ptr<GameObject> prefab = StageBoundaryGenUtils::GetBoundaryPrefab(res);
  // A missing model is logged and gives null; the caller's loop goes on with the next placement.
  if (!prefab) {
    Moxa::Debug::LogTool::LogError("Editor", "Res not found: " + res);
    return {};
  }
  const Ptr<GameObject> made = StageSectorGenUtil::InstantiateFromFragPrefab(prefab, &wallParent.transform());
  // A boundary cell is one unit wide, and half a unit leads to its middle: cell (3, 0) gives (3.5,
  // 0.5) from the corner of the stage.
  const Vector2 middle(static_cast<float>(placement.CellPos.x) + 0.5f, static_cast<float>(placement.CellPos.y) + 0.5f);
  made->transform().SetPosition(GetGlobalRect().min() + middle);
  made->transform().SetLocalRotation(Quaternion::AroundZ(placement.RotateZ));
  // Mirrors by a negative scale. This replaces any scale the prefab had.
  made->transform().SetLocalScale({placement.FlipX ? -1.0f : 1.0f, placement.FlipY ? -1.0f : 1.0f, 1});
  return made;
}

void StageBoundaryGenComp::instantiateAirwalls(GameObject& wallParent) const {
  if (!m_GenSessionTemp) return;
  const Vector2 origin = GetGlobalRect().min();
  // The two lists get different names, so that boundary and inner walls can be told apart under
  // one parent.
  MakeAirwalls(m_GenSessionTemp->AirwallColliderForBoundary, "Airwall", origin, wallParent);
  MakeAirwalls(m_GenSessionTemp->AirwallColliderForInner, "AirwallFill", origin, wallParent);
}

void StageBoundaryGenComp::generateBoundaryCollisionFieldByExistingColliders(StageGenerateSession& session,
                                                                             Ptr<Transform> wallColliderInput) {
  // Leaves before Allocate, so the previous field is kept when there is no input.
  if (!session.Input) return;
  // Shared by all cells to avoid an allocation for each. Entries from count onwards may be left
  // from an earlier cell and mustn't be read.
  std::array<Ptr<Collider2D>, 10> found;
  session.BoundaryCollisionField.Allocate(session.Input->CellCountX * 2, session.Input->CellCountY * 2);
  session.BoundaryCollisionField.ForeachPixelModify([&](int32_t x, int32_t y, int32_t) {
    const Fp2 middle(Fp(x) + Fp::Point5, Fp(y) + Fp::Point5);
    const int32_t solid = LayerHelper::LayerMaskEx::Solid;
    // The small circle tests the middle of the cell, so a collider that merely touches its border
    // doesn't make it a wall.
    const int32_t count = PhysicsUtility::OverlapCircleNonAlloc(middle, Fp::Point1, found, solid);
    const bool isWall = std::any_of(found.begin(), found.begin() + count, [&](const Ptr<Collider2D>& collider) {
      // Solid colliders outside the given parent don't count.
      return collider->transform().IsChildOf(wallColliderInput);
    });
    return static_cast<int32_t>(isWall ? StageCellType::Wall : StageCellType::Space);
  });
}

}  // namespace zarn
