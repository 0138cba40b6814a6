/*
 * Answers ray casts, box casts and overlap tests against the colliders in Space. Each query turns
 * its input into fixed point, lets Space search an axis-aligned box around all that it can reach,
 * and tests the shape of each candidate, gathering results in a list that queries of the same
 * result type share. First or CopyInOrder then picks from that list and copies, so nothing handed
 * out refers to it.
 */
#include "engine/physics2d/physics2d.h"

#include <algorithm>
#include <numbers>
#include <tuple>

#include "engine/physics2d/box_sweep.h"
#include "engine/physics2d/space.h"
#include "fixed/world/manifold.h"
#include "fixed/world/settings.h"

namespace zarn {
namespace {

constexpr float radiansPerDegree = std::numbers::pi_v<float> / 180;
constexpr float farthest = 1e5f;  // stands in for infinite distances

struct Way {
  Vector2 direction;
  float distance;

  // A negative distance becomes 0 and an infinite one farthest. Infinity must not get through:
  // multiplied by a fraction or component of 0 it would give NaN. Because the direction is
  // normalized, distance is the real length: (3, 4) becomes (0.6, 0.8).
  Way(Vector2 direction, float distance)
      : direction(direction.Normalized()), distance(std::clamp(distance, 0.f, farthest)) {}

