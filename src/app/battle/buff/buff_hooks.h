#pragma once

#include <functional>

#include "app/battle/values.h"
#include "engine/scene/vectors.h"

namespace zarn {

// What buffs ask of the display. It fills these when the program starts; call them by `Ask`.
struct BuffHooks {
  std::function<void(Ptr<VFXEffectHub> effect, Vector2 position)> moveEffect;  // nothing when it has ended
  std::function<void(ActorBase& actor, float delta, EAttrElementType element, bool critical)> showHpChange;
  std::function<void(EAttrElementType element, Vector2 position)> showElementResist;
};
inline BuffHooks buffHooks;

}  // namespace zarn
