#pragma once

#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

class ActorJs_rg : public ActorJs_kind {
 public:
  int32_t GetStageClearDelayTimeMs() override;  // its great healing may end
};

}  // namespace zarn
