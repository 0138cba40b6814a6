#include "app/battle/actor/view/visual_manager.h"

namespace zarn {

void VisualObject::Init(Ptr<ActorModel>) {}

void VisualManager::SetVisualState(bool) {}
Ptr<Transform> VisualManager::CreateVisualObject(Ptr<Transform> logic, Ptr<Transform>) { return logic; }
void VisualManager::AddVisualInfo(Ptr<VisualObject>, Fp3, Fp3, Fp3, QuaternionFp, bool, const std::string&) {}
void VisualManager::UpdateVisualObject(Ptr<VisualObject>, float) {}
void VisualManager::SetVisualObjectActive(Ptr<VisualObject>, bool) {}

}  // namespace zarn
