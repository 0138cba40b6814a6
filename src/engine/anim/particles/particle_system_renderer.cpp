/*
 * Builds one mesh from a system's living particles, with a copy of a pattern for each and, if
 * wanted, a band along its trail. Describe refills the mesh through Fill, which changes places
 * from the particles' space into the target's. LocalBounds goes through the same particles and
 * trails by itself, so a change to what is drawn may have to be made there too.
 */
#include "engine/anim/particles/particle_system_renderer.h"

#include <numbers>

#include "engine/anim/particles/particle_system.h"
#include "engine/gfx/sprite_renderer.h"
#include "engine/scene/game_object.h"

namespace zarn {

// With just this one material no trails are drawn, as Fill asks for a second.
ParticleSystemRenderer::ParticleSystemRenderer() { sharedMaterials = {SpriteRenderer::DefaultMaterial()}; }

const ParticleSystem* ParticleSystemRenderer::FindSystem() const {
  if (!system) system = GetComponent<ParticleSystem>();
  return system.Get();
}

void ParticleSystemRenderer::Fill(Mesh& target, const Matrix4x4& fromWorld) const {
  target.Clear();
  const ParticleSystem* shown = FindSystem();
  if (shown == nullptr) return;
  const Matrix4x4 toTarget = fromWorld * shown->SpaceToWorld();
  // SizeOf gives world sizes, so they need the target's scale as well. A mirrored system gets a
  // negative width.
  const float scale = fromWorld.MultiplyVector({1, 0, 0}).Magnitude();
  const Vector2 size(shown->IsMirrored() ? -scale : scale, scale);
  for (const Particle& particle : shown->Living()) {
    AddParticle(target, particle, toTarget.MultiplyPoint(particle.position), size * shown->SizeOf(particle),
                shown->ColorOf(particle));
    if (shown->trails.enabled && sharedMaterials.size() > 1) AddTrail(target, *shown, particle, toTarget);
  }
  target.MarkChanged();
}

void ParticleSystemRenderer::AddParticle(Mesh& target, const Particle& particle, Vector3 place, Vector2 size,
                                         Color32 color) const {
  static const Ref<Mesh> square = [] {
    Ref<Mesh> made = MakeRef<Mesh>("Particle");
    made->AddQuad({-0.5f, -0.5f, 1, 1}, {0, 0, 1, 1});
    return made;
  }();
  const Mesh& pattern = mesh ? *mesh : *square;
  // Shifts the pattern's indices behind the vertices already there: with 4 in the mesh, corners 0
  // to 3 become 4 to 7.
  const auto first = static_cast<uint32_t>(target.Vertices().size());
  const float turn = particle.rotation * std::numbers::pi_v<float> / 180;
  const float sine = std::sin(turn), cosine = std::cos(turn);
  for (Vertex vertex : pattern.Vertices()) {
    const Vector3 corner = vertex.position;
    const Vector2 turned(cosine * corner.x - sine * corner.y, sine * corner.x + cosine * corner.y);
    // Turned before it is sized, so that a mirrored width flips the turned picture. The depth uses
    // size.y, which mirroring leaves alone.
    vertex.position = place + Vector3(turned * size, corner.z * size.y);
    vertex.color = Color(vertex.color) * Color(color);
    target.Vertices().push_back(vertex);
  }
  for (uint32_t corner : pattern.Triangles()) target.Triangles().push_back(first + corner);
}

// Narrower towards its end.
void ParticleSystemRenderer::AddTrail(Mesh& target, const ParticleSystem& shown, const Particle& particle,
                                      const Matrix4x4& toTarget) const {
  const List<Vector4>& trail = particle.trail;
  // A band needs two places to have a direction.
  if (trail.size() < 2) return;
  const auto placeOf = [&](size_t i) { return toTarget.MultiplyPoint({trail[i].x, trail[i].y, trail[i].z}); };
  const float width = shown.SizeOf(particle) * shown.trails.width / 2;
  const Color32 color = shown.ColorOf(particle);
  std::vector<uint32_t>& triangles = target.Triangles(1);
  for (size_t i = 0; i < trail.size(); ++i) {
    // From the place before to the one after, which smooths the bends; at either end the place
    // itself stands in for the missing neighbour.
    const Vector2 along = (placeOf(std::min(i + 1, trail.size() - 1)) - placeOf(i > 0 ? i - 1 : 0)).XY().Normalized();
    // 1 when new and 0 at the end of the trail's lifetime: an age of 0.05 out of 0.2 leaves 0.75
    // of the width.
    const float left = 1 - trail[i].w / shown.trails.lifetime;
    const Vector3 place = placeOf(i), side = Vector2(-along.y, along.x) * (width * left);
    const auto corner = static_cast<uint32_t>(target.Vertices().size());
    target.Vertices().push_back({.position = place - side, .color = color, .uv = {left, 0, 0, 0}});
    target.Vertices().push_back({.position = place + side, .color = color, .uv = {left, 1, 0, 0}});
    if (i == 0) continue;
    // Two triangles join the pair of vertices before with this one; the first place has no pair
    // before it.
    for (uint32_t c : {corner - 2, corner - 1, corner + 1, corner + 1, corner, corner - 2}) triangles.push_back(c);
  }
}

Renderer::Shape ParticleSystemRenderer::Describe() const {
  Fill(*drawn, {});
  return {drawn.Get(), {}};
}

Bounds ParticleSystemRenderer::LocalBounds() const {
  const ParticleSystem* shown = FindSystem();
  if (shown == nullptr || shown->Living().empty()) return {};
  const Matrix4x4 toLocal = transform().worldToLocalMatrix() * shown->SpaceToWorld();
  // Begins at a particle instead of the object's origin, which may lie far from them all.
  Bounds box(toLocal.MultiplyPoint(shown->Living().front().position), {});
  float largest = 0;
  for (const Particle& particle : shown->Living()) {
    box.Encapsulate(toLocal.MultiplyPoint(particle.position));
    for (const Vector4& past : particle.trail) box.Encapsulate(toLocal.MultiplyPoint({past.x, past.y, past.z}));
    largest = std::max(largest, shown->SizeOf(particle));
  }
  // The largest world size, in local units. Added whole on each side, it covers the square at any
  // turn, whose corners reach about 0.71 of it.
  const float reach = largest * transform().worldToLocalMatrix().MultiplyVector({1, 0, 0}).Magnitude();
  box.extents += Vector3(reach, reach, reach);
  return box;
}

}  // namespace zarn
