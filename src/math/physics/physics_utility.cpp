/*
 * Answers collision queries through whichever physics PhysicsType selects: the engine, the
 * fixed-point world or the grid. Each query branches on the type, converts its arguments to floats
 * where the engine is asked, and brings hits into the common RaycastHit2DWarp. Queries with many
 * answers go through Collect, which lends them a reused buffer, while a grid answer goes through
 * Single. Identities from the fixed-point world are turned into components by GetEngineCollider2D.
 */
#include "math/physics/physics_utility.h"

#include <algorithm>
#include <vector>

#include "engine/core/log.h"
#include "math/physics/merged_wall_colliders.h"
#include "math/physics/script_physics.h"
#include "math/support/pvp_define.h"

namespace zarn {

using CorvexPhysics::B2RaycastHit2D;

namespace {

// PhysicsType is a plain number that is compared with these. MixedType differs from WorldType in
// the box casts, which it sends to the engine.
enum Type : int32_t { EngineType = 0, MixedType = 1, WorldType = 2, GridType = 3 };

float F(Fp x) { return PvpDefine::GetFloatSafe(x); }
Vector2 F(Fp2 v) { return PvpDefine::GetVec2Safe(v); }
Fp2 ToFp2(Vector2 v) { return PvpDefine::GetFp2Safe(v); }

// Room for the answers of one query. It stays, so that queries allocate nothing.
template <class T> std::span<T> Scratch(size_t count) {
  // One buffer for each type of answer, which only ever grows. The next query with the same type
  // overwrites it, so a span from here must not be kept beyond its query.
  static std::vector<T> room;
  if (room.size() < count) room.resize(count);
  return {room.data(), count};
}

// Lets `query(span of Hit)` answer, and hands its answers on in the common form.
template <class Hit, class F> int32_t Collect(std::span<RaycastHit2DWarp> results, F&& query) {
  // The query gets exactly as much room as the caller offers, so what it finds fits into
  // `results`. Entries behind the count keep their old content.
  const std::span<Hit> hits = Scratch<Hit>(results.size());
  const int32_t count = query(hits);
  for (int32_t i = 0; i < count; ++i) {
    results[static_cast<size_t>(i)] = PhysicsUtility::GetRaycastHit2DWarp(hits[static_cast<size_t>(i)]);
  }
  return count;
}

// A grid cast yields one hit at most, so the count is 0 or 1. An empty span also gives 0, as there
// is no first entry to write.
int32_t Single(std::span<RaycastHit2DWarp> results, const CollideGridRaycastHit2D& hit) {
  if (!hit.hasHit || results.empty()) return 0;
  results[0] = PhysicsUtility::GetRaycastHit2DWarp(hit);
  return 1;
}

}  // namespace

RaycastHit2DWarp PhysicsUtility::GetRaycastHit2DWarp(const RaycastHit2D& hit) {
  RaycastHit2DWarp result(ToFp2(hit.point), ToFp2(hit.normal), Fp(hit.fraction), Fp(hit.distance));
  result.collider = hit.collider;
  return result;
}

RaycastHit2DWarp PhysicsUtility::GetRaycastHit2DWarp(const B2RaycastHit2D& hit) {
  RaycastHit2DWarp result(hit.point, hit.normal, hit.fraction, hit.distance);
  // The hit carries only an identity, so the component is looked up now.
  result.collider = GetEngineCollider2D(hit.worldIdentify);
  return result;
}

RaycastHit2DWarp PhysicsUtility::GetRaycastHit2DWarp(const CollideGridRaycastHit2D& hit) {
  RaycastHit2DWarp result(hit.point, hit.normal, hit.fraction, hit.distance);
  // On a miss the collider stays unset instead of being looked up from a cell that was not hit.
  if (hit.hasHit) result.collider = CollideGridWorld->GetColliderByGrid(hit.cell, hit.flags);
  return result;
}

// Made at the first call and shared by all later ones.
CorvexPhysics::ScriptPhysics& PhysicsUtility::ScriptWorld() {
  static CorvexPhysics::ScriptPhysics physics;
  return physics;
}

Ptr<Component> PhysicsUtility::GetEngineCollider2D(uint32_t worldIdentify) {
  const CorvexPhysics::BoxCollider2D* collider = B2Physics2D.Find(worldIdentify);
  if (collider == nullptr) return nullptr;
  const Ptr<CorvexPhysics::Hybrid::B2Collider2D> component = CorvexPhysics::Hybrid::B2Collider2D::Of(collider);
  // The world knows this collider, but no component belongs to it. That is logged, and callers get
  // null, just as for an unknown identity.
  if (!component) {
    Log(LogLevel::Warning, "Physics", "run here?");
    return nullptr;
  }
  // With the grid, a merged wall is reported as the engine's box with the same index. If the
  // object has merged walls but this component is none of them, the result is null; in the other
  // types it is the component itself.
  const auto walls = PhysicsType == GridType ? component->GetComponent<MergedWallColliders>() : nullptr;
  if (walls) return walls->GetBoxCollider2D(component);
  return component;
}

RaycastHit2DWarp PhysicsUtility::Raycast(Fp2 origin, Fp2 direction, Fp distance, int32_t layerMask, bool defaultPhysics) {
  // Comes before the check of the world, so that `defaultPhysics` gets an answer even where no
  // fixed-point world has been set up.
  if (PhysicsType == EngineType || defaultPhysics) {
    return GetRaycastHit2DWarp(Physics2D::Raycast(F(origin), F(direction), F(distance), layerMask));
  }
  // Without a world the answer is an empty hit. This holds for the grid as well, which is asked
  // only below.
  if (!B2Physics2D.Initialized()) return GetRaycastHit2DWarp(B2RaycastHit2D());
  if (PhysicsType == GridType) {
    return GetRaycastHit2DWarp(CollideGridWorld->Raycast(origin, direction, distance, layerMask));
  }
  return GetRaycastHit2DWarp(B2Physics2D.Raycast(origin, direction, distance, static_cast<uint32_t>(layerMask)));
}

int32_t PhysicsUtility::RaycastNonAlloc(Fp2 origin, Fp2 direction, std::span<RaycastHit2DWarp> results, Fp distance,
                                        int32_t layerMask) {
  FSP_TRACK(780, origin, direction, distance, layerMask);
  // Only the nearest branch differs from RaycastBehitBox: here the grid answers for the stage,
  // with a single hit even if the span has room for more.
  if (PhysicsType == GridType) {
    return Single(results, CollideGridWorld->Raycast(origin, direction, distance, layerMask));
  }
  return RaycastActors(origin, direction, results, distance, layerMask);
}

int32_t PhysicsUtility::RaycastBehitBox(Fp2 origin, Fp2 direction, std::span<RaycastHit2DWarp> results, Fp distance,
                                        int32_t layerMask) {
  FSP_TRACK(781, origin, direction, distance, layerMask);
  // Skips the grid, so in type 3 the fixed-point world is asked.
  return RaycastActors(origin, direction, results, distance, layerMask);
}

int32_t PhysicsUtility::RaycastActors(Fp2 origin, Fp2 direction, std::span<RaycastHit2DWarp> results, Fp distance,
                                      int32_t layerMask) {
  // Only type 0 goes to the engine; types 1, 2 and 3 all continue to the fixed-point world below.
  if (PhysicsType == EngineType) {
    return Collect<RaycastHit2D>(results, [&](std::span<RaycastHit2D> hits) {
      return Physics2D::RaycastNonAlloc(F(origin), F(direction), hits, F(distance), layerMask);
    });
  }
  return Collect<B2RaycastHit2D>(results, [&](std::span<B2RaycastHit2D> hits) {
    return B2Physics2D.RaycastNonAlloc(origin, direction, hits, distance, static_cast<uint32_t>(layerMask));
  });
}

RaycastHit2DWarp PhysicsUtility::BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance, int32_t layerMask,
                                         bool defaultPhysics) {
  FSP_TRACK(778, origin, size, angle, direction, distance, layerMask, defaultPhysics);
  // Type 1 is included, although its casts go to the engine: without a world it gets an empty hit,
  // unless `defaultPhysics` is set.
  const bool hasNoWorld = PhysicsType != EngineType && !B2Physics2D.Initialized();
  if (hasNoWorld && !defaultPhysics) return GetRaycastHit2DWarp(B2RaycastHit2D());
  if (PhysicsType == EngineType || PhysicsType == MixedType || defaultPhysics) {
    return GetRaycastHit2DWarp(Physics2D::BoxCast(F(origin), F(size), F(angle), F(direction), F(distance), layerMask));
  }
  // The grid takes no angle, so here the box is cast without its turn.
  if (PhysicsType == GridType) {
    return GetRaycastHit2DWarp(CollideGridWorld->BoxCast(origin, size, direction, distance, layerMask));
  }
  return GetRaycastHit2DWarp(
      B2Physics2D.BoxCast(origin, size, angle, direction, distance, static_cast<uint32_t>(layerMask)));
}

