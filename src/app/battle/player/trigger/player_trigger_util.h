#pragma once

#include "app/battle/fwd.h"
#include "engine/core/marks.h"
#include "engine/core/pointers.h"

class STBless;

namespace zarn {

struct PlayerTriggerUtilJs {
  // The trigger of a saved blessing. It belongs to nobody yet; null without a row for its quality.
  HIDDEN static Ref<PlayerTriggerNode> NewTriggerNodeByBless(const ::STBless& bless, bool active);
};

}  // namespace zarn
