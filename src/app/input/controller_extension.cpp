/*
 * Linear searches by action id over the list of an extension, where an id without an entry counts
 * as neither combinable nor combined.
 */
#include "app/input/controller_extension.h"

#include <algorithm>

namespace zarn::Plexin::Extensions {

bool ControllerExtension::IsCombinable(int32_t actionId) const {
  return std::ranges::any_of(actionExtensionList, [&](const ActionExtension& one) { return one.actionId == actionId; });
}

bool ControllerExtension::GetCombined(int32_t actionId) const {
  return std::ranges::any_of(actionExtensionList,
                             [&](const ActionExtension& one) { return one.actionId == actionId && one.combined; });
}

void ControllerExtension::SetCombined(int32_t actionId, bool combined) {
  // Only the first entry with this id changes; an id that has none is ignored, not added.
  const auto found = std::ranges::find(actionExtensionList, actionId, &ActionExtension::actionId);
  if (found != actionExtensionList.end()) found->combined = combined;
}

}  // namespace zarn::Plexin::Extensions
