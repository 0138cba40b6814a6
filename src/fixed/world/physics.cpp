/*
 * Keeps a collision world together with a table from identities to colliders, and answers ray, box
 * cast and overlap queries on it. Adding a collider gives its body the next identity as user data,
 * and this is how a query gets from a body back to a collider. Queries go through shared search
 * helpers, which ask the world for candidates, drop those that the filter refuses and hand the
 * others to a small function that picks or collects. Changes to the world deliver their contact
 * events before they finish, and receivers may add or remove colliders meanwhile, so the tables
 * are read again afterwards.
 */
#include "fixed/world/physics.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_set>
#include <utility>

#include "fixed/world/box_cast.h"
#include "fixed/world/manifold.h"

namespace zarn::CorvexPhysics {

using namespace Corvex;
using Dynamics::Filter;

namespace {

// Zero times an infinite distance is not a number, for instance. Such a coordinate becomes 0 in
// the world, not that of the origin.
Fp2 NanToZero(Fp2 v) { return {MathFp::isnan(v.x) ? Fp() : v.x, MathFp::isnan(v.y) ? Fp() : v.y}; }

B2Transform Place(Fp2 position, Fp degrees) { return {position, Rotation(degrees * Fp::PiOver180)}; }

// Sizes are full widths and the shape wants halves: (4, 2) gives half extents of 2 and 1.
PolygonShape BoxOfSize(Fp2 size) { return {size.x / 2, size.y / 2}; }

// What a box cast has of a collider that it misses.
constexpr B2RaycastHit2D miss{0, Fp::MaxValue, {}, {}, {}, 0};

// The searches visit what they find until `visit` answers false; but a box cast tells of all that it might meet.

template <class F>
void SearchRay(const World* world, Fp2 origin, Fp2 direction, Fp distance, const Filter& filter, F&& visit) {
  // Without a world `visit` is never called, so callers return their initial, empty result.
  if (!world) return;
  const Fp2 end = NanToZero(origin + direction * distance);
  world->RayCast(origin, end, [&](const Body& body, const auto& entry) {
    // True means to go on with the next body, not that this one was hit.
    if (!body.Filter().ShouldCollide(filter)) return true;
    // From (0, 0) to (10, 0) a fraction of 0.25 gives the point (2.5, 0), and a distance of 2.5 if
    // the whole was 10.
    const Fp2 point = (Fp(1) - entry.Fraction) * origin + entry.Fraction * end;
    return visit(B2RaycastHit2D{body.UserData, distance * entry.Fraction, entry.Normal, point, entry.Fraction});
  });
}

template <class F> void SearchBoxCast(const World* world, Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance,
                                      const Filter& filter, F&& visit) {
  if (!world) return;
  const PolygonShape box = BoxOfSize(size);
  const B2Transform start = Place(origin, angle);
  // The bounds of the whole way only choose candidates. CastBox then decides for each, and a miss
  // is passed on too.
  world->QueryAABB(box.ComputeAABB(start).Swept(direction * distance), [&](const Body& body) {
    if (!body.Filter().ShouldCollide(filter)) return true;
    const auto hit = CastBox(box, start, direction, distance, body);
    visit(hit ? B2RaycastHit2D{body.UserData, hit->Distance, hit->Normal, hit->Point, hit->Fraction, hit->Iterations}
              : miss);
    return true;
  });
}

template <class F> void SearchOverlaps(const World* world, Fp2 point, Fp2 size, Fp angle, const Filter& filter, F&& visit) {
  if (!world) return;
  const PolygonShape box = BoxOfSize(size);
  const B2Transform place = Place(point, angle);
  world->QueryAABB(box.ComputeAABB(place), [&](const Body& body) {
    if (!body.Filter().ShouldCollide(filter)) return true;
    // A body that doesn't overlap continues the search. Only for one that does is `visit` asked
    // whether to go on.
    return !CollisionUtils::TestOverlap(body.Shape(), body.GetB2Transform(), box, place) || visit(body.UserData);
  });
}

}  // namespace

// Disposing first makes a repeated call start with an empty world and identities from 1.
void B2Physics2D::Initialize() {
  Dispose();
  world = std::make_unique<World>();
  world->SetContactListener(&listener);
}

void B2Physics2D::Dispose() {
  if (!world) return;
  // The bodies go with the world, so colliders must let go of them before it is reset.
  for (const auto& [identity, collider] : colliders) collider->body = nullptr;
  colliders.clear();
  lastIdentity = 0;
  world.reset();
  if (contactEventsBroadcaster) contactEventsBroadcaster->Dispose();
}

void B2Physics2D::AddAllAnew() {
  if (!world) return;
  // Disabling the bodies ends their contacts, so what was enabled has to be remembered to be
  // restored below.
  std::unordered_set<uint32_t> enabled;
  for (const uint32_t identity : Identities()) {
    Body& body = *Find(identity)->body;
    if (body.IsEnabled()) enabled.insert(identity);
    body.SetEnabled(false);
  }
  if (contactEventsBroadcaster) contactEventsBroadcaster->BroadcastContactEvents();
  const std::vector<uint32_t> identities = Identities();  // receivers may have changed them
  // Add fills `colliders` again, so the old table is kept aside for looking up the old identities.
  const auto known = std::exchange(colliders, {});
  // The old world must live until the end of the loop, because the definitions are read from its
  // bodies.
  const auto old = std::exchange(world, std::make_unique<World>());
  world->SetContactListener(&listener);
  lastIdentity = 0;
  for (const uint32_t identity : identities) {
    BoxCollider2D& collider = *known.at(identity);
    // The second half is for colliders that a receiver added or enabled during the broadcast.
    const bool isEnabled = enabled.contains(identity) || collider.body->IsEnabled();
    // Identities are handed out in ascending order of the old ones, so 3, 7 and 9 become 1, 2 and
    // 3.
    collider.body = Add(collider, collider.body->Definition());
    collider.body->SetEnabled(isEnabled);
  }
}

bool B2Physics2D::Simulate(Fp) {
  if (!world) return false;
  world->Step();
  // Only after the step is over, since Add throws while the world is locked.
  if (contactEventsBroadcaster) contactEventsBroadcaster->BroadcastContactEvents();
  return true;
}

BoxCollider2D* B2Physics2D::Find(uint32_t worldIdentify) const {
  const auto found = colliders.find(worldIdentify);
  return found == colliders.end() ? nullptr : found->second;
}

std::vector<uint32_t> B2Physics2D::Identities() const {
  std::vector<uint32_t> all;
  all.reserve(colliders.size());
  for (const auto& [identity, collider] : colliders) all.push_back(identity);
  // The table has no order of its own. Identities only count up until they are reset, so sorting
  // them gives the order of adding.
  std::sort(all.begin(), all.end());
  return all;
}

// Enters the collider in the table but leaves its `body` alone: the caller must store the returned
// pointer there.
Body* B2Physics2D::Add(BoxCollider2D& collider, Dynamics::BodyDef definition) {
  if (!world) throw std::logic_error("Uninitialized world cant add collider2D to it.");
  if (world->IsLocked()) {
    throw std::logic_error(
        "AddToWorld should not be called when B2Physics2D.world is simulating, you should call it when simulating is "
        "done!");
  }
  // Counting before use makes the first identity 1, as 0 stands for no collider. User data set by
  // the caller is overwritten.
  definition.UserData = ++lastIdentity;
  colliders.emplace(lastIdentity, &collider);
  return world->CreateBody(definition);
}

// The identity must belong to a collider that is present. The body is disabled first and the
// events go out while receivers can still find the collider by its identity.
void B2Physics2D::Remove(uint32_t worldIdentify) {
  Find(worldIdentify)->body->SetEnabled(false);
  if (contactEventsBroadcaster) contactEventsBroadcaster->BroadcastContactEvents();
  // A receiver may have removed it as well, or the world.
  if (BoxCollider2D* const collider = Find(worldIdentify)) Forget(*collider);
}

// Sends no events. The identity is read before the body pointer is cleared.
void B2Physics2D::Forget(BoxCollider2D& collider) {
  colliders.erase(collider.WorldIdentify());
  world->DestroyBody(*std::exchange(collider.body, nullptr));
}

B2RaycastHit2D B2Physics2D::Raycast(Fp2 origin, Fp2 direction, Fp distance, PhysicsCategoryTags collidesWith,
                                    PhysicsCategoryTags belongsTo) const {
  B2RaycastHit2D nearest;
  SearchRay(world.get(), origin, direction, distance, {belongsTo, collidesWith}, [&](const B2RaycastHit2D& hit) {
    // Of equally near hits the first one met stays, so the order of the search shows here.
    if (!nearest || hit.fraction < nearest.fraction) nearest = hit;
    return true;
  });
  return nearest;
}

int B2Physics2D::RaycastNonAlloc(Fp2 origin, Fp2 direction, std::span<B2RaycastHit2D> results, Fp distance,
                                 PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo) const {
  std::fill(results.begin(), results.end(), B2RaycastHit2D{});
  size_t count = 0;
  // The function below writes before it checks for room, so there must be at least one place.
  if (results.empty()) return 0;
  SearchRay(world.get(), origin, direction, distance, {belongsTo, collidesWith}, [&](const B2RaycastHit2D& hit) {
    results[count++] = hit;
    return count < results.size();
  });
  return static_cast<int>(count);
}

B2RaycastHit2D B2Physics2D::BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance,
                                    PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo) const {
  B2RaycastHit2D nearest;
  const auto take = [&](const B2RaycastHit2D& hit) {
    // A miss may replace an empty result, but never a hit. So a cast that met candidates and hit
    // none returns the distance of `miss`, while one without candidates returns the default.
    const bool isBetter =
        !nearest || (hit && (hit.distance < nearest.distance ||
                             (hit.distance == nearest.distance && hit.worldIdentify > nearest.worldIdentify)));
    if (isBetter) nearest = hit;
  };
  SearchBoxCast(world.get(), origin, size, angle, direction, distance, {belongsTo, collidesWith}, take);
  return nearest;
}

