#include "app/battle/actor/die_effect.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<DieEffectAsset> DieEffectAsset::GetAsset() {
  NOT_BUILT("DieEffectAsset.GetAsset");
  return {};
}

Ptr<DieEffectConfigMgr> DieEffectConfigMgr::Instance() { ThrowNotBuilt("DieEffectConfigMgr.Instance"); }
void DieEffectConfigMgr::ClearCache() { NOT_BUILT("DieEffectConfigMgr.ClearCache"); }
void DieEffectConfigMgr::ReloadConf() { ThrowNotBuilt("DieEffectConfigMgr.ReloadConf"); }
Ptr<DieEffectConfig> DieEffectConfigMgr::Find(const std::string&) const {
  NOT_BUILT("DieEffectConfigMgr.Find");
  return {};
}

}  // namespace zarn
