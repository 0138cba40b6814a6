/*
 * Decides when the skills of one group may start and tracks the one that runs. DoUpdate moves the
 * clocks; DoUpdateAndCheckInputSucc then looks at the command, and FindCandidate picks a skill
 * that follows the running one or may begin anew. Both ways to start, by command and by
 * StartSkill, end in StartSkillImpl, which makes the chain active and hands the skill to the
 * manager. An active skill that times out puts the chain into cooldown, from which it returns to
 * idle.
 */
#include "app/battle/player/player_skill_chain.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_skill_utility.h"
#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

bool Follows(const PlayerSkill& skill, int32_t order) {
  for (const int32_t previous : skill.SkillActivate->PreSkillOrder()) {
    if (previous == order) return true;
  }
  return false;
}

// Some skills aren't even considered while their action would be refused.
bool IsActionReady(const PlayerSkill& skill, const PlayerObj& player) {
  const SkillActivateFixedPointWrap& row = *skill.SkillActivate;
  // Tested during the search as well as before the start, so that a refused skill makes room for
  // the next one in the list instead of ending the search.
  return row.PrecheckActionCd() != 1 || row.Action().empty() || player.ActionMgr->CheckCanChangeToAction(row.Action());
}

std::string TextOf(const Ref<PlayerSkill>& skill) { return skill ? skill->ToString() : std::string(); }

}  // namespace

Ptr<PlayerObj> PlayerSkillChain::Player() const { return Owner->Owner; }

void PlayerSkillChain::Init(Ptr<PlayerSkillMgr> owner, const List<Ref<PlayerSkill>>& skills, int32_t group) {
  Owner = owner;
  SkillList = skills;
  SkillType = group;
  m_Input = InputCmd::None;
  for (const Ref<PlayerSkill>& skill : SkillList) {
    skill->Owner = this;
    if (skill->Input != InputCmd::None) m_Input = skill->Input;
  }
  // Cur, LastSkill and CastTimes are left alone, so a skill that runs during a rebuild keeps its
  // clock and its followers can still be found by its order.
  CoolDownRemain = MuteRemain = LastMuteMax = {};
  MuteBy = 0;
  Status = SkillList.empty() ? ChainStatus::inactive : ChainStatus::idle;
  PredictNext();
}

// ---- The frame

void PlayerSkillChain::DoUpdate(Fp dt) {
  // Stands before the test for an empty list, so a mute runs out there too.
  MuteRemain = MathFp::max(Fp::FastSub(MuteRemain, dt), Fp::Zero);
  if (SkillList.empty()) return;
  Cur.Update(dt);
  LastSkill.Update(dt);
  switch (Status) {
    case ChainStatus::cd:
      CoolDownRemain = Fp::FastSub(CoolDownRemain, dt);
      if (CoolDownRemain > Fp::Zero) break;
      CoolDownRemain = {};
      Status = ChainStatus::idle;
      Owner->NotifySkillCDZero(this);
      break;
    case ChainStatus::active: {
      if (!Cur.IsTimeOut()) break;
      const Ref<PlayerSkill> ended = Cur.Skill;
      ClearCurSkill();
      Status = ChainStatus::cd;
      // The status is set by hand: with an added cooldown of 0, the chain stays in cd until the
      // next DoUpdate, which makes it idle and calls NotifySkillCDZero. Letting SetCoolDown choose
      // would turn it idle at once, without that call.
      SetCoolDown(ended->SkillActivate->TimeoutAddcd(), false);
      Owner->NotifySkillTimeOutReset(this, ended);
      break;
    }
    case ChainStatus::idle:
      CoolDownRemain = {};
      if (Cur.IsTimeOut()) ClearCurSkill();  // it was built anew in the middle of a skill
      break;
    case ChainStatus::inactive: break;
  }
}

bool PlayerSkillChain::DoUpdateAndCheckInputSucc(Fp) {
  // An active chain isn't blocked: once the running skill's fixed duration is over, a follower may
  // start before the time-out.
  const bool isBlocked = Status == ChainStatus::cd || Status == ChainStatus::inactive || MuteRemain > Fp::Zero;
  if (isBlocked || !Cur.IsFixDurComplete()) return false;
  const Ptr<PlayerObj> player = Player();
  if (!player->Input || !player->Input->GetCmdStatus(m_Input)) return false;
  return FindAndStartSkillFromMidByOrder(-1);
}

bool PlayerSkillChain::FindAndStartSkillFromMidByOrder(int32_t startOrder) {
  const Ptr<PlayerObj> player = Player();
  const Ref<PlayerSkill> skill = FindCandidate(startOrder);
  if (!skill || !player->Input) return false;
  const Ptr<InputCmdState> state = player->Input->GetCmdStatus(skill->Input);
  if (!state) return false;
  const Fp2 dir = state->CurDir;
  if (player->BuffMgr && player->BuffMgr->BuffAttr.LockInputCmd.Contains(skill->Input)) return false;
  if (!IsPressedInTime(*skill, *state)) return false;
  if (!player->ActionMgr->CheckCanChangeToAction(skill->SkillActivate->Action())) return false;
  // Last of the checks, because the pre-call runs a script that can refuse the skill; a start that
  // fails an earlier test sets off no script.
  return Owner->SkillChangePreCall(skill, this) && StartSkillImpl(skill, dir);
}

