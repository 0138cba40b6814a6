#pragma once

#include <memory>
#include <vector>

#include "fixed/world/dynamic_tree.h"
#include "fixed/world/manifold.h"

namespace zarn::Corvex {
namespace Dynamics {

// Two bodies that may meet: the boxes around them touch.
struct Contact {
  Body& BodyA;
  Body& BodyB;
  size_t Index;  // among all contacts
  bool IsTouching = false;
  bool NeedsFiltering = false;
  Corvex::Manifold Manifold = {};  // where they do; sensors have none
};

// Hears what contacts do. The world is locked during these calls.
class IContactListener {
 public:
  virtual ~IContactListener() = default;
  virtual void BeginContact(const Contact& contact) = 0;
  virtual void EndContact(const Contact& contact) = 0;
  // In each step in which they touch, the first one included; but not of sensors.
  virtual void PreSolve(const Contact& contact, const Manifold& oldManifold) = 0;
};

// Finds the pairs of bodies that may meet and keeps track of whether they touch.
class ContactManager {
 public:
  DynamicTree Tree;
  IContactListener* Listener = nullptr;

  void AddProxy(Body& body);
  void RemoveProxy(Body& body);  // ends the body's contacts
  void MoveProxy(Body& body);
  void Refilter(Body& body);

  void FindNewContacts();
  void Collide();

 private:
  void Buffer(int proxy);
  void AddPair(Body& a, Body& b);
  bool Update(Contact& contact);  // false when it is over
  void Destroy(Contact& contact);

  std::vector<int> moved;  // proxies whose pairs are to be looked for; NullNode for removed ones
  std::vector<std::pair<int, int>> pairs;
  std::vector<std::unique_ptr<Contact>> contacts, spare;
};

}  // namespace Dynamics
}  // namespace zarn::Corvex