int32_t PhysicsUtility::BoxCastNonAlloc(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, std::span<RaycastHit2DWarp> results,
                                        Fp distance, int32_t layerMask) {
  FSP_TRACK(779, origin, size, angle, direction, distance, layerMask);
  if (PhysicsType == GridType) {
    return Single(results, CollideGridWorld->BoxCast(origin, size, direction, distance, layerMask));
  }
  // Types 0 and 1 fall through to the engine at the end, the same split as in BoxCast.
  if (PhysicsType == WorldType) {
    return Collect<B2RaycastHit2D>(results, [&](std::span<B2RaycastHit2D> hits) {
      return B2Physics2D.BoxCastNonAlloc(origin, size, angle, direction, hits, distance, static_cast<uint32_t>(layerMask));
    });
  }
  return Collect<RaycastHit2D>(results, [&](std::span<RaycastHit2D> hits) {
    return Physics2D::BoxCastNonAlloc(F(origin), F(size), F(angle), F(direction), hits, F(distance), layerMask);
  });
}

Ptr<Component> PhysicsUtility::OverlapPoint(Fp2 point, int32_t layerMask) {
  FSP_TRACK(782, point, layerMask);
  if (PhysicsType == EngineType) return Physics2D::OverlapPoint(F(point), layerMask);
  // Type 3 asks the fixed-point world here and not the grid, so a merged wall comes back as its
  // engine box.
  return GetEngineCollider2D(B2Physics2D.OverlapPoint(point, static_cast<uint32_t>(layerMask)));
}