// What follows the running skill, else what may start anew.
Ref<PlayerSkill> PlayerSkillChain::FindCandidate(int32_t lowestOrder) const {
  const Ptr<PlayerObj> player = Player();
  const auto canCast = [&](const Ref<PlayerSkill>& skill) {
    const SkillActivateFixedPointWrap& row = *skill->SkillActivate;
    return row.Order() >= lowestOrder && skill->Input != InputCmd::None &&
           PlayerSkillUtility::CheckSkillCanCast(skill, player, true, true, true) && IsActionReady(*skill, *player) &&
           PlayerSkillUtility::CheckPlayerSkillInputDir(player, static_cast<SkillInputDirType>(row.InputDir()));
  };
  const int32_t running = Cur.Order();
  // With order 1 running, the first castable skill that names 1 among its predecessors wins over a
  // starting skill. If none can be cast, the sequence may begin anew.
  if (running >= 0) {
    const auto next = FindSkill([&](const auto& skill) { return Follows(*skill, running) && canCast(skill); });
    if (next) return next;
  }
  return FindSkill([&](const auto& skill) { return skill->IsStartingSkill() && canCast(skill); });
}

bool PlayerSkillChain::IsPressedInTime(const PlayerSkill& skill, const InputCmdState& state) const {
  const SkillActivateFixedPointWrap& row = *skill.SkillActivate;
  const Fp age = Player()->Input->GetTimeEllaps(state.LastPressTimeStamp);
  // A long press needs the command still held and an age within both bounds, ends included. With
  // bounds 0.3 and 0.6, a press aged 0.2 must wait, 0.45 starts the skill and 0.7 is too late.
  if (row.UseLongPress()) return state.Pressing && age >= row.LongPressStart() && age <= row.LongPressEnd();
  const Fp window = row.Preinputtime() > Fp::Zero ? row.Preinputtime() : ActorDefine::DefaultInputStickyTime;
  return age <= window;
}

bool PlayerSkillChain::StartSkill(Ptr<PlayerSkill> skNew, int32_t skcheck) {
  FSP_TRACK(416, SkillType, skcheck);
  using enum ActionSwitchSkillCheck;
  const auto checks = static_cast<ActionSwitchSkillCheck>(skcheck);
  const Ptr<PlayerObj> player = Player();
  // With None just the action check and the pre-call remain. The status and the running skill
  // aren't consulted, so a start may replace a skill that is still active.
  if (checks != None) {
    const bool canCast = PlayerSkillUtility::CheckSkillCanCast(skNew, player, Has(checks, ActiveState),
                                                               Has(checks, GroundState), Has(checks, MP));
    const bool isCooling = CoolDownRemain > Fp::Zero || MuteRemain > Fp::Zero;
    if (!canCast || (Has(checks, CD) && isCooling)) return false;
  }
  // From here on the skill is held by a reference of its own, whatever the script of the pre-call
  // does to the chain's list.
  const Ref<PlayerSkill> skill(skNew);
  if (!player->ActionMgr->CheckCanChangeToAction(skill->SkillActivate->Action())) return false;
  return Owner->SkillChangePreCall(skill, this) && StartSkillImpl(skill, {});
}

bool PlayerSkillChain::StartSkillImpl(const Ref<PlayerSkill>& skill, Fp2 dir) {
  if (!skill->SkillActivate) return false;
  const Ref<PlayerSkillChain> self(this);  // a trigger of the skill may have all chains built anew
  // Clocks and status are set before the manager acts, so the triggers and scripts it sets off see
  // the chain as active with the new skill.
  Cur.StartSkill(skill);
  LastSkill.StartSkill(skill);
  Status = ChainStatus::active;
  // DoUpdate lowers this only in status cd, so it stands still while the skill is active, and a
  // time-out replaces it.
  SetCoolDown(skill->SkillActivate->ActdurStrict(), false);
  Owner->SkillStartImplement(skill, dir, this);
  PredictNext();
  ++CastTimes;
  return true;
}

// ---- Cooldown and mute

void PlayerSkillChain::SetCoolDown(Fp f, bool autoProcStateChange) {
  FSP_TRACK(417, SkillType, f);
  CoolDownRemain = CoolDownTotal = f;
  // Without the state change only the two numbers are written. With it, 2 clears the running skill
  // and puts the chain into cd; 0 clears it and makes the chain idle.
  if (!autoProcStateChange) return;
  Cur.Reset();
  Status = f > Fp::Zero ? ChainStatus::cd : ChainStatus::idle;
}

