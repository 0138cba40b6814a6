/*
 * Builds the meshes for stripes, ground glows and inner wall fills, and looks up templates and
 * model rows. The mesh makers hand their lists to MakeMesh, which adds the quads of one item after
 * another to a shared buffer and makes the mesh at the end. The quads go through stripeQuadToVB,
 * which pairs place corners with picture corners by their index, so turning or mirroring a picture
 * is just a reordering of the place corners.
 */
#include "app/worldgen/stage/stage_boundary_gen_utils.h"

#include "config/xlsx/stage_gen_bounds_model_conf.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

using Corners = StageBoundaryGenUtils::Corners;

constexpr auto CornersOf = &StageBoundaryGenUtils::CornersOf;

// Parts of the pictures: quarters for stripes, halves for glows.
const Corners s_UVStripeLine = CornersOf({0, 0.5f, 0.5f, 0.5f}), s_UVStripeCornerOut = CornersOf({0.5f, 0.5f, 0.5f, 0.5f});
const Corners s_UVStripeCornerIn = CornersOf({0.5f, 0, 0.5f, 0.5f}), s_UVStripeEnd = CornersOf({0, 0, 0.5f, 0.5f});
const Corners s_UVGroundGlowRepeat = CornersOf({0, 0, 0.5f, 1}), s_UVGroundGlowRight = CornersOf({0.5f, 0, 0.5f, 1});

template <class T, class F> Ref<Mesh> MakeMesh(const List<T>& items, const std::string& name, F&& add) {
  // An empty list gives an empty reference, so callers have to check before they use the mesh.
  if (items.empty()) return {};
  VtxBuffer buffer;
  for (const T& item : items) add(item, buffer);
  Ref<Mesh> mesh = buffer.ToMesh();
  mesh->SetName(name);
  return mesh;
}

void AddSegment(const DecorateStripeSegment& segment, VtxBuffer& buffer) {
  using enum WorldGenAxisDirection;
  // Looks at both ends, so the result is the same whichever way the stripe runs through the cell.
  const auto flows = [&](WorldGenAxisDirection direction) {
    return segment.FlowIn == direction || segment.FlowOut == direction;
  };
  // One quad fills the whole cell: cell (3, 5) spans 3 to 4 and 5 to 6. The turns and flips below
  // keep it there.
  Corners places = CornersOf({static_cast<float>(segment.CellPos.x), static_cast<float>(segment.CellPos.y), 1, 1});
  const auto turn = [&](int quarters) {
    for (int i = 0; i < quarters; ++i) StageBoundaryGenUtils::stripePosRotate90CW(places);
  };
  // Both ceiling corners keep this picture; the other cases replace it.
  const Corners* picture = &s_UVStripeEnd;
  switch (segment.SegType()) {
    case DecorateStripeSegmentType::Line:
      picture = &s_UVStripeLine;
      // The picture is drawn for a surface that faces up. One clockwise turn brings its top edge
      // to the right, two to the bottom, three to the left.
      if (segment.SurfaceNormal == Right) turn(1);
      if (segment.SurfaceNormal == Down) turn(2);
      if (segment.SurfaceNormal == Left) turn(3);
      break;
    case DecorateStripeSegmentType::CornerOutGround:
      picture = &s_UVStripeCornerOut;
      if (flows(Right)) StageBoundaryGenUtils::stripePosFlipX(places);
      break;
    case DecorateStripeSegmentType::CornerInGround:
      picture = &s_UVStripeCornerIn;
      if (segment.SurfaceNormal == Left) StageBoundaryGenUtils::stripePosFlipX(places);
      break;
    case DecorateStripeSegmentType::CornerOutCeiling:
      // Two quarter turns equal a flip in both axes, so the two branches differ by a mirroring in
      // x.
      if (flows(Left)) turn(2);
      else StageBoundaryGenUtils::stripePosFlipY(places);
      break;
    case DecorateStripeSegmentType::CornerInCeiling:
      if (!flows(Left)) StageBoundaryGenUtils::stripePosFlipX(places);
      break;
  }
  StageBoundaryGenUtils::stripeQuadToVB(places, *picture, buffer);
}

}  // namespace

