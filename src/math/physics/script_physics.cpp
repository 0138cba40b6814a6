/*
 * Lets scripts query the fixed-point world that PhysicsUtility holds. ScriptPhysics keeps no
 * state: its calls go to that one world, so a script that initialises, steps or disposes of it
 * does so for the whole scene. Queries come in two forms: the one with a plain mask widens to the
 * one with two tags, which asks the world and turns the identities in its answer into colliders.
 * Answers in lists pass through FillList.
 */
#include "math/physics/script_physics.h"

#include "engine/core/format.h"
#include "math/physics/physics_utility.h"

namespace zarn::CorvexPhysics {
namespace {

using Hybrid::B2Collider2D;

B2Physics2D& SceneWorld() { return PhysicsUtility::B2Physics2D; }
// The world knows bodies by identity, scripts know components, so each result is looked up at the
// time of the query.
Ptr<B2Collider2D> ComponentOf(uint32_t identity) { return B2Collider2D::Of(SceneWorld().Find(identity)); }

ScriptHit ForScripts(const B2RaycastHit2D& hit) {
  // Filled by position, so this order must follow the fields of ScriptHit.
  return {
      ComponentOf(hit.worldIdentify), hit.worldIdentify, hit.distance, hit.normal, hit.point, hit.fraction, hit.iterations};
}

// Lets `query(span)` answer, and hands its answers on as scripts know them.
template <class T, class R, class F, class Convert> int32_t FillList(List<R>& results, F&& query, Convert&& convert) {
  // The length of the list sets how much the query may write; an empty list leaves no room for
  // hits.
  std::vector<T> found(results.size());
  const int32_t count = query(std::span(found));
  // Entries past the count are reset, or hits of an earlier query would linger: with 4 entries and
  // 2 found, 0 and 1 are converted, 2 and 3 emptied.
  for (size_t i = 0; i < found.size(); ++i) results[i] = i < static_cast<size_t>(count) ? convert(found[i]) : R();
  return count;
}

}  // namespace

std::string ScriptHit::ToString() const {
  return Format("normal : {0}, distance : {1}, point : {2}, fraction : {3}, [DEBUG]iterations : {4}", normal, distance,
                point, fraction, iterations);
}

void ScriptPhysics::Initialize() { SceneWorld().Initialize(); }
void ScriptPhysics::Dispose() { SceneWorld().Dispose(); }
bool ScriptPhysics::Initialized() const { return SceneWorld().Initialized(); }
bool ScriptPhysics::Simulate(Fp step) { return SceneWorld().Simulate(step); }
int32_t ScriptPhysics::BodyCount() const { return static_cast<int32_t>(SceneWorld().Identities().size()); }

ScriptHit ScriptPhysics::Raycast(Fp2 origin, Fp2 direction, Fp distance, const Tags& belongsTo, const Tags& collidesWith, Fp,
                                 Fp) const {
  // The world takes `collidesWith` first, scripts give `belongsTo` first. Both are tags of one
  // type, so a mix-up would still compile; the queries below swap them the same way.
  return ForScripts(SceneWorld().Raycast(origin, direction, distance, collidesWith, belongsTo));
}

ScriptHit ScriptPhysics::Raycast(Fp2 origin, Fp2 direction, Fp distance, int32_t collidesWith) const {
  // `Everything` as `belongsTo` leaves the choice to the mask. The cast keeps the bits: -1 becomes
  // 4294967295, with all 32 layers set.
  return Raycast(origin, direction, distance, Everything, static_cast<uint32_t>(collidesWith));
}

int32_t ScriptPhysics::RaycastNonAlloc(Fp2 origin, Fp2 direction, List<ScriptHit>& results, Fp distance,
                                       const Tags& belongsTo, const Tags& collidesWith, Fp, Fp) const {
  return FillList<B2RaycastHit2D>(
      results,
      [&](std::span<B2RaycastHit2D> hits) {
        return SceneWorld().RaycastNonAlloc(origin, direction, hits, distance, collidesWith, belongsTo);
      },
      &ForScripts);
}

int32_t ScriptPhysics::RaycastNonAlloc(Fp2 origin, Fp2 direction, List<ScriptHit>& results, Fp distance,
                                       int32_t collidesWith) const {
  return RaycastNonAlloc(origin, direction, results, distance, Everything, static_cast<uint32_t>(collidesWith));
}

ScriptHit ScriptPhysics::BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance, const Tags& belongsTo,
                                 const Tags& collidesWith, Fp, Fp) const {
  return ForScripts(SceneWorld().BoxCast(origin, size, angle, direction, distance, collidesWith, belongsTo));
}

