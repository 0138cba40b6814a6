#pragma once

#include "engine/core/list.h"
#include "math/physics/b2_collider2d.h"

namespace zarn::CorvexPhysics {

// What a query of scripts has hit.
struct NAMED("B2RaycastHit2D") ScriptHit {
  Ptr<Hybrid::B2Collider2D> collider;  // null for none
  uint32_t worldIdentify = 0;
  Fp distance;
  Fp2 normal, point;
  Fp fraction;
  int32_t iterations = 0;  // that a box cast took

  std::string ToString() const;
};

// The fixed-point world of the scene as scripts ask it. Colliders answer that belong to `collidesWith` and collide
// with `belongsTo`. Depths change nothing: the world is flat. Lists are filled up to their length and come back behind
// the number.
class NAMED("B2Physics2D") ScriptPhysics : public Object {
 public:
  void Initialize();
  void Dispose();
  PROPERTY bool Initialized() const;
  bool Simulate(Fp step);
  PROPERTY int32_t BodyCount() const;
  // Box casts run at once, so nobody else does them.
  PROPERTY const ScriptPhysics& Multithreading() const { return *this; }

  using Tags = PhysicsCategoryTags;
  ScriptHit Raycast(Fp2 origin, Fp2 direction, Fp distance, const Tags& belongsTo, const Tags& collidesWith,
                    Fp minDepth = {}, Fp maxDepth = {}) const;
  ScriptHit Raycast(Fp2 origin, Fp2 direction, Fp distance, int32_t collidesWith) const;
  int32_t RaycastNonAlloc(Fp2 origin, Fp2 direction, List<ScriptHit>& results, Fp distance, const Tags& belongsTo,
                          const Tags& collidesWith, Fp minDepth = {}, Fp maxDepth = {}) const;
  int32_t RaycastNonAlloc(Fp2 origin, Fp2 direction, List<ScriptHit>& results, Fp distance, int32_t collidesWith) const;

  ScriptHit BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance, const Tags& belongsTo,
                    const Tags& collidesWith, Fp minDepth = {}, Fp maxDepth = {}) const;
  ScriptHit BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance, int32_t collidesWith) const;
  int32_t BoxCastNonAlloc(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, List<ScriptHit>& outResults, Fp distance,
                          const Tags& belongsTo, const Tags& collidesWith, Fp minDepth = {}, Fp maxDepth = {}) const;
  int32_t BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, List<ScriptHit>& outResults, Fp distance,
                  int32_t collidesWith) const;

  using Collider = Ptr<Hybrid::B2Collider2D>;
  Collider OverlapBox(Fp2 point, Fp2 size, Fp angle, const Tags& belongsTo, const Tags& collidesWith, Fp minDepth = {},
                      Fp maxDepth = {}) const;
  Collider OverlapBox(Fp2 point, Fp2 size, Fp angle, int32_t collidesWith) const;
  int32_t OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, List<Collider>& results, const Tags& belongsTo,
                             const Tags& collidesWith, Fp minDepth = {}, Fp maxDepth = {}) const;
  int32_t OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, List<Collider>& results, int32_t collidesWith, Fp minDepth = {},
                             Fp maxDepth = {}) const;
  Collider OverlapPoint(Fp2 point, const Tags& belongsTo, const Tags& collidesWith, Fp minDepth = {},
                        Fp maxDepth = {}) const;
  Collider OverlapPoint(Fp2 point, int32_t collidesWith) const;
};

}  // namespace zarn::CorvexPhysics
