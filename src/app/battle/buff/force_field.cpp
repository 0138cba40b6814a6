#include "app/battle/buff/force_field.h"
#include "app/battle/not_built.h"

namespace zarn {

Ptr<ForceFieldFrame> ForceFieldMgr::CreateForceField(const Ref<ActionForceField>&, Ptr<ActorBase>, Ptr<Transform>) {
  ThrowNotBuilt("ForceFieldMgr.CreateForceField");
}
void ForceFieldMgr::RegFFComp(Ptr<ForceField>) { NOT_BUILT("ForceFieldMgr.RegFFComp"); }
void ForceFieldMgr::OnFrameBegin() { NOT_BUILT("ForceFieldMgr.OnFrameBegin"); }
void ForceFieldMgr::OnUpdate(Fp) { NOT_BUILT("ForceFieldMgr.OnUpdate"); }
void ForceFieldMgr::Release() { NOT_BUILT("ForceFieldMgr.Release"); }

void ForceFieldFrame::GetGlobalBox(Fp2&, Fp2&) const { NOT_BUILT("ForceFieldFrame.GetGlobalBox"); }
std::string ForceFieldFrame::ToString() const {
  NOT_BUILT("ForceFieldFrame.ToString");
  return {};
}

void ForceField::OnEnable() { NOT_BUILT("ForceField.OnEnable"); }
void ForceField::OnDisable() { NOT_BUILT("ForceField.OnDisable"); }
void ForceField::DoUpdate(Fp, Ptr<ForceFieldMgr>) { NOT_BUILT("ForceField.DoUpdate"); }

}  // namespace zarn
