#pragma once

#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

class ActorJs_hb : public ActorJs_kind {
 public:
  HIDDEN List<Held<PlayerObj>> m_XuliTargets;  // of the charged shot; they outlive the hero until the next charge

  void XuliScanTargets();
  Ptr<PlayerObj> XuliGetTargetByIndex(int32_t targIndex);  // round and round; none without targets
  void XuliClearTargets();
};

}  // namespace zarn
