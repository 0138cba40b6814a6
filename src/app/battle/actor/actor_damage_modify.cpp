#include "app/battle/actor/actor_damage_modify.h"

#include "app/battle/not_built.h"

namespace zarn {

bool ActorDamageModifyItem::conditionRequireMatchContent() const {
  NOT_BUILT("ActorDamageModifyItem.conditionRequireMatchContent");
  return {};
}
bool ActorDamageModifyItem::conditionRequireValueRange() const {
  NOT_BUILT("ActorDamageModifyItem.conditionRequireValueRange");
  return {};
}

Ptr<ActorDamageModifyAsset> ActorDamageModifyAsset::GetAsset() {
  NOT_BUILT("ActorDamageModifyAsset.GetAsset");
  return {};
}

Ptr<ActorDamageModifyConfig> ActorDamageModifyConfig::Instance() {
  ThrowNotBuilt("ActorDamageModifyConfig.Instance");
}
void ActorDamageModifyConfig::ClearCache() { NOT_BUILT("ActorDamageModifyConfig.ClearCache"); }
void ActorDamageModifyConfig::ReloadConf() { ThrowNotBuilt("ActorDamageModifyConfig.ReloadConf"); }
Ptr<ActorDamageModifyById> ActorDamageModifyConfig::Find(const std::string&) const {
  NOT_BUILT("ActorDamageModifyConfig.Find");
  return {};
}

void ActorDamageModifyCalc::CalcDamageModifyResult(Ptr<ActorHitResult>, const std::string&) {
  NOT_BUILT("ActorDamageModifyCalc.CalcDamageModifyResult");
}
std::string ActorDamageModifyCalc::DefaultBuffByTag(const std::string&) {
  ThrowNotBuilt("ActorDamageModifyCalc.DefaultBuffByTag");
}

}  // namespace zarn
