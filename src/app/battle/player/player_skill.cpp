#include "app/battle/player/player_skill.h"

#include "app/battle/not_built.h"

namespace zarn {

PlayerSkill::PlayerSkill(const Ref<SkillActivateFixedPointWrap>&, int32_t, Fp, Fp) {}
void PlayerSkill::RefreshAttr(Fp) { NOT_BUILT("PlayerSkill.RefreshAttr"); }
int32_t PlayerSkill::SkillType() const {
  NOT_BUILT("PlayerSkill.SkillType");
  return {};
}
bool PlayerSkill::IsStartingSkill() const {
  NOT_BUILT("PlayerSkill.IsStartingSkill");
  return {};
}
Fp PlayerSkill::AttrValue(int32_t) const {
  NOT_BUILT("PlayerSkill.AttrValue");
  return {};
}
Fp PlayerSkill::AttrDamage() const {
  NOT_BUILT("PlayerSkill.AttrDamage");
  return {};
}
Fp PlayerSkill::AttrTeacherDamageMul() const {
  NOT_BUILT("PlayerSkill.AttrTeacherDamageMul");
  return {};
}
Fp PlayerSkill::GetMuteTime(int32_t) const {
  NOT_BUILT("PlayerSkill.GetMuteTime");
  return {};
}
Fp PlayerSkill::MpLimitCached() const {
  NOT_BUILT("PlayerSkill.MpLimitCached");
  return {};
}
bool PlayerSkill::IsCostSp() const {
  NOT_BUILT("PlayerSkill.IsCostSp");
  return {};
}
std::string PlayerSkill::ToString() const {
  NOT_BUILT("PlayerSkill.ToString");
  return {};
}
std::string PlayerSkill::GetJson() const {
  NOT_BUILT("PlayerSkill.GetJson");
  return {};
}
void PlayerSkillChainCurSkill::Update(Fp) { NOT_BUILT("PlayerSkillChainCurSkill.Update"); }
std::string PlayerSkillChainCurSkill::Action() const {
  NOT_BUILT("PlayerSkillChainCurSkill.Action");
  return {};
}
int32_t PlayerSkillChainCurSkill::Order() const {
  NOT_BUILT("PlayerSkillChainCurSkill.Order");
  return {};
}
bool PlayerSkillChainCurSkill::IsFixDurComplete() const {
  NOT_BUILT("PlayerSkillChainCurSkill.IsFixDurComplete");
  return {};
}
bool PlayerSkillChainCurSkill::IsTimeOut() const {
  NOT_BUILT("PlayerSkillChainCurSkill.IsTimeOut");
  return {};
}

}  // namespace zarn
