#pragma once

#include "app/scripts/runtime/actor_js_kind.h"
#include "engine/core/list.h"

namespace zarn {

class ActorJs_bigtree : public ActorJs_kind {
 public:
  List<Fp> bulletPoss;  // where its stones come down, one after another

  void Renew() override { bulletPoss.clear(); }
};

}  // namespace zarn
