#include "app/battle/player/trigger/player_trigger_node.h"

#include "app/battle/not_built.h"

namespace zarn {

void PlayerTriggerNode::Init(const Ref<PlayerBattleTriggerDetailCacheItem>&) { NOT_BUILT("PlayerTriggerNode.Init"); }
void PlayerTriggerNode::SetCD(Fp, Fp, Fp, Fp) { NOT_BUILT("PlayerTriggerNode.SetCD"); }
bool PlayerTriggerNode::isSameTrigger(int32_t, Fp, bool) const {
  NOT_BUILT("PlayerTriggerNode.isSameTrigger");
  return {};
}
void PlayerTriggerNode::SetZero() { NOT_BUILT("PlayerTriggerNode.SetZero"); }
std::string PlayerTriggerNode::ToString() const {
  NOT_BUILT("PlayerTriggerNode.ToString");
  return {};
}
Ref<PlayerTriggerNode> PlayerTriggerPool::Take() {
  NOT_BUILT("PlayerTriggerPool.Take");
  return {};
}
void PlayerTriggerPool::Give(const Ref<PlayerTriggerNode>&) { NOT_BUILT("PlayerTriggerPool.Give"); }
void PlayerTriggerPool::Clear() { NOT_BUILT("PlayerTriggerPool.Clear"); }

}  // namespace zarn