Ptr<GameObject> StageBoundaryGenUtils::GetStageResPrefab(const std::string& path) {
  return Moxa::Asset::AssetHelper::LoadAsset<GameObject>(path, {});
}

StageBoundaryGenModelConfigPoolGroup StageBoundaryGenUtils::GetModelConfsByResGroup(const std::string& group) {
  StageBoundaryGenModelConfigPoolGroup pools;
  for (const StageGenBoundsModelConfRow& row : Xlsx::StageGenBoundsModelConf()) {
    if (row.GroupId() != group) continue;
    const auto type = static_cast<size_t>(row.ModelType());
    // A negative type becomes a huge size_t in the cast, so this one check catches both ends of
    // the range. Such a row is logged and left out, and the rest still load.
    if (type >= pools.Types.size()) {
      Moxa::Debug::LogTool::LogError("Asset", row.Res() + " has the unknown model type " + std::to_string(row.ModelType()));
      continue;
    }
    (row.CellSize() == 1 ? pools.Types[type].UnitSize : pools.Types[type].Large).push_back(row);
  }
  return pools;
}

void StageBoundaryGenUtils::stripeQuadToVB(const Corners& places, const Corners& uvs, VtxBuffer& buffer) {
  // Must be read before the vertices are added. With 4 vertices present, the new triangles are 4,
  // 5, 6 and 4, 6, 7.
  const int32_t first = buffer.vertices.Count();
  for (const Vector2& place : places) buffer.vertices.push_back(place);
  buffer.uvs.insert(buffer.uvs.end(), uvs.begin(), uvs.end());
  for (const int32_t corner : {0, 1, 2, 0, 2, 3}) buffer.indexs.push_back(first + corner);
}

void StageBoundaryGenUtils::generateOneStripeMesh(const DecorateStripe& stripe, VtxBuffer& buffer) {
  for (const DecorateStripeSegment& segment : stripe.Segs) AddSegment(segment, buffer);
}

void StageBoundaryGenUtils::generateOneGroundGlowMesh(const DecorateGroundGlow& glow, VtxBuffer& buffer) {
  if (glow.RightX <= glow.LeftX) return;
  // For Y = 10 the glow reaches from 9.2 to 14.
  const float bottom = glow.Y - DecorateGlowYDown, height = DecorateGlowYDown + DecorateGlowYUp;
  const auto add = [&](float x, float width, const Corners& picture) {
    stripeQuadToVB(CornersOf({x, bottom, width, height}), picture, buffer);
  };
  add(glow.LeftX, glow.RightX - glow.LeftX, s_UVGroundGlowRepeat);
  // The negative width puts the picture's left edge at LeftX and its right edge further left, so
  // the right ramp serves mirrored as the left one.
  add(glow.LeftX, -glow.RampLWidth, s_UVGroundGlowRight);
  add(glow.RightX, glow.RampRWidth, s_UVGroundGlowRight);
}

Ref<Mesh> StageBoundaryGenUtils::GenerateStripesMesh(const List<DecorateStripe>& stripes) {
  return MakeMesh(stripes, "_GenerateStripesMesh", generateOneStripeMesh);
}

Ref<Mesh> StageBoundaryGenUtils::GenerateGroundGlowMesh(const List<DecorateGroundGlow>& glows) {
  return MakeMesh(glows, "_GenerateGroundGlowMesh", generateOneGroundGlowMesh);
}

Ref<Mesh> StageBoundaryGenUtils::GenerateWallFillMesh(const List<Rect>& fills) {
  return MakeMesh(fills, "_WallFill", [](const Rect& fill, VtxBuffer& buffer) {
    constexpr float margin = InnerWallFillMargin;
    // The place grows by the margin but the picture coordinates stay those of the fill, so
    // adjoining fills overlap. A fill from x = 2 to 5 covers 1.95 to 5.05 and shows the picture
    // from 2 to 5.
    const Rect place(fill.x - margin, fill.y - margin, fill.width + 2 * margin, fill.height + 2 * margin);
    stripeQuadToVB(CornersOf(place), CornersOf(fill), buffer);
  });
}

}  // namespace zarn