int B2Physics2D::BoxCastNonAlloc(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, std::span<B2RaycastHit2D> results,
                                 Fp distance, PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo) const {
  std::fill(results.begin(), results.end(), miss);
  size_t count = 0;
  const auto insert = [&](const B2RaycastHit2D& hit) {
    if (!hit) return;
    // Keeps the results sorted by identity while they come in the order of the search.
    size_t place = count;
    while (place > 0 && results[place - 1].worldIdentify > hit.worldIdentify) --place;
    // Larger than all that are kept and no room left. This also covers an empty span.
    if (place == results.size()) return;
    count = std::min(count + 1, results.size());
    // When full, the last one drops out: with two places holding 2 and 5, a 3 goes to place 1 and
    // the 5 is lost.
    std::shift_right(results.begin() + place, results.begin() + count, 1);
    results[place] = hit;
  };
  SearchBoxCast(world.get(), origin, size, angle, direction, distance, {belongsTo, collidesWith}, insert);
  return static_cast<int>(count);
}

uint32_t B2Physics2D::OverlapPoint(Fp2 point, PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo) const {
  uint32_t found = 0;
  if (!world) return found;
  world->QueryAABB({point, point}, [&](const Body& body) {
    const bool isHit =
        body.Filter().ShouldCollide({belongsTo, collidesWith}) && body.Shape().TestPoint(body.GetB2Transform(), point);
    // The search goes on after a hit, so the last one met is returned.
    if (isHit) found = body.UserData;
    return true;
  });
  return found;
}

uint32_t B2Physics2D::OverlapBox(Fp2 point, Fp2 size, Fp angle, PhysicsCategoryTags collidesWith,
                                 PhysicsCategoryTags belongsTo) const {
  uint32_t found = 0;
  SearchOverlaps(world.get(), point, size, angle, {belongsTo, collidesWith}, [&](uint32_t identity) {
    found = identity;
    return true;
  });
  return found;
}

int B2Physics2D::OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, std::span<uint32_t> results,
                                    PhysicsCategoryTags collidesWith, PhysicsCategoryTags belongsTo) const {
  std::fill(results.begin(), results.end(), 0);
  size_t count = 0;
  if (results.empty()) return 0;
  SearchOverlaps(world.get(), point, size, angle, {belongsTo, collidesWith}, [&](uint32_t identity) {
    results[count++] = identity;
    // Stops once full, so these are the first ones met, not those with the lowest identities.
    return count < results.size();
  });
  return static_cast<int>(count);
}

}  // namespace zarn::CorvexPhysics
