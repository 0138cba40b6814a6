/*
 * Holds the prefixes for positions and players in script parameters, and the rule that joins the
 * answers of several conditions.
 */
#pragma once

#include <cstdint>
#include <string>

#include "fixed/marks.h"

namespace zarn {

// How the answers of several lines become one.
enum class BLLConditionCheckType : int32_t {
  AllTrue = 0,
  HasTrue = 1,
  AllFalse = 2,
  HasFalse = 3,
  AlwaysTrue = 4,
  AlwaysFalse = 5
};

struct BLLDefines {
  static inline const std::string PosRegionTypeNamePrefix = "Region:", PosPlayerPosTypeNamePrefix = "Player:",
                                  PosMapElementTypeNamePrefix = "MapElement:", PlayerParamIDPrefix = "id:",
                                  PlayerParamTagPrefix = "tag:";

  // Two true answers and one false make HasTrue and HasFalse true, AllTrue and AllFalse false.
  // Without any answers it is the other way round: both "All" checks hold and both "Has" checks
  // fail.
  static bool ConditionCheckTypeToResult(BLLConditionCheckType check, int32_t trueCount, int32_t falseCount) {
    switch (check) {
      case BLLConditionCheckType::AllTrue: return falseCount < 1;
      case BLLConditionCheckType::HasTrue: return trueCount > 0;
      case BLLConditionCheckType::AllFalse: return trueCount < 1;
      case BLLConditionCheckType::HasFalse: return falseCount > 0;
      case BLLConditionCheckType::AlwaysTrue: return true;
      // Takes in AlwaysFalse as well as any number that is no known check.
      default: return false;
    }
  }
};

}  // namespace zarn
