#include "app/battle/player/player_skill_utility.h"

#include "app/battle/not_built.h"

namespace zarn {

int32_t PlayerSkillUtility::GetSkillFirstMpSlot(const Ref<SkillActivateFixedPointWrap>&) {
  NOT_BUILT("PlayerSkillUtility.GetSkillFirstMpSlot");
  return {};
}
void PlayerSkillUtility::GetSkillCastRequires(Ptr<PlayerSkill>, Ptr<PlayerObj>, bool&, bool&, bool&) {
  NOT_BUILT("PlayerSkillUtility.GetSkillCastRequires");
}
bool PlayerSkillUtility::CheckSkillCanCast(Ptr<PlayerSkill>, Ptr<PlayerObj>, bool, bool, bool) {
  NOT_BUILT("PlayerSkillUtility.CheckSkillCanCast");
  return {};
}
bool PlayerSkillUtility::CheckPlayerSkillInputDir(Ptr<ActorBase>, SkillInputDirType) {
  NOT_BUILT("PlayerSkillUtility.CheckPlayerSkillInputDir");
  return {};
}
bool PlayerSkillUtility::StrictMatchPlayerSkillInputDir(Ptr<PlayerObj>, Vector2, SkillInputDirType) {
  NOT_BUILT("PlayerSkillUtility.StrictMatchPlayerSkillInputDir");
  return {};
}
Ref<SkillAttrFixedPointWrap> PlayerSkillUtility::GetSkillAttrLerp(uint32_t, int32_t, int32_t, Fp) {
  NOT_BUILT("PlayerSkillUtility.GetSkillAttrLerp");
  return {};
}
Ref<SkillActivateFixedPointWrap> PlayerSkillUtility::TeacherSkillToSkillActivate(int32_t,
    const Ref<SkillFromTeacherFixedPointWrap>&, int32_t) {
  NOT_BUILT("PlayerSkillUtility.TeacherSkillToSkillActivate");
  return {};
}
void PlayerSkillUtility::TipSkillMpNotEnough(Ptr<PlayerObj>, int32_t) {
  NOT_BUILT("PlayerSkillUtility.TipSkillMpNotEnough");
}
bool PlayerSkillUtility::CheckNextSkillPreOrderOK(Ptr<PlayerObj>, Ptr<PlayerSkillChain>, Ptr<PlayerSkill>) {
  NOT_BUILT("PlayerSkillUtility.CheckNextSkillPreOrderOK");
  return {};
}
Ptr<PlayerSkillChain> PlayerSkillUtility::GetSkillChainByPotential(uint32_t, Ptr<PlayerObj>) {
  NOT_BUILT("PlayerSkillUtility.GetSkillChainByPotential");
  return {};
}
bool PlayerSkillUtility::IsSkillReady(Ptr<PlayerSkill>, Ptr<PlayerObj>) {
  NOT_BUILT("PlayerSkillUtility.IsSkillReady");
  return {};
}
void PlayerSkillUtility::GetSkillMpProgress(Ptr<PlayerSkill>, Ptr<PlayerObj>, List<float>&) {
  NOT_BUILT("PlayerSkillUtility.GetSkillMpProgress");
}
void PlayerSkillUtility::GetPotentialCD(uint32_t, Ptr<PlayerObj>, List<float>&) {
  NOT_BUILT("PlayerSkillUtility.GetPotentialCD");
}
bool PlayerSkillUtility::CheckShowCD(Ptr<PlayerTriggerNode>) {
  NOT_BUILT("PlayerSkillUtility.CheckShowCD");
  return {};
}

}  // namespace zarn
