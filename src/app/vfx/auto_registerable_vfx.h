#pragma once

#include <map>

#include "app/vfx/vfx_effect_base.h"

namespace zarn::Moxa::VFX {

// Elements of one kind that are found by a tag, each alone under its own. The newest takes the place.
template <class T> class AutoRegisterableVFX : public VFXEffectBase {
 public:
  PROPERTY virtual std::string Tag() const = 0;
  virtual void SetTag(const std::string& tag) = 0;

  void Register() {
    if (!Tag().empty()) Registry()[Tag()] = static_cast<T*>(this);
  }
  void Unregister() {
    const auto found = Registry().find(Tag());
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
    static std::map<std::string, Ptr<T>> registry;
    return registry;
  }
};

}  // namespace zarn::Moxa::VFX