void PlayerSkillChain::ChangeCoolDownBy(Fp f) {
  // A positive amount shortens the wait: 5 less 2 leaves 3. A result of zero or less ends at the
  // next DoUpdate, which also gives the notice.
  if (Status == ChainStatus::cd) CoolDownRemain -= f;
}

void PlayerSkillChain::SetMute(int32_t muteBy, Fp muteTime) {
  FSP_TRACK(418, SkillType, muteBy, muteTime);
  MuteBy = muteBy;
  // A new mute replaces the old one, even if it is shorter.
  LastMuteMax = MuteRemain = muteTime;
}

void PlayerSkillChain::Reset() {
  FSP_TRACK(419, SkillType);
  Cur.Reset();
  LastSkill.Reset();
  CoolDownRemain = MuteRemain = {};
  MuteBy = 0;
  Status = ChainStatus::idle;
  PredictNext();
}

void PlayerSkillChain::ClearCurSkill() {
  Cur.Reset();
  PredictNext();
}

// ---- Looking

template <class Test> Ref<PlayerSkill> PlayerSkillChain::FindSkill(const Test& test) const {
  for (const Ref<PlayerSkill>& skill : SkillList) {
    // The first match wins, so the order of SkillList is the priority.
    if (test(skill)) return skill;
  }
  return {};
}

Ref<PlayerSkill> PlayerSkillChain::operator[](int32_t index) const {
  return index >= 0 && index < Count() ? SkillList[static_cast<size_t>(index)] : Ref<PlayerSkill>();
}

Ref<PlayerSkill> PlayerSkillChain::FindByActionName(const std::string& name) const {
  return FindSkill([&](const auto& skill) { return skill->SkillActivate->Action() == name; });
}

void PlayerSkillChain::PredictNext() {
  // Without a running skill the order is -1; unless a skill names that as predecessor, a starting
  // skill is predicted.
  NextSkillPredict = FindByPreSkillOrder(Cur.Order());
  if (!NextSkillPredict) NextSkillPredict = FindAStartingSkillForPredict();
}

Ref<PlayerSkill> PlayerSkillChain::FindByPreSkillOrder(int32_t order) const {
  if (order == 0) return FindAStartingSkillForPredict();
  return FindSkill([&](const auto& skill) { return Follows(*skill, order); });
}

Ref<PlayerSkill> PlayerSkillChain::FindAStartingSkillForPredict() const {
  return FindSkill([](const auto& skill) { return skill->SkillActivate->UiSkip() == 0 && skill->IsStartingSkill(); });
}

Ref<PlayerSkill> PlayerSkillChain::PredictNextSkillByInputDir(Vector2 inputDir, int32_t reqTriggerId,
                                                              bool ignoreOrder) const {
  const auto isMeant = [&](const Ref<PlayerSkill>& skill) {
    const SkillActivateFixedPointWrap& row = *skill->SkillActivate;
    const auto required = row.ReqTriggerId();
    // Zero asks for skills without a requirement. Otherwise the first required id alone counts: a
    // list of 12 and 15 matches 12 but not 15.
    const bool isRequired = reqTriggerId == 0 ? required.Count() == 0 : required.Count() > 0 && required[0] == reqTriggerId;
    return row.UiSkipMobile() == 0 && (skill->Input == InputCmd::None || skill->Input == m_Input) && isRequired &&
           PlayerSkillUtility::StrictMatchPlayerSkillInputDir(Player(), inputDir,
                                                              static_cast<SkillInputDirType>(row.InputDir()));
  };
  const int32_t order = ignoreOrder ? 0 : Cur.Order();
  if (order >= 1) {
    const auto next = FindSkill([&](const auto& skill) { return isMeant(skill) && Follows(*skill, order); });
    if (next) return next;
  }
  return FindSkill([&](const auto& skill) { return isMeant(skill) && skill->IsStartingSkill(); });
}

void PlayerSkillChain::CheckTipMpNotEnough() {
  if (!NextSkillPredict || MuteRemain > Fp::Zero || !Player()->Input) return;
  const Ptr<InputCmdState> state = Player()->Input->GetCmdStatus(NextSkillPredict->Input);
  if (!state || !state->Pressing) return;
  const Fp age = Player()->Input->GetTimeEllaps(state->LastPressTimeStamp);
  if (static_cast<float>(age) > Owner->MpLowTipDelayMax) return;
  bool isActive = false, isOnGround = false, hasMp = false;
  PlayerSkillUtility::GetSkillCastRequires(NextSkillPredict, Player(), isActive, isOnGround, hasMp);
  if (!hasMp) Owner->MpLowTip(NextSkillPredict->SkillType());
}

std::string PlayerSkillChain::ToString() const {
  return Format("skc[{0}]:{1},{2},time={3},cd={4}/{5},mute={6}/{7},muteBy:{8}, next:{9}", SkillType, Status,
                TextOf(Cur.Skill), Cur.TimeEllaps, CoolDownRemain, CoolDownTotal, MuteRemain, LastMuteMax, MuteBy,
                TextOf(NextSkillPredict));
}

}  // namespace zarn
