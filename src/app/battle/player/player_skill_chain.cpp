#include "app/battle/player/player_skill_chain.h"

#include "app/battle/not_built.h"

namespace zarn {

void PlayerSkillChain::Init(Ptr<PlayerSkillMgr>, const List<Ref<PlayerSkill>>&, int32_t) {
  NOT_BUILT("PlayerSkillChain.Init");
}
void PlayerSkillChain::DoUpdate(Fp) { NOT_BUILT("PlayerSkillChain.DoUpdate"); }
bool PlayerSkillChain::DoUpdateAndCheckInputSucc(Fp) {
  NOT_BUILT("PlayerSkillChain.DoUpdateAndCheckInputSucc");
  return {};
}
bool PlayerSkillChain::FindAndStartSkillFromMidByOrder(int32_t) {
  NOT_BUILT("PlayerSkillChain.FindAndStartSkillFromMidByOrder");
  return {};
}
bool PlayerSkillChain::StartSkill(Ptr<PlayerSkill>, int32_t) {
  NOT_BUILT("PlayerSkillChain.StartSkill");
  return {};
}
void PlayerSkillChain::SetCoolDown(Fp, bool) { NOT_BUILT("PlayerSkillChain.SetCoolDown"); }
void PlayerSkillChain::ChangeCoolDownBy(Fp) { NOT_BUILT("PlayerSkillChain.ChangeCoolDownBy"); }
void PlayerSkillChain::SetMute(int32_t, Fp) { NOT_BUILT("PlayerSkillChain.SetMute"); }
void PlayerSkillChain::Reset() { NOT_BUILT("PlayerSkillChain.Reset"); }
void PlayerSkillChain::ClearCurSkill() { NOT_BUILT("PlayerSkillChain.ClearCurSkill"); }
Ref<PlayerSkill> PlayerSkillChain::FindByActionName(const std::string&) const {
  NOT_BUILT("PlayerSkillChain.FindByActionName");
  return {};
}
Ref<PlayerSkill> PlayerSkillChain::FindByPreSkillOrder(int32_t) const {
  NOT_BUILT("PlayerSkillChain.FindByPreSkillOrder");
  return {};
}
Ref<PlayerSkill> PlayerSkillChain::FindAStartingSkillForPredict() const {
  NOT_BUILT("PlayerSkillChain.FindAStartingSkillForPredict");
  return {};
}
Ref<PlayerSkill> PlayerSkillChain::PredictNextSkillByInputDir(Vector2, int32_t, bool) const {
  NOT_BUILT("PlayerSkillChain.PredictNextSkillByInputDir");
  return {};
}
void PlayerSkillChain::CheckTipMpNotEnough() { NOT_BUILT("PlayerSkillChain.CheckTipMpNotEnough"); }
Ref<PlayerSkill> PlayerSkillChain::operator[](int32_t) const {
  NOT_BUILT("PlayerSkillChain.operator[]");
  return {};
}
std::string PlayerSkillChain::ToString() const {
  NOT_BUILT("PlayerSkillChain.ToString");
  return {};
}
Ptr<PlayerObj> PlayerSkillChain::Player() const {
  NOT_BUILT("PlayerSkillChain.Player");
  return {};
}
Ref<PlayerSkill> PlayerSkillChain::FindCandidate(int32_t) const {
  NOT_BUILT("PlayerSkillChain.FindCandidate");
  return {};
}
bool PlayerSkillChain::IsPressedInTime(const PlayerSkill&, const InputCmdState&) const {
  NOT_BUILT("PlayerSkillChain.IsPressedInTime");
  return {};
}
bool PlayerSkillChain::StartSkillImpl(const Ref<PlayerSkill>&, Fp2) {
  NOT_BUILT("PlayerSkillChain.StartSkillImpl");
  return {};
}
void PlayerSkillChain::PredictNext() { NOT_BUILT("PlayerSkillChain.PredictNext"); }

}  // namespace zarn
