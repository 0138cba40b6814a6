/*
 * Gives each collider that enters a body in the fixed-point world, and turns contacts in that
 * world into trigger callbacks. A collider that has moved is only queued; Update brings its body
 * along before the next step or search. Contacts become notices first, and Step delivers them once
 * the world is done, so that callbacks may move or switch colliders. The list sorted by number
 * ties it together: a body carries just the number, and Find leads back.
 */
#include "engine/physics2d/space.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

namespace zarn {
namespace {

// How far the object's X axis leans. A box looks the same from both sides, so that half a turn, or a mirror,
// is none. What float rounding leaves over is none either.
float LeanOf(const Matrix4x4& place) {
  const float x = place.m[0][0], y = place.m[1][0];
  // Half a turn flips both signs and leaves the quotient as it is: (-1, -1) leans 45 degrees like
  // (1, 1). With both at zero the comparison holds, so 0/0 is not reached.
  return std::abs(y) <= 1e-6f * std::abs(x) ? 0 : std::atan(y / x);
}

}  // namespace

Fp2 ToFixed(Vector2 v) { return {Fp(v.x), Fp(v.y)}; }
Vector2 ToFloat(Fp2 v) { return {static_cast<float>(v.x), static_cast<float>(v.y)}; }

PlacedBox::PlacedBox(Vector2 centre, Vector2 size, float radians)
    : shape(Fp(size.x / 2), Fp(size.y / 2)), transform{ToFixed(centre), {}}, angle(radians) {
  if (angle != Fp()) transform.Rotation = Corvex::Rotation(angle);
}

PlacedBox PlaceOf(const Collider2D& collider) {
  const Matrix4x4& place = collider.transform().localToWorldMatrix();
  // Lengths drop the sign of a mirror: a 2 by 1 box scaled by (-3, 1) becomes 6 by 1.
  const Vector2 scale(place.Column(0).XY().Magnitude(), place.Column(1).XY().Magnitude());
  return {place.MultiplyPoint(collider.offset()).XY(), collider.size() * scale, LeanOf(place)};
}

Space& Space::Get() {
  static Space& space = *new Space;  // colliders may outlast whatever the program destroys at its end
  return space;
}

void Space::Enter(Collider2D& collider) {
  const PlacedBox box = PlaceOf(collider);
  // Leave only switches the body off, so a returning collider gets its old one, brought up to date
  // before it counts again.
  if (collider.body) {
    collider.body->SetShape(box.shape);
    collider.body->SetB2Transform(box.transform.Position, box.angle);
    collider.body->SetFilter(FilterOf(collider));
    collider.body->SetEnabled(true);
  } else {
    collider.body = world.CreateBody({box.transform.Position, box.angle, Corvex::Dynamics::BodyType::DynamicBody, box.shape,
                                      FilterOf(collider), collider.number});
  }
  colliders.insert(PlaceInList(collider.number), &collider);
  collider.isFound = true;
  collider.transform().AddMoveListener(collider.follower);
}

void Space::Leave(Collider2D& collider) {
  if (!std::exchange(collider.isFound, false)) return;
  // Before the erase, because Record looks colliders up in the list if this ends contacts.
  collider.body->SetEnabled(false);
  colliders.erase(PlaceInList(collider.number));
  if (std::exchange(collider.isChanged, false)) std::erase(changed, &collider);
  collider.transform().RemoveMoveListener(collider.follower);
}

void Space::Forget(Collider2D& collider) {
  if (collider.body) world.DestroyBody(*collider.body);
}

std::vector<Collider2D*>::const_iterator Space::PlaceInList(uint32_t number) const {
  // Both the slot to insert at and the lookup: among 3, 7, 9, asking for 7 gives the second place,
  // and 8 the third.
  return std::partition_point(colliders.begin(), colliders.end(),
                              [&](const Collider2D* collider) { return collider->number < number; });
}

void Space::Update() {
  for (Collider2D* collider : changed) {
    const PlacedBox box = PlaceOf(*collider);
    collider->body->SetShape(box.shape);
    collider->body->SetB2Transform(box.transform.Position, box.angle);
    collider->isChanged = false;
  }
  changed.clear();
}

Corvex::Dynamics::Filter Space::FilterOf(const Collider2D& collider) const {
  const int layer = collider.gameObject().layer & 31;
  return {1u << layer, meeting[layer]};
}

void Space::SetLayersMeet(int layer1, int layer2, bool meet) {
  for (const auto& [layer, other] : {std::pair(layer1, layer2), std::pair(layer2, layer1)}) {
    uint32_t& mask = meeting[layer & 31];
    const uint32_t bit = 1u << (other & 31);
    mask = meet ? mask | bit : mask & ~bit;
  }
}

void Space::Record(const Corvex::Dynamics::Contact& contact, bool isEnter) {
  const auto [oldest, youngest] = std::minmax(contact.BodyA.UserData, contact.BodyB.UserData);
  Collider2D &a = Find(oldest), &b = Find(youngest);
  if (!a.isTrigger && !b.isTrigger) return;
  notices.push_back({&a, &b, isEnter});
  notices.push_back({&b, &a, isEnter});
}

void Space::Step() {
  Update();
  for (const Collider2D* collider : colliders) {
    const Corvex::Dynamics::Filter filter = FilterOf(*collider);
    // Update doesn't look at layers, so a change of layer or of meeting pairs reaches a standing
    // body here.
    if (collider->body->Filter() != filter) collider->body->SetFilter(filter);
  }
  const size_t before = notices.size();
  world.Step();
  // What happened at one time is told in the order of age.
  std::sort(notices.begin() + static_cast<ptrdiff_t>(before), notices.end(), [](const Notice& a, const Notice& b) {
    // False sorts before true, so exits are told ahead of enters.
    return std::tuple(a.isEnter, a.self->number, a.other->number) < std::tuple(b.isEnter, b.self->number, b.other->number);
  });
  while (!notices.empty()) {
    // Callbacks may cause new notices; they gather in the other vector and get the next round.
    std::vector<Notice> present = std::exchange(notices, std::exchange(spareNotices, {}));
    for (const Notice& notice : present) {
      // An earlier callback may have destroyed either.
      if (!notice.self || !notice.other) continue;
      notice.self->Notify(notice.isEnter ? &Component::OnTriggerEnter2D : &Component::OnTriggerExit2D, *notice.other);
    }
    present.clear();
    spareNotices = std::move(present);
  }
}

}  // namespace zarn
