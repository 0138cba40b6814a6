#pragma once

#include "engine/core/routine.h"
#include "engine/core/short_list.h"
#include "engine/scene/scene_item.h"

namespace zarn {

template <auto callback> class CallbackList;
class Collider2D;

// Base of everything that is attached to a GameObject. Make one with `GameObject::AddComponent`.
//
// The callbacks are called by the engine; an error that leaves one is logged and the frame goes on.
// A disabled component gets no OnEnable, Start or frame callbacks, everything else it does get.
class Component : public SceneItem {
 public:
  Component() = default;

  PROPERTY const std::string& name() const override;  // the object's
  void SetName(std::string name) override;

  SAVED PROPERTY bool enabled() const { return isEnabled; }
  void SetEnabled(bool enabled);
  PROPERTY bool isActiveAndEnabled() const;

  // A routine ends with the component, and when its object is deactivated. Disabling doesn't matter to it.
  // On an inactive object none starts: the result is null.
  HIDDEN Ref<RunningRoutine> StartCoroutine(Routine steps);  // scripts have one that takes their own steps
  void StopCoroutine(Ref<RunningRoutine> routine) { routines.Stop(routine); }
  void StopAllCoroutines() { routines.StopAll(); }

  // Runs a callback of this component: an error that leaves it is logged, and the caller goes on.
  template <class F> HIDDEN void Guarded(F&& callback) const {
    try {
      callback();
    } catch (...) {
      LogError();
    }
  }

  // When its frame callbacks come: lower numbers first, then in the order of creation. The same for all
  // components of a type.
  HIDDEN virtual int Order() const { return 0; }

  // Once, when the object is active for the first time: inside AddComponent or Instantiate, or later.
  HIDDEN virtual void Awake() {}
  // Each time it becomes enabled on an active object; the first time right after Awake.
  HIDDEN virtual void OnEnable() {}
  // Once, before its first frame callback.
  HIDDEN virtual void Start() {}
  HIDDEN virtual void OnDisable() {}
  // Once, if it ever woke.
  HIDDEN virtual void OnDestroy() {}

  HIDDEN virtual void OnTriggerEnter2D(Collider2D&) {}
  HIDDEN virtual void OnTriggerExit2D(Collider2D&) {}
  HIDDEN virtual void OnParticleCollision(GameObject&) {}
  HIDDEN virtual void OnBecameVisible() {}      // to any camera
  HIDDEN virtual void OnBecameInvisible() {}
  HIDDEN virtual void OnWillRender() {}         // for each camera that is about to draw the object
  HIDDEN virtual void OnCameraRendered() {}     // after each camera has drawn
  HIDDEN virtual void OnApplicationPause(bool) {}
  HIDDEN virtual void OnApplicationFocus(bool) {}
  HIDDEN virtual void OnApplicationQuit() {}
  HIDDEN virtual void OnParentChanged() {}      // of the object or of one above it
  HIDDEN virtual void OnChildrenChanged() {}    // direct ones, or their order
  HIDDEN virtual void OnSizeChanged() {}        // of a rect transform

 private:
  friend class SceneItem;
  friend class GameObject;
  friend class Transform;
  friend class Scene;
  friend class SceneFrame;
  friend class ObjectCopy;
  template <auto callback> friend class CallbackList;

  // The frame callbacks. They are private because the engine takes a call of one of these for the sign
  // that the type has no such callback, and never makes it again.
  virtual void FixedUpdate();
  virtual void Update();
  virtual void LateUpdate();
  virtual void OnGUI();

  enum class State : uint8_t { Asleep, Waking, Awake, Destroyed };

  bool IsAwake() const { return state == State::Awake; }
  void LogError() const;  // the one that is being handled
  void Refresh();         // after it, or its object, was switched on or off
  void StartOnce();
  void DestroyNow() override;
  void TellDestroyed();   // OnDestroy, if that is due
  void Unlink();          // ends its life; its object forgets it

  Routines routines;
  State state = State::Asleep;
  bool isEnabled = true;
  bool isListening = false;  // between OnEnable and OnDisable
  bool isStarted = false;
  bool hasFixedUpdate = true, hasUpdate = true, hasLateUpdate = true, hasGui = true;  // as far as is known
};

template <class T> Ptr<T> SceneItem::First(SearchIn where, bool includeInactive) const {
  Ptr<T> found;
  VisitComponents(where, includeInactive, [&](Component& component) {
    if (T* match = dynamic_cast<T*>(&component)) found = Ptr<T>(match, &component);
    return static_cast<bool>(found);
  });
  return found;
}

template <class T> std::vector<Ptr<T>> SceneItem::All(SearchIn where, bool includeInactive) const {
  std::vector<Ptr<T>> found;
  VisitComponents(where, includeInactive, [&](Component& component) {
    if (T* match = dynamic_cast<T*>(&component)) found.push_back(Ptr<T>(match, &component));
    return false;
  });
  return found;
}

template <class... P, class... A> void SceneItem::Notify(void (Component::*callback)(P...), A&&... arguments) const {
  ShortList<Ptr<Component>> own;
  VisitComponents(SearchIn::Self, true, [&](Component& component) {
    own->push_back(Ptr<Component>(&component));
    return false;
  });
  for (const Ptr<Component>& component : *own) {
    if (component && component->IsAwake()) component->Guarded([&] { ((*component).*callback)(arguments...); });
  }
}

}  // namespace zarn
