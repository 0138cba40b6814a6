/*
 * Keeps actions with the time they are due and runs the due ones from a swapped-out second list,
 * so an action posted by a running one waits for the next LateUpdate.
 */
#include "framework/asset/asset_delay_action.h"

#include "framework/time/clocks.h"

namespace zarn::Moxa::Asset {

void AssetDelayAction::PostAction(Delegate<void()> action, float delay) {
  m_actions.push_back({GameTime::unscaledTime() + delay, std::move(action)});
}

void AssetDelayAction::LateUpdate() {
  std::swap(m_actions, m_actionsTmp);
  const float now = GameTime::unscaledTime();
  for (size_t i = m_actionsTmp.size(); i-- > 0;) {
    ActionContext& entry = m_actionsTmp[i];
    if (entry.time > now) m_actions.push_back(std::move(entry));
    else Guarded(entry.action);
  }
  m_actionsTmp.clear();
}

}  // namespace zarn::Moxa::Asset
