#pragma once

#include <string>

#include "engine/anim/clip/animation.h"
#include "engine/core/any.h"
#include "engine/core/ordered_map.h"

namespace zarn {

struct Extensions {
  static bool TryGetValue(const OrderedMap<std::string, Any>& table, const std::string& key, Any& value) {
    const Any* found = table.Find(key);
    value = found != nullptr ? *found : Any();
    return found != nullptr;
  }
  // Of the clip of that name; null without one, or without the component.
  static Ref<AnimationState> GetState(Ptr<Animation> animation, const std::string& name) {
    return animation ? animation->GetState(name) : nullptr;
  }
};

}  // namespace zarn
