/*
 * Parses the names of two enumerations through one template built on ParseEnum, so both treat
 * unknown text alike.
 */
#include "app/battle/enums/enum_helpers.h"

#include "engine/core/type.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

template <class E> bool Read(const std::string& text, E& value) {
  const auto found = ParseEnum<E>(text);
  // Written on failure too, so a default the caller put there doesn't survive; E has to have a
  // None.
  value = found.value_or(E::None);
  return found.has_value();
}

}  // namespace

bool ActorAttrResistanceEnumHelper::TryParse(const std::string& text, ActorAttrResistance& value) {
  FSP_TRACK(436);
  return Read(text, value);
}

bool PlayerHitResultCalcStageEnumHelper::TryParse(const std::string& text, PlayerHitResultCalcStage& value) {
  FSP_TRACK(437);
  return Read(text, value);
}

}  // namespace zarn
