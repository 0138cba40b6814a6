#include "app/battle/action/action_type_procs.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActionTypeSpecificProc_Base::OnActionStarted(Ptr<ActionMgr>) {
  NOT_BUILT("ActionTypeSpecificProc_Base.OnActionStarted");
}
bool ActionTypeSpecificProc_Base::OnActionUpdate(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Base.OnActionUpdate");
  return {};
}
void ActionTypeSpecificProc_Base::OnActionTimeEnd(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Base.OnActionTimeEnd");
}

bool ActionTypeSpecificProc_Default::OnActionUpdate(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Default.OnActionUpdate");
  return {};
}

bool ActionTypeSpecificProc_Stand::OnActionUpdate(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Stand.OnActionUpdate");
  return {};
}

bool ActionTypeSpecificProc_Move::OnActionUpdate(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Move.OnActionUpdate");
  return {};
}
void ActionTypeSpecificProc_Move::OnActionTimeEnd(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Move.OnActionTimeEnd");
}

bool ActionTypeSpecificProc_MoveAir::OnActionUpdate(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_MoveAir.OnActionUpdate");
  return {};
}
void ActionTypeSpecificProc_MoveAir::OnActionTimeEnd(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_MoveAir.OnActionTimeEnd");
}

bool ActionTypeSpecificProc_Drop::OnActionUpdate(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Drop.OnActionUpdate");
  return {};
}

void ActionTypeSpecificProc_PassiveLie::OnActionTimeEnd(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_PassiveLie.OnActionTimeEnd");
}

void ActionTypeSpecificProc_Dead::OnActionTimeEnd(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Dead.OnActionTimeEnd");
}

bool ActionTypeSpecificProc_Squat::OnActionUpdate(Ptr<ActionMgr>, Fp) {
  NOT_BUILT("ActionTypeSpecificProc_Squat.OnActionUpdate");
  return {};
}

Ptr<ActionTypeSpecificProc_Base> ActionTypeSpecificProcListHolder::Get(ActionType) {
  NOT_BUILT("ActionTypeSpecificProcListHolder.Get");
  return {};
}

}  // namespace zarn
