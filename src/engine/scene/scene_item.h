#pragma once

#include <functional>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/any.h"
#include "engine/scene/named_object.h"

namespace zarn {

class Component;

// Where a component search looks. Its order is fixed, since battles hang on it: on each object in the
// order of attachment; the object itself, then its children one after the other, each with everything
// below it; `Parents` goes from the object itself upwards.
enum class SearchIn { Self, Children, Parents };

// What objects and their components have in common: either leads to the object, its transform and the
// components around it.
class SceneItem : public NamedObject {
 public:
  // Both throw NullReferenceError once the item is destroyed.
  PROPERTY GameObject& gameObject() const {
    if (owner == nullptr) [[unlikely]]
      ThrowNullReference();
    return *owner;
  }
  PROPERTY Transform& transform() const;

  // T is any class, interfaces too. `GetComponent` and `GetComponents` look at inactive objects as well,
  // the others only when told.
  template <class T> Ptr<T> GetComponent() const { return First<T>(SearchIn::Self, true); }
  template <class T> Ptr<T> GetComponentInChildren(bool includeInactive = false) const {
    return First<T>(SearchIn::Children, includeInactive);
  }
  template <class T> Ptr<T> GetComponentInParent(bool includeInactive = false) const {
    return First<T>(SearchIn::Parents, includeInactive);
  }
  template <class T> std::vector<Ptr<T>> GetComponents() const { return All<T>(SearchIn::Self, true); }
  template <class T> std::vector<Ptr<T>> GetComponentsInChildren(bool includeInactive = false) const {
    return All<T>(SearchIn::Children, includeInactive);
  }
  template <class T> std::vector<Ptr<T>> GetComponentsInParent(bool includeInactive = false) const {
    return All<T>(SearchIn::Parents, includeInactive);
  }

  // The same with a type from the type table.
  Ptr<Component> GetComponent(const Type* type) const;
  Ptr<Component> GetComponentInChildren(const Type* type, bool includeInactive = false) const;
  Ptr<Component> GetComponentInParent(const Type* type, bool includeInactive = false) const;
  std::vector<Ptr<Component>> GetComponents(const Type* type) const;
  std::vector<Ptr<Component>> GetComponentsInChildren(const Type* type, bool includeInactive = false) const;
  std::vector<Ptr<Component>> GetComponentsInParent(const Type* type, bool includeInactive = false) const;

  // Shows components in the order above until `visit` answers true. It must not add or remove any.
  using Visitor = std::function<bool(Component&)>;
  HIDDEN void VisitComponents(SearchIn where, bool includeInactive, const Visitor& visit) const;

  // Calls a callback on every component of the object that is awake, disabled ones too:
  // `box.Notify(&Component::OnTriggerEnter2D, other)`. An error that leaves it is logged, and the next
  // component has its turn.
  template <class... P, class... A> HIDDEN void Notify(void (Component::*callback)(P...), A&&... arguments) const;

  // Calls the public method of that name on every component of the object that has one. Without such a
  // method nothing happens.
  void SendMessage(std::string_view method, const Any& argument = {}) const;

 protected:
  using NamedObject::NamedObject;

 private:
  friend class GameObject;
  friend class Component;

  template <class T> Ptr<T> First(SearchIn where, bool includeInactive) const;
  template <class T> std::vector<Ptr<T>> All(SearchIn where, bool includeInactive) const;

  GameObject* owner = nullptr;  // null once destroyed
};

}  // namespace zarn
