#pragma once

#include "engine/bench.h"
#include "math/support/pvp_define.h"

namespace zarn {

// While it stands, an online battle runs.
class OnlineBattle : public Object, public LockstepState {
 public:
  OnlineBattle() {
    Current = Ptr<LockstepState>(this, this);
    m_running = true;
  }
  void Exit() override { Bench::Note("exit"); }
};

}  // namespace zarn
