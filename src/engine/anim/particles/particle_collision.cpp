/*
 * Tests a particle's last step against the 2D colliders and, on a hit, sets it at the surface,
 * bounces it and shortens its life. The test runs in world space, and the results go back into the
 * particle's own space.
 */
#include "engine/anim/particles/particle_system.h"
#include "engine/physics2d/physics2d.h"
#include "engine/scene/game_object.h"

namespace zarn {

Ptr<GameObject> ParticleSystem::Collide(Particle& particle, Vector3 before) const {
  const Matrix4x4 toWorld = SpaceToWorld();
  const Vector3 from = toWorld.MultiplyPoint(before);
  const Vector2 way = (toWorld.MultiplyPoint(particle.position) - from).XY();
  const float length = way.Magnitude();
  if (length == 0) return nullptr;
  const RaycastHit2D hit = Physics2D::Raycast(from.XY(), way, length, collision.collidesWith);
  if (!hit || hit.distance <= 0) return nullptr;  // from inside it gets out
  const Matrix4x4 fromWorld = toWorld.Inverse();
  const Vector3 velocity = toWorld.MultiplyVector(particle.velocity);
  // Turns round the part along the normal: (3, -4) on a floor with normal (0, 1) becomes (3, 4).
  const Vector2 back = velocity.XY() - hit.normal * (2 * velocity.XY().Dot(hit.normal));
  particle.position = fromWorld.MultiplyPoint({hit.point + hit.normal * 0.001f, from.z});
  particle.velocity = fromWorld.MultiplyVector({back * collision.bounce, velocity.z});
  particle.remainingLifetime -= collision.lifetimeLoss * particle.startLifetime;
  return &hit.collider->gameObject();
}

}  // namespace zarn