bool PhysicsUtility::OverlapBox(Fp2 point, Fp2 size, Fp angle, int32_t layerMask) {
  FSP_TRACK(784, point, size, angle, layerMask);
  if (PhysicsType == EngineType) {
    return static_cast<bool>(Physics2D::OverlapBox(F(point), F(size), F(angle), layerMask));
  }
  if (PhysicsType == GridType) return CollideGridWorld->OverlapBox(point, size, layerMask).hasHit;
  // The world answers with an identity, and 0 stands for nothing found.
  return B2Physics2D.OverlapBox(point, size, angle, static_cast<uint32_t>(layerMask)) != 0;
}

int32_t PhysicsUtility::OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, std::span<Ptr<Component>> results,
                                           int32_t layerMask) {
  FSP_TRACK(785, point, size, angle, layerMask);
  PvpDefine::OnlineWaring();
  // The grid branch writes the first entry directly, so there has to be one.
  if (results.empty()) return 0;
  if (PhysicsType == GridType) {
    const CollideGridOverlapResult found = CollideGridWorld->OverlapBox(point, size, layerMask);
    // On a miss the entry keeps its old value, and callers have to go by the returned 0.
    if (found.hasHit) results[0] = CollideGridWorld->GetColliderByGrid(found.cell, found.flags);
    return found.hasHit;
  }
  if (PhysicsType == EngineType) {
    // The engine fills pointers to Collider2D, while the caller wants pointers to Component. A
    // span of one cannot serve as a span of the other, hence the detour through the buffer.
    const auto found = Scratch<Ptr<Collider2D>>(results.size());
    const int32_t count = Physics2D::OverlapBoxNonAlloc(F(point), F(size), F(angle), found, layerMask);
    std::copy_n(found.begin(), count, results.begin());
    return count;
  }
  const auto found = Scratch<uint32_t>(results.size());
  const int32_t count = B2Physics2D.OverlapBoxNonAlloc(point, size, angle, found, static_cast<uint32_t>(layerMask));
  // An identity without a component becomes null but keeps its place, so the count is unchanged
  // and callers must check each entry.
  std::transform(found.begin(), found.begin() + count, results.begin(), &GetEngineCollider2D);
  return count;
}

