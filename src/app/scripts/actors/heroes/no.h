#pragma once

#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

class ActorJs_no : public ActorJs_kind {
 public:
  void OnCreate() override;  // shells are only seen where there is power for them
};

}  // namespace zarn