ScriptHit ScriptPhysics::BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance, int32_t collidesWith) const {
  return BoxCast(origin, size, angle, direction, distance, Everything, static_cast<uint32_t>(collidesWith));
}

int32_t ScriptPhysics::BoxCastNonAlloc(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, List<ScriptHit>& outResults,
                                       Fp distance, const Tags& belongsTo, const Tags& collidesWith, Fp, Fp) const {
  return FillList<B2RaycastHit2D>(
      outResults,
      [&](std::span<B2RaycastHit2D> hits) {
        return SceneWorld().BoxCastNonAlloc(origin, size, angle, direction, hits, distance, collidesWith, belongsTo);
      },
      &ForScripts);
}

int32_t ScriptPhysics::BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, List<ScriptHit>& outResults, Fp distance,
                               int32_t collidesWith) const {
  // With a list this BoxCast returns the number of hits, as BoxCastNonAlloc does, whereas the
  // overload without one returns a hit itself.
  return BoxCastNonAlloc(origin, size, angle, direction, outResults, distance, Everything,
                         static_cast<uint32_t>(collidesWith));
}

Ptr<B2Collider2D> ScriptPhysics::OverlapBox(Fp2 point, Fp2 size, Fp angle, const Tags& belongsTo, const Tags& collidesWith,
                                            Fp, Fp) const {
  return ComponentOf(SceneWorld().OverlapBox(point, size, angle, collidesWith, belongsTo));
}

Ptr<B2Collider2D> ScriptPhysics::OverlapBox(Fp2 point, Fp2 size, Fp angle, int32_t collidesWith) const {
  return OverlapBox(point, size, angle, Everything, static_cast<uint32_t>(collidesWith));
}

int32_t ScriptPhysics::OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, List<Collider>& results, const Tags& belongsTo,
                                          const Tags& collidesWith, Fp, Fp) const {
  // The world answers with bare identities here, so ComponentOf does the converting, and emptied
  // entries are null pointers.
  return FillList<uint32_t>(
      results,
      [&](std::span<uint32_t> found) {
        return SceneWorld().OverlapBoxNonAlloc(point, size, angle, found, collidesWith, belongsTo);
      },
      &ComponentOf);
}

int32_t ScriptPhysics::OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, List<Collider>& results, int32_t collidesWith, Fp,
                                          Fp) const {
  // The two empty depths settle the overload: with eight arguments only the form with two tags
  // fits, as the one with a mask takes at most seven.
  return OverlapBoxNonAlloc(point, size, angle, results, Everything, static_cast<uint32_t>(collidesWith), {}, {});
}

Ptr<B2Collider2D> ScriptPhysics::OverlapPoint(Fp2 point, const Tags& belongsTo, const Tags& collidesWith, Fp, Fp) const {
  return ComponentOf(SceneWorld().OverlapPoint(point, collidesWith, belongsTo));
}

Ptr<B2Collider2D> ScriptPhysics::OverlapPoint(Fp2 point, int32_t collidesWith) const {
  return OverlapPoint(point, Everything, static_cast<uint32_t>(collidesWith));
}

}  // namespace zarn::CorvexPhysics
