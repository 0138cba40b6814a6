#pragma once

#include <utility>

#include "fixed/world/body.h"
#include "fixed/world/contact_manager.h"

namespace zarn::Corvex {
namespace Dynamics {

// Boxes in the plane, and which of them touch. Nothing in it pushes, falls or flies: bodies stand where they
// were put, a step reports contacts, and queries answer at any time. Equal calls give equal answers in every
// bit, on every machine.
class World {
 public:
  Body* CreateBody(const BodyDef& definition);  // null while locked
  bool DestroyBody(Body& body);                 // false while locked
  int BodyCount() const { return static_cast<int>(bodies.size()); }

  void SetContactListener(IContactListener* listener) { contactManager.Listener = listener; }
  // Looks for new contacts and tells the listener what has changed.
  void Step();
  bool IsLocked() const { return isLocked; }

  // `visit(const Body&)` for each body whose surrounding box touches the given one, until it answers false.
  template <class F> void QueryAABB(const AABB& box, F&& visit) const {
    const DynamicTree& tree = contactManager.Tree;
    tree.Query(box, [&](int proxy) { return visit(std::as_const(*tree[proxy].Body)); });
  }
  // `visit(const Body&, const RayCastOutput&)` for each body that the segment enters, until it answers false.
  template <class F> void RayCast(Fp2 from, Fp2 to, F&& visit) const {
    const DynamicTree& tree = contactManager.Tree;
    tree.RayCast(from, to, [&](int proxy) {
      const Body& body = *tree[proxy].Body;
      const auto entry = body.Shape().RayCast(body.GetB2Transform(), from, to);
      return !entry || visit(body, *entry);
    });
  }

 private:
  friend class Body;

  ContactManager contactManager;
  std::vector<std::unique_ptr<Body>> bodies;
  bool isLocked = false;
};

}  // namespace Dynamics
using Dynamics::World;
}  // namespace zarn::Corvex
