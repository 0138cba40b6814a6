#include "app/battle/level_script/bll_container.h"

namespace zarn {

void BLLContainer::InitFresh(Ptr<zarn::StageMapModel>, bool) {}
void BLLContainer::ForceRefresh() {}
void BLLContainer::DoUpdate(Fp) {}
void BLLContainer::DisableAll() {}
void BLLContainer::EnsureListValid() {}
Ptr<BLLTrigger> BLLContainer::FindTrigger(const std::string&) { return {}; }
Ptr<BLLTrigger> BLLContainer::FindTriggerByUniqueId(int32_t) { return {}; }
void BLLContainer::EnableTrigger(const std::string&) {}
void BLLContainer::DisableTrigger(const std::string&) {}
void BLLContainer::TriggerSetRepeat(const std::string&, bool, Fp) {}
Ptr<BLLInstructionComp> BLLContainer::FindInstructionCompByName(const std::string&) { return {}; }
Ptr<BLLInstructionComp> BLLContainer::FindInstructionCompByUniqueId(int32_t) { return {}; }
void BLLContainer::DynamicRegisterInstructionComp(Ptr<BLLInstructionComp>) {}
void BLLContainer::DynamicUnRegisterInstructionComp(Ptr<BLLInstructionComp>) {}
void BLLContainer::DynamicRegisterTrigger(Ptr<BLLTrigger>) {}
void BLLContainer::DynamicUnRegisterTrigger(Ptr<BLLTrigger>) {}

}  // namespace zarn
