#include "app/battle/buff/buff_config.h"

#include "app/battle/not_built.h"

namespace zarn {

uint32_t BuffLogicConf::LogicFlags() const {
  NOT_BUILT("BuffLogicConf.LogicFlags");
  return {};
}
std::string BuffLogicConf::Text(std::string_view) const {
  NOT_BUILT("BuffLogicConf.Text");
  return {};
}
int32_t BuffLogicConf::Int(std::string_view, int32_t) const {
  NOT_BUILT("BuffLogicConf.Int");
  return {};
}
Fp BuffLogicConf::Number(std::string_view, Fp) const {
  NOT_BUILT("BuffLogicConf.Number");
  return {};
}
void BuffConfig::InitLogicFlags() { NOT_BUILT("BuffConfig.InitLogicFlags"); }
void BuffConfig::InitTagMask() { NOT_BUILT("BuffConfig.InitTagMask"); }
Ref<BuffConfig> BuffConfig::Clone() const {
  NOT_BUILT("BuffConfig.Clone");
  return {};
}
Ptr<BuffConfigAsset> BuffConfigAsset::LoadConfigAsset() {
  NOT_BUILT("BuffConfigAsset.LoadConfigAsset");
  return {};
}
Ref<BuffConfig> BuffConfigAsset::operator[](const std::string&) const {
  NOT_BUILT("BuffConfigAsset.operator[]");
  return {};
}
Ref<BuffConfig> BuffConfigAsset::AddNewConfig() const {
  NOT_BUILT("BuffConfigAsset.AddNewConfig");
  return {};
}
Ptr<BuffConfigMgr> BuffConfigMgr::Instance() {
  NOT_BUILT("BuffConfigMgr.Instance");
  return {};
}
void BuffConfigMgr::ClearCache() { NOT_BUILT("BuffConfigMgr.ClearCache"); }
void BuffConfigMgr::ReloadConf(bool) { NOT_BUILT("BuffConfigMgr.ReloadConf"); }
Ref<BuffConfig> BuffConfigMgr::Find(const std::string&) const {
  NOT_BUILT("BuffConfigMgr.Find");
  return {};
}
void BuffConfigMgr::TakeConfigs(const BuffConfigAsset&) { NOT_BUILT("BuffConfigMgr.TakeConfigs"); }

}  // namespace zarn
