#pragma once

#include "engine/scene/component.h"

namespace zarn {

// On the roots of a stage: of what is seen, and of its logic.
class MapVisualRoot : public Component {};
class MapLogicalRoot : public Component {};

// On a collider: to which sides boxes may be pushed out of it. Without it, to all.
class ColliderOverlapResolve : public Component {
 public:
  bool PushLeft = true, PushRight = true, PushUp = false, PushDown = false;
};

}  // namespace zarn
