#pragma once

#include <string>

#include "engine/anim/clip/animation.h"

namespace zarn {

struct Extensions {
  // Of the clip of that name; null without one, or without the component.
  static Ref<AnimationState> GetState(Ptr<Animation> animation, const std::string& name) {
    return animation ? animation->GetState(name) : nullptr;
  }
};

}  // namespace zarn
