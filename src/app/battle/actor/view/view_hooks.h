#pragma once

#include <functional>
#include <string>

#include "app/battle/fwd.h"
#include "engine/scene/game_object.h"

namespace zarn {

// What the effect service does for the views of actors. Without them nothing happens.
struct ViewHooks {
  std::function<Ptr<VFXEffectHub>(GameObject& view, const std::string& effect)> playEffect;  // until it is stopped
  std::function<void(Ptr<VFXEffectHub> effect)> stopEffect;
};
inline ViewHooks viewHooks;

}  // namespace zarn
