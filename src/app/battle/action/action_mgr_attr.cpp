#include "app/battle/action/action_mgr_attr.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActionMgrAttr::ResetAtChangeAction() { NOT_BUILT("ActionMgrAttr.ResetAtChangeAction"); }
void ActionMgrAttr::ResetInFrame() { NOT_BUILT("ActionMgrAttr.ResetInFrame"); }
void ActionMgrAttr::ResetOnInit() { NOT_BUILT("ActionMgrAttr.ResetOnInit"); }
void ActionMgrAttr::SetPlatformMoveConf(Ptr<ActorBase>, Ptr<ActionPlatformMoveLimitConf>) {
  ThrowNotBuilt("ActionMgrAttr.SetPlatformMoveConf");
}
void ActionMgrAttr::SetForceModelFrame(float, float) { ThrowNotBuilt("ActionMgrAttr.SetForceModelFrame"); }

}  // namespace zarn