int32_t PhysicsUtility::OverlapCircleNonAlloc(Fp2 point, Fp radius, std::span<Ptr<Collider2D>> results, int32_t layerMask) {
  FSP_TRACK(786, point, radius, layerMask);
  // The caller's span already has the engine's type, so it is filled directly, without buffer or
  // conversion.
  return Physics2D::OverlapCircleNonAlloc(F(point), F(radius), results, layerMask);
}

int32_t PhysicsUtility::OverlapPointNonAlloc(Fp2 point, std::span<Ptr<Collider2D>> results, int32_t layerMask) {
  FSP_TRACK(787, point, layerMask);
  return Physics2D::OverlapPointNonAlloc(F(point), results, layerMask);
}

int32_t PhysicsUtility::Raycast(Vector2 origin, Vector2 direction, const ContactFilter2D& filter,
                                std::span<RaycastHit2DWarp> results, float distance) {
  FSP_TRACK(788);
  // The filter takes the place of a layer mask, and the arguments are floats already; only the
  // hits need converting.
  return Collect<RaycastHit2D>(results, [&](std::span<RaycastHit2D> hits) {
    return Physics2D::RaycastNonAlloc(origin, direction, filter, hits, distance);
  });
}

RaycastHit2DWarp PhysicsUtility::Raycast(Vector2 origin, Vector2 direction, float distance, int32_t layerMask) {
  return GetRaycastHit2DWarp(Physics2D::Raycast(origin, direction, distance, layerMask));
}

RaycastHit2D PhysicsUtility::BoxCastForCamera(Vector2 origin, Vector2 size, float angle, Vector2 direction, float distance,
                                              int32_t layerMask) {
  // Handed back in the engine's own form, so the camera's numbers do not pass through fixed-point
  // and back.
  return Physics2D::BoxCast(origin, size, angle, direction, distance, layerMask);
}

float PhysicsUtility::GetPhysicsFloatVal(Fp value) { return F(value); }
Vector2 PhysicsUtility::GetPhysicsFloatVal(Fp2 value) { return F(value); }

Fp PhysicsUtility::RandomRangeForLog(Fp min, Fp max) {
  FSP_TRACK(761, min, max);
  // Draws from the generator in the current lockstep state, which must exist. Each draw moves that
  // generator on, so an added or dropped call changes what later draws get.
  return LockstepState::Current->m_random.NextFp(min, max);
}

int32_t PhysicsUtility::RandomRangeIntForLog(int32_t min, int32_t max) {
  FSP_TRACK(762, min, max);
  // Shares its generator with RandomRangeForLog, so the order of calls between the two matters as
  // well.
  return LockstepState::Current->m_random.NextInt(min, max);
}

}  // namespace zarn
