#include "app/ui/world/ui_bridge.h"

#include "engine/core/type.h"

namespace zarn::Moxa::UI {

void UIBridge::InitInstance(const std::string&) {}
Ptr<GameObject> UIBridge::GetInstance() const { return nullptr; }
Ptr<Component> UIBridge::GetInstanceComponent(const Type*) const { return nullptr; }
void UIBridge::ChangePriority(const std::string&) {}
void UIBridge::ChangeTargetWindow(const std::string&, const std::string&, bool) {}
void UIBridge::SetManualUpdate(Ptr<Transform>, float) {}
void UIBridge::ManualUpdate() {}

}  // namespace zarn::Moxa::UI
