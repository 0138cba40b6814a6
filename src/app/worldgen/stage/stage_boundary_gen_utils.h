#pragma once

#include <array>
#include <string>

#include "app/render/material/vtx_buffer.h"
#include "app/worldgen/stage/stage_boundary_gen_comp.h"
#include "app/worldgen/stage/stage_sector.h"

namespace zarn {

// Templates and meshes that generated stages are dressed with. Each kind of decoration is one mesh for a whole stage;
// without anything to show there is none.
struct StageBoundaryGenUtils {
  static constexpr const char* BoundaryModelDir = "GamePlay/Map/Element/Prefab/StageGenBoundary";
  static constexpr float DecorateGlowYDown = 0.8f, DecorateGlowYUp = 4, InnerWallFillMargin = 0.05f;

  static Ptr<GameObject> GetStageResPrefab(const std::string& path);
  static Ptr<GameObject> GetBoundaryPrefab(const std::string& res) {
    return GetStageResPrefab(std::string(BoundaryModelDir) + "/" + res);
  }
  static Ptr<GameObject> InstantiateFromBoundaryPrefab(Ptr<GameObject> prefab, Ptr<Transform> parent) {
    return StageSectorGenUtil::InstantiateFromFragPrefab(prefab, parent);
  }
  static StageBoundaryGenModelConfigPoolGroup GetModelConfsByResGroup(const std::string& group);

  static Ref<Mesh> GenerateStripesMesh(const List<DecorateStripe>& stripes);
  static Ref<Mesh> GenerateGroundGlowMesh(const List<DecorateGroundGlow>& glows);
  static Ref<Mesh> GenerateWallFillMesh(const List<Rect>& fills);
  static void generateOneStripeMesh(const DecorateStripe& stripe, VtxBuffer& buffer);
  static void generateOneGroundGlowMesh(const DecorateGroundGlow& glow, VtxBuffer& buffer);

  // Corners in the order lower left, upper left, upper right, lower right.
  using Corners = std::array<Vector2, 4>;
  HIDDEN static Corners CornersOf(const Rect& place) {
    return {Vector2(place.x, place.y), Vector2(place.x, place.yMax()), Vector2(place.xMax(), place.yMax()),
            Vector2(place.xMax(), place.y)};
  }
  static void stripeQuadToVB(const Corners& places, const Corners& uvs, VtxBuffer& buffer);
  // These turn or mirror the picture on a quad.
  static void stripePosRotate90CW(Corners& places) { places = {places[1], places[2], places[3], places[0]}; }
  static void stripePosFlipX(Corners& places) { places = {places[3], places[2], places[1], places[0]}; }
  static void stripePosFlipY(Corners& places) { places = {places[1], places[0], places[3], places[2]}; }
};

}  // namespace zarn
