/*
 * Keeps one contact for each pair of bodies whose tree boxes touch and tells the listener when the
 * shapes begin, go on or cease to touch. Changes to bodies only buffer their proxies;
 * FindNewContacts turns these into contacts, and Collide updates or ends them. A contact is owned
 * by the manager and listed in both bodies, so the three lists have to change together.
 */
#include "fixed/world/contact_manager.h"

#include <utility>

#include "fixed/world/body.h"

namespace zarn::Corvex::Dynamics {
namespace {

bool MayCollide(const Body& a, const Body& b) {
  return (a.BodyType == BodyType::DynamicBody || b.BodyType == BodyType::DynamicBody) &&
         a.Filter().ShouldCollide(b.Filter());
}

// Points that were there before keep what was stored with them.
void KeepImpulses(Manifold& manifold, const Manifold& old) {
  for (int i = 0; i < manifold.PointCount; ++i) {
    for (int j = 0; j < old.PointCount; ++j) {
      if (old.Points[j].Id != manifold.Points[i].Id) continue;
      manifold.Points[i].NormalImpulse = old.Points[j].NormalImpulse;
      manifold.Points[i].TangentImpulse = old.Points[j].TangentImpulse;
      break;
    }
  }
}

}  // namespace

void ContactManager::AddProxy(Body& body) {
  body.proxy = Tree.CreateProxy(body.shape.ComputeAABB(body.transform), body);
  Buffer(body.proxy);
}

void ContactManager::RemoveProxy(Body& body) {
  // The tree hands freed indices out again, so an entry left here could stand for another body
  // later. It is blanked, and FindNewContacts skips it.
  if (Tree[body.proxy].IsBuffered) std::replace(moved.begin(), moved.end(), body.proxy, DynamicTree::NullNode);
  Tree.DestroyProxy(body.proxy);
  body.proxy = DynamicTree::NullNode;
  while (!body.contacts.empty()) Destroy(*body.contacts.back());
}

void ContactManager::MoveProxy(Body& body) {
  // An unchanged box can have no new neighbours. Existing contacts are still updated, as Collide
  // visits them all.
  if (Tree.MoveProxy(body.proxy, body.shape.ComputeAABB(body.transform))) Buffer(body.proxy);
}

void ContactManager::Refilter(Body& body) {
  // Old contacts are checked again in the next Collide. Buffering finds pairs that the new filter
  // allows, though nothing moved.
  for (Contact* contact : body.contacts) contact->NeedsFiltering = true;
  Buffer(body.proxy);
}

void ContactManager::Buffer(int proxy) {
  if (std::exchange(Tree[proxy].IsBuffered, true)) return;
  moved.push_back(proxy);
}

void ContactManager::FindNewContacts() {
  pairs.clear();
  for (const int proxy : moved) {
    if (proxy == DynamicTree::NullNode) continue;
    Tree.Query(Tree[proxy].AABB, [&](int other) {
      // A pair of two that have moved is found from both sides.
      const bool isFoundAgain = Tree[other].Moved && other > proxy;
      // With 3 and 5 both moved, the query of 3 skips 5 and that of 5 yields (3, 5). Refiltered
      // proxies need not be marked as moved, so their pair may come twice; AddPair drops the
      // second.
      if (other != proxy && !isFoundAgain) pairs.push_back(std::minmax(proxy, other));
      return true;
    });
  }
  for (const auto& [a, b] : pairs) AddPair(*Tree[a].Body, *Tree[b].Body);
  // The marks are cleared after all queries, because each query reads those of the others.
  for (const int proxy : moved) {
    if (proxy != DynamicTree::NullNode) Tree[proxy].Moved = Tree[proxy].IsBuffered = false;
  }
  moved.clear();
}

void ContactManager::AddPair(Body& a, Body& b) {
  if (!MayCollide(a, b)) return;
  for (const Contact* contact : b.contacts) {
    if (&contact->BodyA == &a || &contact->BodyB == &a) return;
  }
  const Contact contact{a, b, contacts.size()};
  if (spare.empty()) {
    contacts.push_back(std::make_unique<Contact>(contact));
  } else {
    contacts.push_back(std::move(spare.back()));
    spare.pop_back();
    // References cannot be assigned anew, so a spare contact is constructed again in its old
    // memory.
    std::construct_at(contacts.back().get(), contact);
  }
  a.contacts.push_back(contacts.back().get());
  b.contacts.push_back(contacts.back().get());
}

void ContactManager::Collide() {
  for (size_t i = 0; i < contacts.size();) {
    if (Update(*contacts[i])) {
      ++i;
    } else {
      // The last contact takes this place, so the index stays: when 1 of 4 goes, the former number
      // 3 is looked at next.
      Destroy(*contacts[i]);
    }
  }
}

bool ContactManager::Update(Contact& contact) {
  const Body &a = contact.BodyA, &b = contact.BodyB;
  if (std::exchange(contact.NeedsFiltering, false) && !MayCollide(a, b)) return false;
  // A contact that still touched keeps IsTouching here, and Destroy then reports its end.
  if (!Tree[a.proxy].AABB.Touches(Tree[b.proxy].AABB)) return false;
  const bool isSensor = a.IsSensor || b.IsSensor;
  const Manifold oldManifold = std::exchange(contact.Manifold, {});
  if (!isSensor) {
    contact.Manifold = CollisionUtils::CollidePolygons(a.shape, a.transform, b.shape, b.transform);
    KeepImpulses(contact.Manifold, oldManifold);
  }
  const bool isTouching =
      isSensor ? CollisionUtils::TestOverlap(a.shape, a.transform, b.shape, b.transform) : contact.Manifold.PointCount > 0;
  const bool wasTouching = std::exchange(contact.IsTouching, isTouching);
  if (!Listener) return true;
  if (contact.IsTouching && !wasTouching) Listener->BeginContact(contact);
  if (wasTouching && !contact.IsTouching) Listener->EndContact(contact);
  if (contact.IsTouching && !isSensor) Listener->PreSolve(contact, oldManifold);
  return true;
}

void ContactManager::Destroy(Contact& contact) {
  if (contact.IsTouching && Listener) Listener->EndContact(contact);
  std::erase(contact.BodyA.contacts, &contact);
  std::erase(contact.BodyB.contacts, &contact);
  const size_t index = contact.Index;
  contacts[index].swap(contacts.back());
  // The moved contact has to learn its new place, or its own removal would hit another one.
  contacts[index]->Index = index;
  spare.push_back(std::move(contacts.back()));
  contacts.pop_back();
}

}  // namespace zarn::Corvex::Dynamics
