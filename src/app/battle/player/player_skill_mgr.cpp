#include "app/battle/player/player_skill_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

PlayerSkillMgr::PlayerSkillMgr(Ptr<PlayerObj>) {}
PlayerSkillMgr::~PlayerSkillMgr() {}
void PlayerSkillMgr::InitSkills() { NOT_BUILT("PlayerSkillMgr.InitSkills"); }
void PlayerSkillMgr::InitOneCommonSkillChain(int32_t) { NOT_BUILT("PlayerSkillMgr.InitOneCommonSkillChain"); }
void PlayerSkillMgr::InitTeacherSkillChain(int32_t, int32_t, int32_t, float, float) {
  NOT_BUILT("PlayerSkillMgr.InitTeacherSkillChain");
}
void PlayerSkillMgr::InitTeacherSkillChainFp(int32_t, int32_t, int32_t, Fp, Fp) {
  NOT_BUILT("PlayerSkillMgr.InitTeacherSkillChainFp");
}
void PlayerSkillMgr::Clear() { NOT_BUILT("PlayerSkillMgr.Clear"); }
void PlayerSkillMgr::Release() { NOT_BUILT("PlayerSkillMgr.Release"); }
Ptr<PlayerSkillChain> PlayerSkillMgr::operator[](int32_t) const {
  NOT_BUILT("PlayerSkillMgr.operator[]");
  return {};
}
void PlayerSkillMgr::DoUpdate(Fp) { NOT_BUILT("PlayerSkillMgr.DoUpdate"); }
void PlayerSkillMgr::NotifyActionChanged(Ptr<GameActionLogic>, Ptr<GameActionLogic>) {
  NOT_BUILT("PlayerSkillMgr.NotifyActionChanged");
}
void PlayerSkillMgr::NotifyBehit(Ptr<ActorHitResult>) { NOT_BUILT("PlayerSkillMgr.NotifyBehit"); }
bool PlayerSkillMgr::SkillChangePreCall(Ptr<PlayerSkill>, Ptr<PlayerSkillChain>) {
  NOT_BUILT("PlayerSkillMgr.SkillChangePreCall");
  return {};
}
void PlayerSkillMgr::SkillStartImplement(const Ref<PlayerSkill>&, Fp2, Ptr<PlayerSkillChain>) {
  NOT_BUILT("PlayerSkillMgr.SkillStartImplement");
}
void PlayerSkillMgr::MpLowTip(int32_t) { NOT_BUILT("PlayerSkillMgr.MpLowTip"); }
bool PlayerSkillMgr::ChangeSkillByActionName(const std::string&, int32_t, int32_t) {
  NOT_BUILT("PlayerSkillMgr.ChangeSkillByActionName");
  return {};
}
bool PlayerSkillMgr::FindSkillAndChainByActionName(const std::string&, Ptr<PlayerSkillChain>&,
    Ref<PlayerSkill>&) const {
  NOT_BUILT("PlayerSkillMgr.FindSkillAndChainByActionName");
  return {};
}
Ref<PlayerSkill> PlayerSkillMgr::FindSkillByActionName(const std::string&) const {
  NOT_BUILT("PlayerSkillMgr.FindSkillByActionName");
  return {};
}
Ref<PlayerSkill> PlayerSkillMgr::FindSkillBySkillAttr(int32_t, int32_t) const {
  NOT_BUILT("PlayerSkillMgr.FindSkillBySkillAttr");
  return {};
}
Ref<PlayerSkill> PlayerSkillMgr::FindSkillBySkillId(int32_t) const {
  NOT_BUILT("PlayerSkillMgr.FindSkillBySkillId");
  return {};
}
void PlayerSkillMgr::SetChainCD(int32_t, Fp, Fp) { NOT_BUILT("PlayerSkillMgr.SetChainCD"); }
void PlayerSkillMgr::SetMute(int32_t, Fp) { NOT_BUILT("PlayerSkillMgr.SetMute"); }
void PlayerSkillMgr::ResetChain(int32_t, Fp) { NOT_BUILT("PlayerSkillMgr.ResetChain"); }
void PlayerSkillMgr::ForceChangeLastSkill(Ptr<PlayerSkillChain>, const Ref<PlayerSkill>&) {
  NOT_BUILT("PlayerSkillMgr.ForceChangeLastSkill");
}
PlayerSkillChain& PlayerSkillMgr::ChainOf(int32_t) { ThrowNotBuilt("PlayerSkillMgr.ChainOf"); }
void PlayerSkillMgr::BuildCommonChain(const Rows&, int32_t) { NOT_BUILT("PlayerSkillMgr.BuildCommonChain"); }
bool PlayerSkillMgr::MeetsRequirements(SkillActivateFixedPointWrap&) const {
  NOT_BUILT("PlayerSkillMgr.MeetsRequirements");
  return {};
}
void PlayerSkillMgr::PostProcess(const Ref<PlayerSkill>&, const Ref<PlayerSkill>&, Ptr<PlayerSkillChain>) {
  NOT_BUILT("PlayerSkillMgr.PostProcess");
}
void PlayerSkillMgr::ApplySkill(PlayerSkill&) { NOT_BUILT("PlayerSkillMgr.ApplySkill"); }
void PlayerSkillMgr::TellTriggers(const Ref<PlayerSkill>&, const Ref<PlayerSkill>&) {
  NOT_BUILT("PlayerSkillMgr.TellTriggers");
}
void PlayerSkillMgr::UpdateMpTip(float) { NOT_BUILT("PlayerSkillMgr.UpdateMpTip"); }

}  // namespace zarn
