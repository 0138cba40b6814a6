/*
 * Keeps the bodies and passes their changes on to the contact manager, where an enabled body has a
 * proxy. While a step runs, or a proxy is being removed, a lock makes creating, destroying, moving
 * and enabling bodies do nothing. So a listener called from there can't take a body away under the
 * manager.
 */
#include "fixed/world/world.h"

namespace zarn::Corvex::Dynamics {
namespace {

// Clears the flag at the end instead of restoring it, so it must not be nested; SetEnabled returns
// early when the flag is set.
class Lock {
 public:
  explicit Lock(bool& isLocked) : isLocked(isLocked) { isLocked = true; }
  ~Lock() { isLocked = false; }

 private:
  bool& isLocked;
};

}  // namespace

Body* World::CreateBody(const BodyDef& definition) {
  if (isLocked) return nullptr;
  bodies.push_back(std::make_unique<Body>(*this, definition));
  bodies.back()->SetEnabled(true);
  return bodies.back().get();
}

bool World::DestroyBody(Body& body) {
  if (isLocked) return false;
  // Comes before the erasure, since RemoveProxy needs a living body.
  body.SetEnabled(false);
  std::erase_if(bodies, [&](const auto& other) { return other.get() == &body; });
  return true;
}

void World::Step() {
  const Lock lock(isLocked);
  contactManager.FindNewContacts();
  contactManager.Collide();
}

Body::Body(World& world, const BodyDef& definition)
    : UserData(definition.UserData),
      BodyType(definition.BodyType),
      IsSensor(definition.IsSensor),
      world(world),
      transform{definition.Position, Rotation(definition.Angle)},
      angle(definition.Angle),
      shape(definition.Shape),
      filter(definition.Filter) {}

void Body::SetB2Transform(Fp2 position, Fp newAngle) {
  if (world.isLocked) return;
  transform.Position = position;
  // Sine and cosine are computed only for a new angle.
  if (angle != newAngle) {
    angle = newAngle;
    transform.Rotation = Rotation(angle);
  }
  if (IsEnabled()) world.contactManager.MoveProxy(*this);
}

void Body::SetFilter(const Dynamics::Filter& newFilter) {
  filter = newFilter;
  if (IsEnabled()) world.contactManager.Refilter(*this);
}

void Body::SetEnabled(bool enabled) {
  if (enabled == IsEnabled() || world.isLocked) return;
  if (enabled) {
    world.contactManager.AddProxy(*this);
  } else {
    const Lock lock(world.isLocked);  // while contacts end
    world.contactManager.RemoveProxy(*this);
  }
}

}  // namespace zarn::Corvex::Dynamics
