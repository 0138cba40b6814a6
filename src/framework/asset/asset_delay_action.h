#pragma once

#include <vector>

#include "engine/core/delegate.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Asset {

// Does things after so many seconds of unscaled time, when the objects of a frame have moved; the newest first.
class AssetDelayAction : public Core::SingletonComponent<AssetDelayAction> {
 public:
  void PostAction(Delegate<void()> action, float delay);

  HIDDEN void LateUpdate() override;

 private:
  struct ActionContext {
    float time;
    Delegate<void()> action;
  };
  std::vector<ActionContext> m_actions, m_actionsTmp;
};

}  // namespace zarn::Moxa::Asset
