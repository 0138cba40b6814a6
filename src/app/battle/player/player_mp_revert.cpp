#include "app/battle/player/player_mp_revert.h"

#include "app/battle/not_built.h"

namespace zarn {

void PlayerMpRevert::RecordMpDec(Fp, int32_t) { NOT_BUILT("PlayerMpRevert.RecordMpDec"); }
void PlayerMpRevert::DoUpdate(Fp) { NOT_BUILT("PlayerMpRevert.DoUpdate"); }
void PlayerMpRevert::Revert(Ptr<PlayerSkill>) { NOT_BUILT("PlayerMpRevert.Revert"); }
void PlayerArmorFX::DoUpdate() { NOT_BUILT("PlayerArmorFX.DoUpdate"); }
void PlayerMpFX::DoUpdate() { NOT_BUILT("PlayerMpFX.DoUpdate"); }
void PlayerMpFX::playEffect(const Ref<SkillActivateFixedPointWrap>&) { NOT_BUILT("PlayerMpFX.playEffect"); }

}  // namespace zarn
