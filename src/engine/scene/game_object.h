#pragma once

#include <concepts>
#include <memory_resource>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace zarn {

class Scene;

// An object of a scene or of a template. It owns its components and the objects below it; a scene owns
// the objects at its top. Nothing of a template ever wakes.
class GameObject final : public SceneItem {
 public:
  // An active object with nothing but a transform, in the active scene or below `parent`.
  static Ptr<GameObject> Create(std::string name = "GameObject", Ptr<Transform> parent = nullptr);

  // The first object of that name among all that are loaded, active ones before inactive ones. "A/B" is a
  // B directly below an A.
  static Ptr<GameObject> Find(std::string_view path);
  static Ptr<GameObject> FindWithTag(std::string_view tag);  // active ones only

  int layer = 0;  // 0 to 31
  std::string tag;

  PROPERTY bool activeSelf() const { return isActiveSelf; }
  PROPERTY bool activeInHierarchy() const { return isActive; }
  // Callbacks of everything below run inside the call. Routines of what is deactivated end.
  void SetActive(bool active);

  // The component wakes inside the call if the object is active; null when it destroyed itself in doing so.
  // A kind of Transform takes the place of the present one.
  template <std::derived_from<Component> T> Ptr<T> AddComponent() {
    T* component = new T;
    Add(Own<Component>(component));
    return component;
  }
  Ptr<Component> AddComponent(const Type* type);
  template <std::derived_from<Component> T> HIDDEN Ptr<T> GetOrAddComponent() {
    Ptr<T> present = GetComponent<T>();
    return present ? present : AddComponent<T>();
  }

  PROPERTY Ptr<Scene> scene() const;  // null for a template
  PROPERTY bool inLoadedScene() const { return scene() != nullptr; }

  std::string Path() const;  // "/Root/Child", for messages
  // Whether its path ends like this one: "Child", "Root/Child"; with a slash in front it is the whole path.
  bool IsCalled(std::string_view path) const;

 private:
  friend class NamedObject;
  friend class SceneItem;
  friend class Component;
  friend class Transform;
  friend class Scene;
  friend class TemplateReader;
  friend class ObjectCopy;

  using Siblings = std::vector<Own<GameObject>>;
  using ComponentWalk = std::pmr::vector<Component*>;

  GameObject(std::string name, Own<Component> transform);
  ~GameObject() override;

  static Ptr<GameObject> MakeCopy(GameObject& original, Ptr<Transform> parent, bool keepWorld);

  void Attach(Own<Component> component);  // without waking it
  void Add(Own<Component> component);
  void ReplaceTransform(Own<Component> component);
  void Remove(Component& component);

  Siblings* OwnSiblings() const;  // those that it stands among; null for the top of a template
  size_t IndexIn(const Siblings& siblings) const;
  Own<GameObject> TakeOut();
  void AddChild(Own<GameObject> child);
  void Enter(Ptr<Transform> parent, Own<GameObject> self);  // a new object, which wakes
  void MoveBelow(GameObject* parent);  // null: to the top of its scene
  void TellMoved(Ptr<GameObject> from);
  bool IsDying() const;

  void RefreshActivity();
  void CollectChanged(bool active, ComponentWalk& changed);
  void CollectComponents(ComponentWalk& all) const;
  void DestroyNow() override;
  void Unlink();  // ends the life of everything in it

  bool VisitOwn(const Visitor& visit) const;
  bool VisitBelow(bool includeInactive, const Visitor& visit) const;

  GameObject* parentObject = nullptr;
  Scene* ownScene = nullptr;  // of an object at the top of one
  Siblings children;
  std::vector<Own<Component>> components;  // the transform is the first
  Transform* ownTransform = nullptr;
  Ref<GameObject> original;  // a template lives as long as what was made from it
  bool isActiveSelf = true;
  bool isActive = false;     // in the hierarchy
  bool isDying = false;
};

}  // namespace zarn
