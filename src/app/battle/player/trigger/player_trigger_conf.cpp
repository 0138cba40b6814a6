#include "app/battle/player/trigger/player_trigger_conf.h"

#include "app/battle/not_built.h"

namespace zarn {

Ref<PlayerBattleTriggerDetailCacheItem> PlayerBattleTriggerDetailCacheItem::FromProtoConf(
    const Ref<PlayerBattleTriggerDetailFixedPointWrap>&) {
  NOT_BUILT("PlayerBattleTriggerDetailCacheItem.FromProtoConf");
  return {};
}
Fp PlayerBattleTriggerDetailCacheItem::GetConfValue_ConstOrValue(const std::string&) const {
  NOT_BUILT("PlayerBattleTriggerDetailCacheItem.GetConfValue_ConstOrValue");
  return {};
}
PlayerTriggerConf::PlayerTriggerConf() {}
void PlayerTriggerConf::Reload() { NOT_BUILT("PlayerTriggerConf.Reload"); }
Ref<PlayerBattleTriggerDetailCacheItem> PlayerTriggerConf::GetConfByItemAndLevel(int32_t, int32_t) const {
  NOT_BUILT("PlayerTriggerConf.GetConfByItemAndLevel");
  return {};
}
Ptr<PlayerTriggerConf::ConfGroup> PlayerTriggerConf::GetConfGroup(int32_t) const {
  NOT_BUILT("PlayerTriggerConf.GetConfGroup");
  return {};
}
Ref<PlayerBattleTriggerDetailCacheItem> PlayerTriggerConf::GetConfByItemAndLevel_Lerp(int32_t, Fp) const {
  NOT_BUILT("PlayerTriggerConf.GetConfByItemAndLevel_Lerp");
  return {};
}
void PlayerTriggerConf::BuildTriggerDetailMap(const List<Ref<PlayerBattleTriggerDetailCacheItem>>&) {
  NOT_BUILT("PlayerTriggerConf.BuildTriggerDetailMap");
}

}  // namespace zarn
