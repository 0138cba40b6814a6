#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// Something that goes on beside the fight, frame by frame, until it says that it has finished.
class BattleProcessBase : public Object {
 public:
  virtual void Start(const std::string& prm) = 0;
  virtual void Update(DeltaTimeAndScale dt) = 0;
  virtual bool IsFinished() = 0;
  virtual void Terminate() = 0;
};

}  // namespace zarn
