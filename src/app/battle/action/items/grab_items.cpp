#include "app/battle/action/items/grab_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<ActionGrabEnd> ActionGrabEnd::Clone() const {
  auto copy = CopyItem(*this);
  copy->HitData = CopyOf(HitData);
  return copy;
}

Ref<ActionGrabTimeRange> ActionGrabTimeRange::Clone() const {
  auto copy = CopyItem(*this);
  copy->GrabEndHit = CopyOf(GrabEndHit);
  return copy;
}

}  // namespace zarn
