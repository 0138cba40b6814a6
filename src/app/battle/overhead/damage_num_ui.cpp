#include "app/battle/overhead/damage_num_ui.h"

namespace zarn {

void DamageNumUI::InitAndStart(Ptr<DamageNumUICatogory>, const std::string&, float, float, float, float, float) {}
void DamageNumUI::DoUpdateFlight() {}

Ptr<DamageNumUI> DamageNumUICatogory::ShowNumber(float, float, float, float, bool, int32_t, EAttrElementType) { return {}; }
Ptr<DamageNumUI> DamageNumUICatogory::ShowNumberSimple(float, float, float) { return {}; }
void DamageNumUICatogory::OnNumberEndCallBack(Ptr<DamageNumUI>) {}

void DamageNumUIRoot::ShowHitResult(Ptr<ActorHitResult>) {}
void DamageNumUIRoot::ShowElementDamageSimple(float, EAttrElementType, float, float) {}
void DamageNumUIRoot::ShowMpAdd(int32_t, float, float, bool, bool) {}

}  // namespace zarn
