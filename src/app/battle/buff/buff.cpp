#include "app/battle/buff/buff.h"

#include "app/battle/not_built.h"

namespace zarn {

Buff::Buff() {}
Buff::~Buff() {}
Ptr<PlayerObj> Buff::RootCaster() const {
  NOT_BUILT("Buff.RootCaster");
  return {};
}
uint32_t Buff::LogicFlags() const {
  NOT_BUILT("Buff.LogicFlags");
  return {};
}
std::string Buff::Idx() const {
  NOT_BUILT("Buff.Idx");
  return {};
}
int32_t Buff::MaxStack() const {
  NOT_BUILT("Buff.MaxStack");
  return {};
}
int32_t Buff::StackOrCoexistLayerCount() const {
  NOT_BUILT("Buff.StackOrCoexistLayerCount");
  return {};
}
void Buff::InitWithConfig(Ptr<BuffMgr>, const Ref<BuffConfig>&, const BuffStartParam&) {
  NOT_BUILT("Buff.InitWithConfig");
}
void Buff::Start() { NOT_BUILT("Buff.Start"); }
bool Buff::Update(Fp) {
  NOT_BUILT("Buff.Update");
  return {};
}
void Buff::OnRefreshOrAppending(const BuffStartParam&, Fp) { NOT_BUILT("Buff.OnRefreshOrAppending"); }
void Buff::ClearAndSetCoexistLayer(Fp, Fp, Fp) { NOT_BUILT("Buff.ClearAndSetCoexistLayer"); }
void Buff::AppendCoexistLayer(Fp, Fp) { NOT_BUILT("Buff.AppendCoexistLayer"); }
void Buff::ChangeStack(int32_t) { NOT_BUILT("Buff.ChangeStack"); }
void Buff::ChangeStrength(Fp) { NOT_BUILT("Buff.ChangeStrength"); }
Fp Buff::RecalculateStrength() const {
  NOT_BUILT("Buff.RecalculateStrength");
  return {};
}
void Buff::Terminate(bool) { NOT_BUILT("Buff.Terminate"); }
void Buff::ForceMarkDestroy() { NOT_BUILT("Buff.ForceMarkDestroy"); }
void Buff::ForceRestartEffect() { NOT_BUILT("Buff.ForceRestartEffect"); }
uint64_t Buff::TagMaskByTagName(const std::string&) {
  NOT_BUILT("Buff.TagMaskByTagName");
  return {};
}
List<std::string> Buff::TagNamesByTagMask(uint64_t) {
  NOT_BUILT("Buff.TagNamesByTagMask");
  return {};
}
EAttrElementType Buff::ElementByTagName(const std::string&) {
  NOT_BUILT("Buff.ElementByTagName");
  return {};
}
EAttrElementType Buff::ElementByTagMask(uint64_t) {
  NOT_BUILT("Buff.ElementByTagMask");
  return {};
}
std::string Buff::ToString() const {
  NOT_BUILT("Buff.ToString");
  return {};
}
std::string Buff::GetTextFlyIcon() const {
  NOT_BUILT("Buff.GetTextFlyIcon");
  return {};
}
void Buff::TakeStartParams() { NOT_BUILT("Buff.TakeStartParams"); }
void Buff::CreateLogics() { NOT_BUILT("Buff.CreateLogics"); }
void Buff::ReleaseLogics() { NOT_BUILT("Buff.ReleaseLogics"); }
void Buff::RefreshCachedValues() { NOT_BUILT("Buff.RefreshCachedValues"); }
void Buff::InitLogic(size_t) const { NOT_BUILT("Buff.InitLogic"); }
void Buff::InitLogicsAgain() const { NOT_BUILT("Buff.InitLogicsAgain"); }
void Buff::ChangeLogicValues() const { NOT_BUILT("Buff.ChangeLogicValues"); }
Fp Buff::LogicValue(const BuffLogicConf&) const {
  NOT_BUILT("Buff.LogicValue");
  return {};
}
void Buff::StartEffects() { NOT_BUILT("Buff.StartEffects"); }
void Buff::StartFinishEffects() { NOT_BUILT("Buff.StartFinishEffects"); }
void Buff::StopEffects() { NOT_BUILT("Buff.StopEffects"); }
void Buff::MoveEffects() { NOT_BUILT("Buff.MoveEffects"); }
void Buff::PlayCues() { NOT_BUILT("Buff.PlayCues"); }

}  // namespace zarn
