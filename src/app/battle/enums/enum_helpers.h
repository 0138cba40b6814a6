#pragma once

#include <string>

#include "app/battle/fwd.h"

namespace zarn {

// Values by the names that tables and scripts use, written exactly like that; None for any other text.
struct ActorAttrResistanceEnumHelper {
  static bool TryParse(const std::string& text, ActorAttrResistance& value);
};
struct PlayerHitResultCalcStageEnumHelper {
  static bool TryParse(const std::string& text, PlayerHitResultCalcStage& value);
};

}  // namespace zarn
