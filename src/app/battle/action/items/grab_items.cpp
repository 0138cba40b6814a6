#include "app/battle/action/items/grab_items.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<ActionGrabEnd> ActionGrabEnd::Clone() const {
  NOT_BUILT("ActionGrabEnd.Clone");
  return {};
}

Ref<ActionGrabTimeRange> ActionGrabTimeRange::Clone() const {
  NOT_BUILT("ActionGrabTimeRange.Clone");
  return {};
}

}  // namespace zarn
