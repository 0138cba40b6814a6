#pragma once

#include "app/battle/fwd.h"
#include "engine/scene/component.h"
#include "fixed/fp.h"

namespace zarn {

// The script of a stage: its triggers and what they start. It stands on the root of the scene.
class LevelScript : public Component {
 public:
  virtual void InitFresh(Ptr<StageMapModel> stageMapModel, bool force) = 0;
  virtual void DoUpdate(Fp time) = 0;
  virtual void DisableAll() = 0;
};

}  // namespace zarn
