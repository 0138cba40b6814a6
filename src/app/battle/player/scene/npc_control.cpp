#include "app/battle/not_built.h"
#include "app/battle/player/scene/npc_control.h"

namespace zarn {

void NpcControl::Awake() { NOT_BUILT("NpcControl.Awake"); }
void NpcControl::Update() { NOT_BUILT("NpcControl.Update"); }
void NpcControl::UpdateControlNode() { NOT_BUILT("NpcControl.UpdateControlNode"); }
void NpcControl::ToggleFunc(bool) { NOT_BUILT("NpcControl.ToggleFunc"); }
void NpcControl::Init(const std::string&) { NOT_BUILT("NpcControl.Init"); }
float NpcControl::InteractHeight() const {
  NOT_BUILT("NpcControl.InteractHeight");
  return 0;
}
void NpcControl::SetInteractHeight(float) { NOT_BUILT("NpcControl.SetInteractHeight"); }
void NpcControl::UpdateInteractTrans(bool) { NOT_BUILT("NpcControl.UpdateInteractTrans"); }
void NpcControl::BindNpc(Ptr<PlayerObj>) { NOT_BUILT("NpcControl.BindNpc"); }

}  // namespace zarn
