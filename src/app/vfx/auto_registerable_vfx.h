/*
 * Keeps one registry per element class, which elements enter on Awake and leave on OnDestroy, so
 * that others can find them by tag. The first template holds one element per tag, the second a
 * list. Removal looks under the current tag, so a tag may change only between Unregister and
 * Register.
 */
#pragma once

#include <map>

#include "app/vfx/vfx_effect_base.h"
#include "engine/core/list.h"
#include "engine/core/log.h"

namespace zarn::Moxa::VFX {

// Elements of one kind that are found by a tag, each alone under its own. The newest takes the place.
template <class T> class AutoRegisterableVFX : public VFXEffectBase {
 public:
  PROPERTY virtual std::string Tag() const = 0;
  virtual void SetTag(const std::string& tag) = 0;

  void Register() {
    // An element with an empty tag stays out and can't be found.
    if (!Tag().empty()) Registry()[Tag()] = static_cast<T*>(this);
  }
  void Unregister() {
    const auto found = Registry().find(Tag());
    // When B has taken the tag from A, the later end of A must not remove B.
    if (found != Registry().end() && found->second.Get() == this) Registry().erase(found);
  }
  static Ptr<T> Find(const std::string& tag) {
    const auto found = Registry().find(tag);
    return found == Registry().end() ? nullptr : found->second;
  }

  HIDDEN void Awake() override { Register(); }
  HIDDEN void OnDestroy() override {
    VFXEffectBase::OnDestroy();
    Unregister();
  }

 private:
  static std::map<std::string, Ptr<T>>& Registry() {
    // Built at first use, so it doesn't depend on the order in which statics of other files are
    // set up.
    static std::map<std::string, Ptr<T>> registry;
    return registry;
  }
};

// The same, with any number of elements under each tag.
template <class T> class AutoRegisterableVFXList : public VFXEffectBase {
 public:
  PROPERTY virtual std::string Tag() const = 0;
  virtual void SetTag(const std::string& tag) = 0;

  void Register() {
    if (Tag().empty()) return;
    List<Ptr<T>>& elements = Registry()[Tag()];
    if (elements.Contains(Ptr<T>(static_cast<T*>(this)))) {
      Log(LogLevel::Warning, "VFX", "Try to add duplicated element " + name());
    } else {
      elements.push_back(static_cast<T*>(this));
    }
  }
  void Unregister() {
    const auto found = Registry().find(Tag());
    // The emptied list stays under its tag, so a pointer from Find remains good until
    // UnRegisterAll.
    if (found != Registry().end()) found->second.Remove(Ptr<T>(static_cast<T*>(this)));
  }
  // Null when there never was one.
  HIDDEN static const List<Ptr<T>>* Find(const std::string& tag) {
    const auto found = Registry().find(tag);
    return found == Registry().end() ? nullptr : &found->second;
  }
  static void UnRegisterAll() { Registry().clear(); }

  HIDDEN void Awake() override { Register(); }
  HIDDEN void OnDestroy() override {
    VFXEffectBase::OnDestroy();
    Unregister();
  }

 private:
  static std::map<std::string, List<Ptr<T>>>& Registry() {
    static std::map<std::string, List<Ptr<T>>> registry;
    return registry;
  }
};

}  // namespace zarn::Moxa::VFX
