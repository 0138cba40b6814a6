/*
 * Builds one mesh out of two sources: the boxes that the fixed-point world holds when Describe
 * runs, and the strokes posted since the last Update. Lines and points become quads in engine
 * floats as soon as they are posted, so Describe only has to add their corners. Update empties the
 * strokes, so whatever should stay visible must be posted again in each frame.
 */
#include "math/physics/engine_drawer.h"

#include <array>
#include <cmath>

#include "engine/gfx/sprite_renderer.h"
#include "engine/scene/game_object.h"
#include "math/physics/actor_box2d.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn::CorvexPhysics::Hybrid {
namespace {

// Reach from the origin in each direction, so Describe asks for a square 20000 wide. LocalBounds
// reports the same extent, and the two should change together.
constexpr int farthest = 10000;

constexpr float lineWidth = 0.02f;

void AddQuad(Mesh& mesh, const Vector2 (&corners)[4], Color color) {
  // Indices count from this quad's first vertex: with 8 vertices already there, the triangles are
  // 8, 9, 10 and 10, 11, 8. The corners must therefore go round the quad in order.
  const auto first = static_cast<uint32_t>(mesh.vertexCount());
  for (const Vector2 corner : corners) mesh.Vertices().push_back({.position = corner, .color = color});
  for (const uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.Triangles().push_back(first + corner);
}

void AddBox(Mesh& mesh, const B2Collider2D& collider) {
  const Corvex::B2Transform place = collider.GetB2Transform();
  const Fp2 half = collider.WorldSize() * Fp2(Fp::Point5);
  const Vector4 color = ActorBox2D::ColorOf(collider.gameObject().layer);
  // Corners are given relative to the collider's middle and then placed by its transform, so a
  // turned box is shown turned.
  const auto at = [&](Fp x, Fp y) { return PvpDefine::GetVec2Safe(place * Fp2(x, y)); };
  AddQuad(mesh, {at(-half.x, -half.y), at(-half.x, half.y), at(half.x, half.y), at(half.x, -half.y)},
          {color.x, color.y, color.z, color.w});
}

}  // namespace

EngineDrawer::EngineDrawer() { sharedMaterials = {SpriteRenderer::DefaultMaterial()}; }

Ptr<EngineDrawer> EngineDrawer::GetDrawer() {
  // The search runs only while no drawer is known. Without a tagged camera the result is null, and
  // the next call searches again.
  const Ptr<GameObject> camera = present ? nullptr : GameObject::FindWithTag("MainCamera");
  if (camera) present = camera->GetOrAddComponent<EngineDrawer>();
  return present;
}

void EngineDrawer::Update() { strokes.clear(); }

void EngineDrawer::PostLines(const List<Line>& lines, Color color) {
  for (const auto& [from, to] : lines) {
    const Vector2 a = PvpDefine::GetVec2Safe(from.xy()), b = PvpDefine::GetVec2Safe(to.xy()), way = b - a;
    const float length = std::sqrt(way.Dot(way));
    // A line without length has no direction, and the division below would be by zero.
    if (length <= 0) continue;
    // A quarter turn of the line, cut to half its width: from (0, 0) to (4, 0) this is (0, 0.01),
    // and the quad reaches from -0.01 to 0.01 in height.
    const Vector2 side = Vector2(-way.y, way.x) * (lineWidth / 2 / length);
    strokes.push_back({{a - side, a + side, b + side, b - side}, color});
  }
}

void EngineDrawer::PostPoint(const Fp3& center, Fp halfSize, Color color) {
  const Vector2 at = PvpDefine::GetVec2Safe(center.xy());
  const float half = PvpDefine::GetFloatSafe(halfSize);
  strokes.push_back(
      {{at + Vector2(-half, -half), at + Vector2(-half, half), at + Vector2(half, half), at + Vector2(half, -half)}, color});
}

Renderer::Shape EngineDrawer::Describe() const {
  mesh->Clear();
  // At most 1000 boxes are shown. The array starts uninitialized, so only the first `count`
  // entries may be read.
  std::array<uint32_t, 1000> boxes;
  const B2Physics2D& world = PhysicsUtility::B2Physics2D;
  const int count = world.OverlapBoxNonAlloc({}, Fp2(2 * farthest), 0, boxes, Everything);
  for (const uint32_t identity : std::span(boxes).first(static_cast<size_t>(count))) {
    if (const Ptr<B2Collider2D> collider = B2Collider2D::Of(world.Find(identity))) AddBox(*mesh, *collider);
  }
  for (const Stroke& stroke : strokes) AddQuad(*mesh, stroke.corners, stroke.color);
  mesh->MarkChanged();
  return {mesh.Get(), {}};
}

Bounds EngineDrawer::LocalBounds() const { return {{}, Vector3(1, 1, 1) * static_cast<float>(2 * farthest)}; }

}  // namespace zarn::CorvexPhysics::Hybrid
