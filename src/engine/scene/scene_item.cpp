/*
 * Searches for components by a type from the type table, and sends messages by method name. The
 * searches share one path: First and All hand a visitor to VisitComponents, which chooses the
 * objects and leaves their components to GameObject. SendMessage works on a list gathered
 * beforehand, since what it calls may change the object.
 */
#include "engine/scene/scene_item.h"

#include <algorithm>

#include "engine/core/type.h"
#include "engine/scene/game_object.h"

namespace zarn {
namespace {

// Without a type, or with one that has no conversion, nothing matches, so a search ends with null
// or an empty list.
bool IsA(Component& component, const Type* type) {
  if (type == nullptr || type->operations.fromObject == nullptr) return false;
  return type->operations.fromObject(&component) != nullptr;
}

Ptr<Component> First(const SceneItem& item, SearchIn where, bool includeInactive, const Type* type) {
  Ptr<Component> found;
  item.VisitComponents(where, includeInactive, [&](Component& component) {
    if (IsA(component, type)) found = &component;
    // True as soon as something is found, which ends the walk.
    return static_cast<bool>(found);
  });
  return found;
}

std::vector<Ptr<Component>> All(const SceneItem& item, SearchIn where, bool includeInactive, const Type* type) {
  std::vector<Ptr<Component>> found;
  item.VisitComponents(where, includeInactive, [&](Component& component) {
    if (IsA(component, type)) found.push_back(&component);
    return false;
  });
  return found;
}

// Methods of the bases count too, at any depth; a base whose slot is still empty is skipped.
bool HasMethod(const Type& type, std::string_view name) {
  return std::any_of(type.methods.begin(), type.methods.end(), [&](auto& method) { return method.name == name; }) ||
         std::any_of(type.bases.begin(), type.bases.end(),
                     [&](auto& base) { return *base.slot != nullptr && HasMethod(**base.slot, name); });
}

}  // namespace

Transform& SceneItem::transform() const { return *gameObject().ownTransform; }

// The qualifier is needed: inside the class, plain `First` would mean the member template, which
// hides the function above.
Ptr<Component> SceneItem::GetComponent(const Type* type) const { return zarn::First(*this, SearchIn::Self, true, type); }
Ptr<Component> SceneItem::GetComponentInChildren(const Type* type, bool includeInactive) const {
  return zarn::First(*this, SearchIn::Children, includeInactive, type);
}
Ptr<Component> SceneItem::GetComponentInParent(const Type* type, bool includeInactive) const {
  return zarn::First(*this, SearchIn::Parents, includeInactive, type);
}
std::vector<Ptr<Component>> SceneItem::GetComponents(const Type* type) const {
  return zarn::All(*this, SearchIn::Self, true, type);
}
std::vector<Ptr<Component>> SceneItem::GetComponentsInChildren(const Type* type, bool includeInactive) const {
  return zarn::All(*this, SearchIn::Children, includeInactive, type);
}
std::vector<Ptr<Component>> SceneItem::GetComponentsInParent(const Type* type, bool includeInactive) const {
  return zarn::All(*this, SearchIn::Parents, includeInactive, type);
}

void SceneItem::VisitComponents(SearchIn where, bool includeInactive, const Visitor& visit) const {
  const GameObject& object = gameObject();
  switch (where) {
    case SearchIn::Self: object.VisitOwn(visit); return;
    case SearchIn::Children: object.VisitBelow(includeInactive, visit); return;
    case SearchIn::Parents:
      for (const GameObject* next = &object; next != nullptr; next = next->parentObject) {
        // An inactive object is passed over, but the walk goes on above it: from an inactive child
        // below an active root, the root is still searched.
        if ((includeInactive || next->isActive) && next->VisitOwn(visit)) return;
      }
  }
}

void SceneItem::SendMessage(std::string_view method, const Any& argument) const {
  for (const Ptr<Component>& component : GetComponents<Component>()) {
    // A component called earlier may have destroyed this one.
    if (!component) continue;
    const Type* type = zarn::TypeOf(*component);
    if (type == nullptr || !HasMethod(*type, method)) continue;
    component->Guarded([&] {
      // None stands for no argument, so a method without parameters can be called; anything else
      // is passed as the only one.
      if (argument.IsNone()) CallMember(component, method, {});
      else CallMember(component, method, {argument});
    });
  }
}

}  // namespace zarn
