#include "app/battle/buff/buff_logic.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<ActorBase> BuffLogic::Actor() const {
  NOT_BUILT("BuffLogic.Actor");
  return {};
}
void BuffLogic::Init(Ptr<Buff>, Fp, const Ref<BuffLogicConf>&) { NOT_BUILT("BuffLogic.Init"); }
void BuffLogic::OnRecycle() { NOT_BUILT("BuffLogic.OnRecycle"); }
std::string BuffLogic::GetValueText(const std::string&, Fp) const {
  NOT_BUILT("BuffLogic.GetValueText");
  return {};
}
Fp BuffLogic::GetOverTimeUpdateInterval() const {
  NOT_BUILT("BuffLogic.GetOverTimeUpdateInterval");
  return {};
}
bool BuffLogic::IsHeldBack() const {
  NOT_BUILT("BuffLogic.IsHeldBack");
  return {};
}
Ptr<BuffMgr> BuffLogic::Manager() const {
  NOT_BUILT("BuffLogic.Manager");
  return {};
}
Ptr<IBuffLogicPool> BuffLogicFactory::GetPool(BuffLogicType) {
  NOT_BUILT("BuffLogicFactory.GetPool");
  return {};
}
Ref<BuffLogic> BuffLogicFactory::CreateBuffLogic(BuffLogicType) {
  NOT_BUILT("BuffLogicFactory.CreateBuffLogic");
  return {};
}
void BuffLogicFactory::ClearPools() { NOT_BUILT("BuffLogicFactory.ClearPools"); }

}  // namespace zarn
