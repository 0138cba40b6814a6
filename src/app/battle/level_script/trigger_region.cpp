#include "app/battle/level_script/trigger_region.h"

namespace zarn {

void TriggerRegion::LogiclUpdate() {}
void TriggerRegion::ManualUpdate() {}
void TriggerRegion::SetPvpData(int32_t id, PVPTRType type) { pvpID = id, pvpType = type; }
bool TriggerRegion::OnInteractObj(Ptr<InteractableObj>, Ptr<PlayerObj>) { return false; }
void TriggerRegion::ForceTriggerEnterOnce(Ptr<PlayerObj>) {}

}  // namespace zarn
