#include "app/battle/values/core_values.h"

#include "app/battle/not_built.h"
#include "config/xlsx_fixed_point/skill_activate.h"

namespace zarn {

SkillStartSrcState SkillStartSrcState::CreateFromPlayer(Ptr<PlayerObj> player,
                                                        const Ref<SkillActivateFixedPointWrap>& skillActivate) {
  NOT_BUILT("SkillStartSrcState.CreateFromPlayer");
  return {.Caster = player, .SkillActivate = skillActivate};
}

}  // namespace zarn
