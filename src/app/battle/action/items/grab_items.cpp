/*
 * Copies of a time range take its GrabEndHit along, and with that its HitData.
 */
#include "app/battle/action/items/grab_items.h"

#include "app/battle/action/items/copies.h"

namespace zarn {

Ref<ActionGrabEnd> ActionGrabEnd::Clone() const { return CopyWithParts(*this); }
Ref<ActionGrabTimeRange> ActionGrabTimeRange::Clone() const { return CopyWithParts(*this); }

}  // namespace zarn
