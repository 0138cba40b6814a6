#include "app/battle/buff/hit_data_simulate.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<HitDataSimulateAsset> HitDataSimulateAsset::GetAsset() {
  NOT_BUILT("HitDataSimulateAsset.GetAsset");
  return {};
}
Ptr<HitDataSimulateConfigMgr> HitDataSimulateConfigMgr::Instance() {
  NOT_BUILT("HitDataSimulateConfigMgr.Instance");
  return {};
}
void HitDataSimulateConfigMgr::ClearCache() { NOT_BUILT("HitDataSimulateConfigMgr.ClearCache"); }
void HitDataSimulateConfigMgr::ReloadConf() { NOT_BUILT("HitDataSimulateConfigMgr.ReloadConf"); }
Ref<ActionHitData> HitDataSimulateConfigMgr::Find(const std::string&) const {
  NOT_BUILT("HitDataSimulateConfigMgr.Find");
  return {};
}

}  // namespace zarn
