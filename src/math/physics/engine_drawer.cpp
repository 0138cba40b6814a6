#include "math/physics/engine_drawer.h"

#include <array>

#include "engine/gfx/sprite_renderer.h"
#include "engine/scene/game_object.h"
#include "math/physics/actor_box2d.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn::CorvexPhysics::Hybrid {
namespace {

constexpr int farthest = 10000;

void AddBox(Mesh& mesh, const B2Collider2D& collider) {
  const Corvex::B2Transform place = collider.GetB2Transform();
  const Fp2 half = collider.WorldSize() * Fp2(Fp::Point5);
  const Vector4 color = ActorBox2D::ColorOf(collider.gameObject().layer);
  const auto first = static_cast<uint32_t>(mesh.vertexCount());
  for (const Fp2 corner : {Fp2(-half.x, -half.y), Fp2(-half.x, half.y), half, Fp2(half.x, -half.y)}) {
    mesh.Vertices().push_back({.position = PvpDefine::GetVec2Safe(place * corner),
                               .color = Color(color.x, color.y, color.z, color.w)});
  }
  for (const uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.Triangles().push_back(first + corner);
}

}  // namespace

EngineDrawer::EngineDrawer() { sharedMaterials = {SpriteRenderer::DefaultMaterial()}; }

Renderer::Shape EngineDrawer::Describe() const {
  mesh->Clear();
  std::array<uint32_t, 1000> boxes;
  const B2Physics2D& world = PhysicsUtility::B2Physics2D;
  const int count = world.OverlapBoxNonAlloc({}, Fp2(2 * farthest), 0, boxes, Everything);
  for (const uint32_t identity : std::span(boxes).first(static_cast<size_t>(count))) {
    if (const Ptr<B2Collider2D> collider = B2Collider2D::Of(world.Find(identity))) AddBox(*mesh, *collider);
  }
  mesh->MarkChanged();
  return {mesh.Get(), {}};
}

Bounds EngineDrawer::LocalBounds() const { return {{}, Vector3(1, 1, 1) * static_cast<float>(2 * farthest)}; }

}  // namespace zarn::CorvexPhysics::Hybrid
