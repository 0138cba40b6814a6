/*
 * Covers the space around the rooms with a flat mesh. It starts with one rectangle for the whole
 * area and lets each hole in turn split those it cuts, keeping only the pieces outside it. What
 * remains becomes one quad each in a single mesh.
 */
#include "app/battle/world/world_mgr_background_fill.h"

#include "app/worldgen/stage/stage_boundary_gen_utils.h"
#include "engine/gfx/renderer.h"

namespace zarn {
namespace {

bool Cuts(Rect hole, Rect rect) {
  // The hole is shrunk by the margin on all sides, so a rectangle that merely touches its edge
  // isn't split.
  constexpr float margin = WorldMgrBackgroundFill::CollisionMargin;
  return Rect(hole.x + margin, hole.y + margin, hole.width - 2 * margin, hole.height - 2 * margin).Overlaps(rect);
}

// From one end of a side to the other, with the edges of the hole that lie between.
List<float> CutsOf(float from, float to, float holeFrom, float holeTo) {
  // The cuts stay in rising order: a side from 0 to 10 with a hole from 3 to 6 gives 0, 3, 6, 10,
  // and a hole from -2 to 6 gives 0, 6, 10.
  List<float> cuts{from};
  if (holeFrom > from) cuts.push_back(holeFrom);
  if (holeTo < to) cuts.push_back(holeTo);
  cuts.push_back(to);
  return cuts;
}

}  // namespace

Ptr<GameObject> WorldMgrBackgroundFill::GetPrefab() { return StageBoundaryGenUtils::GetStageResPrefab(PrefabPath); }

void WorldMgrBackgroundFill::GenerateOutRoomFill(Rect total, const List<Rect>& holes) {
  if (const auto shape = GetComponent<MeshFilter>()) shape->sharedMesh = generateMesh(calcBGQuads(total, holes));
}

List<Rect> WorldMgrBackgroundFill::calcBGQuads(Rect total, const List<Rect>& holes) {
  List<Rect> rects{total};
  // Each hole works on the pieces that the holes before it left.
  for (const Rect& hole : holes) rects = digHole(rects, hole);
  return rects;
}

List<Rect> WorldMgrBackgroundFill::digHole(const List<Rect>& rects, Rect hole) {
  List<Rect> left;
  for (const Rect& rect : rects) {
    const List<Rect> pieces = Cuts(hole, rect) ? splitRect(rect, hole) : List<Rect>{rect};
    left.insert(left.end(), pieces.begin(), pieces.end());
  }
  return left;
}

List<Rect> WorldMgrBackgroundFill::splitRect(Rect rect, Rect hole) {
  List<Rect> pieces;
  const List<float> xs = CutsOf(rect.x, rect.xMax(), hole.x, hole.xMax()),
                    ys = CutsOf(rect.y, rect.yMax(), hole.y, hole.yMax());
  // At most 3 by 3 pieces. A hole well inside the rectangle removes the middle one and leaves 8.
  for (size_t x = 1; x < xs.size(); ++x) {
    for (size_t y = 1; y < ys.size(); ++y) {
      const Rect piece(xs[x - 1], ys[y - 1], xs[x] - xs[x - 1], ys[y] - ys[y - 1]);
      if (!Cuts(hole, piece)) pieces.push_back(piece);
    }
  }
  return pieces;
}

Ref<Mesh> WorldMgrBackgroundFill::generateMesh(const List<Rect>& quads) {
  VtxBuffer buffer;
  for (const Rect& quad : quads) addQuad(quad, buffer);
  Ref<Mesh> mesh = buffer.ToMesh();
  mesh->SetName("_GenerateGroundGlowMesh");
  return mesh;
}

void WorldMgrBackgroundFill::addQuad(Rect quad, VtxBuffer& buffer) {
  const StageBoundaryGenUtils::Corners corners = StageBoundaryGenUtils::CornersOf(quad);
  StageBoundaryGenUtils::stripeQuadToVB(corners, corners, buffer);
}

}  // namespace zarn
