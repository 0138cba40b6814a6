/*
 * Keeps objects in a tree: a parent owns its children, a scene its roots, and pointers lead back
 * up. Creating, copying and moving change the links first and call back afterwards; destroying
 * calls back while the tree is whole, then unlinks. Activity comes down from above and decides
 * when components wake. What is destroyed goes to Destruction, as its own code may still be
 * running. The top of a template has neither parent nor scene, so it stays inactive.
 */
#include "engine/scene/game_object.h"

#include <algorithm>
#include <utility>

#include "engine/core/short_list.h"
#include "engine/core/type.h"
#include "engine/scene/ancestry.h"
#include "engine/scene/destruction.h"
#include "engine/scene/object_copy.h"
#include "engine/scene/scene.h"

namespace zarn {

GameObject::GameObject(std::string name, Own<Component> transform)
    : SceneItem(std::move(name)), ownTransform(static_cast<Transform*>(transform.Get())) {
  // The object is its own owner while it lives; null marks the end. The transform becomes
  // components[0], where ReplaceTransform expects it.
  owner = this;
  Attach(std::move(transform));
}

GameObject::~GameObject() {
  if (owner != nullptr) Unlink();
}

Ptr<GameObject> GameObject::Create(std::string name, Ptr<Transform> parent) {
  Own<GameObject> created(new GameObject(std::move(name), Own<Component>(new Transform)));
  Ptr<GameObject> object = created;
  object->Enter(parent, std::move(created));
  return object;
}

Ptr<GameObject> GameObject::Find(std::string_view path) { return Scene::FindObject(path); }

Ptr<GameObject> GameObject::FindWithTag(std::string_view tag) {
  Ptr<GameObject> found;
  Scene::VisitObjects([&](GameObject& object) {
    if (object.isActive && object.tag == tag) found = &object;
    return static_cast<bool>(found);
  });
  return found;
}

std::string GameObject::Path() const {
  return (parentObject != nullptr ? parentObject->Path() : std::string()) + "/" + name();
}

bool GameObject::IsCalled(std::string_view path) const {
  const size_t slash = path.rfind('/');
  // Without a slash, npos + 1 wraps to 0 and the whole path is the name.
  if (name() != path.substr(slash + 1)) return false;
  if (slash == path.npos) return true;
  // A leading slash asks for a root: "/A/B" fits B only if its parent A has none above, while
  // "A/B" fits at any depth.
  if (slash == 0 || parentObject == nullptr) return slash == 0 && parentObject == nullptr;
  return parentObject->IsCalled(path.substr(0, slash));
}

Ptr<Scene> GameObject::scene() const {
  const GameObject* top = this;
  while (top->parentObject != nullptr) top = top->parentObject;
  return top->ownScene;
}

Ptr<GameObject> GameObject::MakeCopy(GameObject& original, Ptr<Transform> parent, bool keepWorld) {
  // Copies wake inside this call, and what wakes may make copies.
  static int depth = 0;
  if (depth == 100) throw InvalidOperationError("waking copies make copies without end: " + original.Path());
  ++depth;
  struct Leaving {
    ~Leaving() { --depth; }
  } leaving;

  Own<GameObject> made = ObjectCopy::Make(original);
  Ptr<GameObject> copy = made;
  // Only a copy of a template keeps a link to its original.
  if (original.scene() == nullptr) copy->original = Ref<GameObject>(&original);
  // Without a parent, too, a copy stands where the original does.
  if (parent ? keepWorld : original.parentObject != nullptr) {
    const Transform& place = *original.ownTransform;
    // Before Enter, so that Awake finds the copy in its final place. A root copied without a
    // parent needs no such step: its local place is its world place.
    copy->ownTransform->StandAt(place.localToWorldMatrix(), place.rotation(), parent.Get());
  }
  copy->Enter(parent, std::move(made));
  return copy;
}

// Components

Ptr<Component> GameObject::AddComponent(const Type* type) {
  if (type == nullptr) throw ArgumentError("AddComponent needs a type");
  const Ref<Component> component(type->Create().ToObject<Component>());
  if (!component) throw ArgumentError(std::string(type->fullName) + " is no component");
  Add(Own<Component>(component.Get()));
  return component;
}

void GameObject::Attach(Own<Component> component) {
  component->owner = this;
  ++Ancestry::version;
  components.push_back(std::move(component));
}

void GameObject::Add(Own<Component> component) {
  if (IsDying()) throw InvalidOperationError("a component is added to an object that is being destroyed: " + Path());
  Component& added = *component;
  if (dynamic_cast<Transform*>(&added) != nullptr) ReplaceTransform(std::move(component));
  else Attach(std::move(component));
  // On an inactive object it sleeps until the object becomes active.
  if (isActive) added.Refresh();
}

void GameObject::ReplaceTransform(Own<Component> component) {
  component->owner = this;
  Transform& present = static_cast<Transform&>(*component);
  // The new transform takes over before the former one is told, so that callbacks find a working
  // one on the object.
  present.TakeOver(*ownTransform);
  ownTransform = &present;
  Own<Component> former = std::exchange(components[0], std::move(component));
  former->TellDestroyed();
  former->Unlink();
  Destruction::Bury(std::move(former));
  present.OnParentSet();
}

void GameObject::Remove(Component& component) {
  // The component must be one of this object's, as the result is used without a test.
  auto place = std::find_if(components.begin(), components.end(), [&](auto& own) { return own.Get() == &component; });
  Own<Component> removed = std::move(*place);
  ++Ancestry::version;
  components.erase(place);
  component.Unlink();
  Destruction::Bury(std::move(removed));
}

bool GameObject::VisitOwn(const Visitor& visit) const {
  // A visitor that returns true ends the walk.
  return std::any_of(components.begin(), components.end(), [&](auto& component) { return visit(*component); });
}

bool GameObject::VisitBelow(bool includeInactive, const Visitor& visit) const {
  if (!includeInactive && !isActive) return false;
  return VisitOwn(visit) || std::any_of(children.begin(), children.end(),
                                        [&](auto& child) { return child->VisitBelow(includeInactive, visit); });
}

// The place among others

GameObject::Siblings* GameObject::OwnSiblings() const {
  // A child is listed by its parent, a root by its scene. Null means that neither has it, as with
  // a template.
  if (parentObject != nullptr) return &parentObject->children;
  return ownScene != nullptr ? &ownScene->roots : nullptr;
}

size_t GameObject::IndexIn(const Siblings& siblings) const {
  auto place = std::find_if(siblings.begin(), siblings.end(), [&](auto& own) { return own.Get() == this; });
  return static_cast<size_t>(place - siblings.begin());
}

Own<GameObject> GameObject::TakeOut() {
  Siblings* siblings = OwnSiblings();
  if (siblings == nullptr) throw InvalidOperationError("a template can't be moved or destroyed: " + Path());
  const auto place = siblings->begin() + static_cast<std::ptrdiff_t>(IndexIn(*siblings));
  // From here the caller alone holds the object: dropping the result would free it with all below.
  Own<GameObject> self = std::move(*place);
  siblings->erase(place);
  ++Ancestry::version;
  parentObject = nullptr;
  ownScene = nullptr;
  return self;
}

void GameObject::AddChild(Own<GameObject> child) {
  ++Ancestry::version;
  child->parentObject = this;
  children.push_back(std::move(child));
}

void GameObject::Enter(Ptr<Transform> parent, Own<GameObject> self) {
  if (parent) {
    GameObject& above = parent->gameObject();
    if (above.IsDying()) throw InvalidOperationError("a new object under one that is being destroyed: " + above.Path());
    above.AddChild(std::move(self));
  } else {
    Scene::Active()->Add(std::move(self));
  }
  ownTransform->OnParentSet();
  RefreshActivity();
  // Asked anew, since a callback may have moved or destroyed the object by now.
  if (parentObject != nullptr) parentObject->Notify(&Component::OnChildrenChanged);
}

void GameObject::MoveBelow(GameObject* parent) {
  // Read first, as TakeOut makes a root forget its scene.
  const Ptr<Scene> present = scene();
  if (IsDying() || (parent != nullptr && parent->IsDying())) {
    throw InvalidOperationError("an object that is being destroyed can't be moved: " + Path());
  }
  Own<GameObject> self = TakeOut();
  if (parent != nullptr) parent->AddChild(std::move(self));
  else present->Add(std::move(self));
}

void GameObject::TellMoved(Ptr<GameObject> from) {
  RefreshActivity();
  ShortList<Component*> below;
  CollectComponents(*below);
  for (Component* component : *below) {
    // A callback may have destroyed a later one; its storage lasts until the frame ends, so its
    // state can still be asked.
    if (component->IsAwake()) component->Guarded([&] { component->OnParentChanged(); });
  }
  if (from) from->Notify(&Component::OnChildrenChanged);
  if (parentObject != nullptr) parentObject->Notify(&Component::OnChildrenChanged);
}

// Activity

void GameObject::SetActive(bool active) {
  isActiveSelf = active;
  RefreshActivity();
}

void GameObject::RefreshActivity() {
  const bool isSceneOpen = ownScene != nullptr && !ownScene->isClosing;
  // A child switched on below an inactive parent stays inactive, and follows when the parent is
  // activated.
  const bool active = isActiveSelf && !isDying && (parentObject != nullptr ? parentObject->isActive : isSceneOpen);
  if (active == isActive) return;
  // All objects change before the first callback: what it sees around it is already as it will be.
  ShortList<Component*> changed;
  // A callback may switch the object again midway. Refresh goes by the present state, so the rest
  // of the list simply follows it.
  CollectChanged(active, *changed);
  // Destroyed ones stay in memory while callbacks run.
  for (Component* component : *changed) component->Refresh();
}

void GameObject::CollectChanged(bool active, ComponentWalk& changed) {
  isActive = active;
  for (const Own<Component>& component : components) changed.push_back(component.Get());
  for (const Own<GameObject>& child : children) {
    // One that is switched off itself is inactive already, and so is all below it: with A over B
    // over C and B off, switching A changes A alone.
    if (child->isActiveSelf) child->CollectChanged(active, changed);
  }
}

// Destruction

bool GameObject::IsDying() const { return isDying || (parentObject != nullptr && parentObject->IsDying()); }

void GameObject::CollectComponents(ComponentWalk& all) const {
  for (const Own<Component>& component : components) all.push_back(component.Get());
  for (const Own<GameObject>& child : children) child->CollectComponents(all);
}

void GameObject::DestroyNow() {
  if (isDying || owner == nullptr) return;
  if (OwnSiblings() == nullptr) throw InvalidOperationError("a template can't be destroyed: " + Path());
  // Makes RefreshActivity turn the object off, so that OnDisable goes through all of it before the
  // first OnDestroy.
  isDying = true;
  RefreshActivity();
  ShortList<Component*> all;
  CollectComponents(*all);
  // Also reaches children that were off; TellDestroyed leaves out OnDestroy for components that
  // never woke.
  for (Component* component : *all) component->TellDestroyed();
  // TakeOut clears the link, so the parent is kept for the call at the end.
  const Ptr<GameObject> parent = parentObject;
  Own<GameObject> self = TakeOut();
  Unlink();
  Destruction::Bury(std::move(self));
  if (parent && !parent->IsDying()) parent->Notify(&Component::OnChildrenChanged);
}

void GameObject::Unlink() {
  owner = nullptr;
  parentObject = nullptr;
  ownScene = nullptr;
  End();
  for (const Own<Component>& component : components) component->Unlink();
  // Children keep their place in the list, so their storage goes with the buried top.
  for (const Own<GameObject>& child : children) child->Unlink();
}

}  // namespace zarn
