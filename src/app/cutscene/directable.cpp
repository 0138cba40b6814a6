/*
 * Ties a part of a cutscene to its director and parent, and converts cutscene time to the part's
 * own.
 */
#include "app/cutscene/directable.h"

#include <algorithm>

namespace zarn::Vantor {

void IDirectable::Validate(Ptr<IDirector> root, Ptr<IDirectable> parent) {
  ownRoot = root;
  ownParent = parent;
}

float IDirectable::ToLocalTime(float time) const {
  // From 2 to 5, time 4 gives 2 and time 9 gives 3. The inner max keeps the bounds in order, as
  // std::clamp requires.
  return std::clamp(time - startTime(), 0.0f, std::max(0.0f, endTime() - startTime()));
}

}  // namespace zarn::Vantor