  RaycastHit2D Hit(Collider2D& collider, Fp2 point, Fp2 normal, Fp fraction) const {
    // With a distance of 20 and a fraction of 0.25 the hit lies 5 away.
    const auto part = static_cast<float>(fraction);
    return {&collider, ToFloat(point), ToFloat(normal), distance * part, part};
  }
  // Of what starts inside a collider.
  RaycastHit2D HitAtOnce(Collider2D& collider, Vector2 point) const { return {&collider, point, -direction, 0, 0}; }
};

using Hits = std::vector<RaycastHit2D>;
using Colliders = std::vector<Ptr<Collider2D>>;

// What a query finds. The next one uses the same list: actors ask several times a frame.
template <class Found> Found& NewList() {
  // There is one list per result type, so ray and box casts share one. Results have to be copied
  // before the next such query, and two of them can't run at the same time.
  static Found list;
  list.clear();
  return list;
}

Hits& CastRay(Vector2 origin, const Way& way, const ContactFilter2D& filter) {
  const Fp2 start = ToFixed(origin), move = ToFixed(way.direction * way.distance);
  Hits& hits = NewList<Hits>();
  const auto cast = [&](Collider2D& collider, const Corvex::Body& body) {
    // Only ray casts can leave triggers out; the box casts and overlap tests below report them as
    // well.
    if (collider.isTrigger && !filter.useTriggers) return;
    const Corvex::B2Transform& place = body.GetB2Transform();
    // Asked first, so that a ray from inside gets a hit at its origin, with distance 0 and the
    // reversed direction as normal.
    if (body.Shape().TestPoint(place, start)) {
      hits.push_back(way.HitAtOnce(collider, origin));
    } else if (const auto entry = body.Shape().RayCast(place, start, start + move)) {
      hits.push_back(way.Hit(collider, start + entry->Fraction * move, entry->Normal, entry->Fraction));
    }
  };
  Space::Get().Search(Corvex::AABB{start, start}.Swept(move), filter.layerMask, cast);
  return hits;
}

// A box that only touches a collider at its start hits the surface there, so that it may slide along. This is
// what remains when such a touch is taken off.
Corvex::PolygonShape CoreOf(const Corvex::PolygonShape& box) {
  const Fp2 extents = box.HalfExtents();
  const Fp skin = Corvex::Settings::LinearSlop;
  // Stops at 0, so a box thinner than two skins shrinks to a line or a point and its extents don't
  // turn negative.
  return {MathFp::max(extents.x - skin, 0), MathFp::max(extents.y - skin, 0)};
}

Hits& CastBox(Vector2 origin, Vector2 size, float angle, const Way& way, int layerMask) {
  // Callers give degrees, PlacedBox takes radians: 90 becomes about 1.571.
  const PlacedBox box(origin, size, angle * radiansPerDegree);
  const Corvex::PolygonShape core = CoreOf(box.shape);
  const Fp2 direction = ToFixed(way.direction);
  const Fp distance(way.distance);
  Hits& hits = NewList<Hits>();
  const auto cast = [&](Collider2D& collider, const Corvex::Body& body) {
    const auto hit = SweepBox(box.shape, box.transform, direction, distance, body);
    if (!hit) return;
    // Lambda is 0 for a mere touch as well as for an overlap, so the smaller core decides. A touch
    // goes on as an ordinary hit at distance 0 with the normal from SweepBox; a real overlap gets
    // the reversed direction.
    const bool isInside =
        hit->Lambda == Fp() && Corvex::CollisionUtils::TestOverlap(core, box.transform, body.Shape(), body.GetB2Transform());
    hits.push_back(isInside ? way.HitAtOnce(collider, ToFloat(hit->Point))
                            : way.Hit(collider, hit->Point, hit->Normal, hit->Lambda));
  };
  Space::Get().Search(box.shape.ComputeAABB(box.transform).Swept(direction * distance), layerMask, cast);
  return hits;
}

Colliders& FindPoint(Vector2 point, int layerMask) {
  const Fp2 fixed = ToFixed(point);
  Colliders& found = NewList<Colliders>();
  Space::Get().Search({fixed, fixed}, layerMask, [&](Collider2D& collider, const Corvex::Body& body) {
    if (body.Shape().TestPoint(body.GetB2Transform(), fixed)) found.push_back(&collider);
  });
  return found;
}

Colliders& FindBox(Vector2 point, Vector2 size, float angle, int layerMask) {
  const PlacedBox box(point, size, angle * radiansPerDegree);
  Colliders& found = NewList<Colliders>();
  const auto test = [&](Collider2D& collider, const Corvex::Body& body) {
    if (Corvex::CollisionUtils::TestOverlap(box.shape, box.transform, body.Shape(), body.GetB2Transform()))
      found.push_back(&collider);
  };
  Space::Get().Search(box.shape.ComputeAABB(box.transform), layerMask, test);
  return found;
}

Colliders& FindCircle(Vector2 point, float radius, int layerMask) {
  const Fp2 centre = ToFixed(point), reach{Fp(radius), Fp(radius)};
  Colliders& found = NewList<Colliders>();
  Space::Get().Search({centre - reach, centre + reach}, layerMask, [&](Collider2D& collider, const Corvex::Body&) {
    // The search covers a square, so its corners have to be ruled out here: with radius 1 round
    // (0, 0), a collider whose nearest point is (0.8, 0.8) is about 1.13 away. Inside a collider
    // the distance is 0, as ClosestPoint returns the point itself.
    if ((collider.ClosestPoint(point) - point).Magnitude() <= radius) found.push_back(&collider);
  });
  return found;
}

bool ComesBefore(const RaycastHit2D& a, const RaycastHit2D& b) {
  // Colliders that contain the start all have distance 0. The number settles such ties, so the
  // result doesn't depend on the order in which Space finds things.
  return std::tuple(a.distance, Space::NumberOf(*a.collider)) < std::tuple(b.distance, Space::NumberOf(*b.collider));
}
bool ComesBefore(const Ptr<Collider2D>& a, const Ptr<Collider2D>& b) { return Space::NumberOf(*a) < Space::NumberOf(*b); }

template <class T> T First(const std::vector<T>& found) {
  // ComesBefore is overloaded, so it can't be passed by name; the lambda lets the element type
  // choose. An empty list gives a default-constructed result.
  const auto first = std::min_element(found.begin(), found.end(), [](auto& a, auto& b) { return ComesBefore(a, b); });
  return first == found.end() ? T() : *first;
}

template <class T> int CopyInOrder(std::vector<T>& found, std::span<T> results) {
  // Sorted before the cut, so a short span gets what comes first: of five found, a span of three
  // receives the first three, and 3 is returned. Nothing tells the caller that there were more,
  // and slots past the count keep their old content.
  std::sort(found.begin(), found.end(), [](auto& a, auto& b) { return ComesBefore(a, b); });
  const size_t count = std::min(found.size(), results.size());
  std::copy_n(found.begin(), count, results.begin());
  return static_cast<int>(count);
}

}  // namespace

RaycastHit2D Physics2D::Raycast(Vector2 origin, Vector2 direction, float distance, int layerMask) {
  return First(CastRay(origin, {direction, distance}, {layerMask}));
}

int Physics2D::RaycastNonAlloc(Vector2 origin, Vector2 direction, std::span<RaycastHit2D> results, float distance,
                               int layerMask) {
  return RaycastNonAlloc(origin, direction, {layerMask}, results, distance);
}

int Physics2D::RaycastNonAlloc(Vector2 origin, Vector2 direction, const ContactFilter2D& filter,
                               std::span<RaycastHit2D> results, float distance) {
  return CopyInOrder(CastRay(origin, {direction, distance}, filter), results);
}

RaycastHit2D Physics2D::BoxCast(Vector2 origin, Vector2 size, float angle, Vector2 direction, float distance,
                                int layerMask) {
  return First(CastBox(origin, size, angle, {direction, distance}, layerMask));
}

int Physics2D::BoxCastNonAlloc(Vector2 origin, Vector2 size, float angle, Vector2 direction, std::span<RaycastHit2D> results,
                               float distance, int layerMask) {
  return CopyInOrder(CastBox(origin, size, angle, {direction, distance}, layerMask), results);
}

Ptr<Collider2D> Physics2D::OverlapPoint(Vector2 point, int layerMask) { return First(FindPoint(point, layerMask)); }

Ptr<Collider2D> Physics2D::OverlapBox(Vector2 point, Vector2 size, float angle, int layerMask) {
  return First(FindBox(point, size, angle, layerMask));
}

int Physics2D::OverlapPointNonAlloc(Vector2 point, std::span<Ptr<Collider2D>> results, int layerMask) {
  return CopyInOrder(FindPoint(point, layerMask), results);
}

int Physics2D::OverlapBoxNonAlloc(Vector2 point, Vector2 size, float angle, std::span<Ptr<Collider2D>> results,
                                  int layerMask) {
  return CopyInOrder(FindBox(point, size, angle, layerMask), results);
}

int Physics2D::OverlapCircleNonAlloc(Vector2 point, float radius, std::span<Ptr<Collider2D>> results, int layerMask) {
  return CopyInOrder(FindCircle(point, radius, layerMask), results);
}

// The time isn't used: each call is one step of Space.
void Physics2D::Simulate(float) { Space::Get().Step(); }

void Physics2D::SetLayersMeet(int layer1, int layer2, bool meet) { Space::Get().SetLayersMeet(layer1, layer2, meet); }

}  // namespace zarn
