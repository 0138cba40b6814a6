/*
 * Owns the chains, one to a skill group, and carries a started skill through to its effects on the
 * player. Chains are filled from the hero's table rows or from a teacher's, with requirements
 * checked against the passives in TriggerMgr. DoUpdate rebuilds them if asked, runs the clocks,
 * then lets commands start skills. A chain that starts one calls SkillChangePreCall, then
 * SkillStartImplement, which turns the player, changes the action and leaves costs, buffs, bullet
 * and mutes to PostProcess. LastSkill links this to NotifyActionChanged, which ends the skill when
 * the player falls into an idle or passive action.
 */
#include "app/battle/player/player_skill_mgr.h"

#include <algorithm>
#include <unordered_set>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/played_here.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "config/xlsx_fixed_point/skill_from_teacher.h"
#include "engine/core/format.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Made from the table of skills. The others are those of teachers.
constexpr PlayerSkillGroup commonGroups[] = {
    PlayerSkillGroup::Attack,    PlayerSkillGroup::Skill1,     PlayerSkillGroup::Ultra,
    PlayerSkillGroup::AttackAir, PlayerSkillGroup::Dash,       PlayerSkillGroup::DashAttack,
    PlayerSkillGroup::Jump,      PlayerSkillGroup::LongAttack, PlayerSkillGroup::Summon,
};

bool IsTeacherGroup(int32_t group) {
  return group == static_cast<int32_t>(PlayerSkillGroup::CustomUse1) ||
         group == static_cast<int32_t>(PlayerSkillGroup::CustomUse2);
}

// The passive that has brought a skill: 0 for those that need none.
int32_t SourceOf(SkillActivateFixedPointWrap& row, const PlayerObj& player) {
  for (const int32_t id : row.ReqTriggerId()) {
    // An id covers ten triggers: 123 is met by one from 1230 to 1239. The first one found is the
    // source.
    if (const auto passive = player.TriggerMgr->FindTriggerByIdxRange(id * 10, id * 10 + 9, true, false))
      return passive->Id();
  }
  return 0;
}

}  // namespace

PlayerSkillMgr::PlayerSkillMgr(Ptr<PlayerObj> owner) : Owner(owner) {}
PlayerSkillMgr::~PlayerSkillMgr() = default;

void PlayerSkillMgr::Clear() {
  SkillCastSessionIdIncremented = 0;
  LastSkill = nullptr;
  LastSkillChain = nullptr;
  ShouldRebuildSkillChains = false;
  m_SkChains = {};
}

void PlayerSkillMgr::Release() {
  // With Owner gone, methods that reach through it, such as DoUpdate, must not be called again.
  Owner = nullptr;
  Clear();
}

// ---- Building

void PlayerSkillMgr::InitSkills() {
  FSP_TRACK(420);
  const List<Ref<SkillActivateFixedPointWrap>> rows = RowsOfHero();
  const bool isArena = PvpDefine::IsPVPGameMode() || PvpDefine::IsPVPWaitMode();
  // Chains outside commonGroups aren't touched, so teachers' skills outlast a rebuild.
  for (const PlayerSkillGroup group : commonGroups) {
    if (group != PlayerSkillGroup::Summon || !isArena) InitCommonChain(static_cast<int32_t>(group), rows);
  }
  ShouldRebuildSkillChains = false;
}

void PlayerSkillMgr::InitOneCommonSkillChain(int32_t group) {
  InitCommonChain(group, RowsOfHero());
  ShouldRebuildSkillChains = false;
}

List<Ref<SkillActivateFixedPointWrap>> PlayerSkillMgr::RowsOfHero() const {
  List<Ref<SkillActivateFixedPointWrap>> rows;
  for (const Ref<SkillActivateFixedPointWrap>& row : XlsxFixedPoint::Xlsx::SkillActivateFixedPoint()) {
    if (static_cast<int32_t>(row->ActorId()) == Owner->BaseID()) rows.push_back(row);
  }
  return rows;
}

// Of two rows with the same order the later one counts.
void PlayerSkillMgr::InitCommonChain(int32_t group, const List<Ref<SkillActivateFixedPointWrap>>& rowsOfHero) {
  List<Ref<PlayerSkill>> skills;
  std::unordered_set<int32_t> orders;
  // Walks backwards so that the later row takes the order first. Orders 1, 2, 2 give the last row
  // and then the first; reversing restores 1, 2. A row whose requirements aren't met takes no
  // order, so an earlier row with the same order can step in.
  for (size_t i = rowsOfHero.size(); i-- > 0;) {
    const Ref<SkillActivateFixedPointWrap>& row = rowsOfHero[i];
    if (row->Group() != group || orders.contains(row->Order()) || !MeetsRequirements(*row)) continue;
    orders.insert(row->Order());
    // Order 0 leaves these skills without an Attr, unlike those of teachers.
    skills.push_back(MakeRef<PlayerSkill>(row, 0, Fp::One, Fp::One));
    skills.back()->SourceTriggerId = SourceOf(*row, *Owner);
  }
  std::ranges::reverse(skills);
  ChainOf(group).Init(this, skills, group);
}

// Some skills need potentials.
bool PlayerSkillMgr::MeetsRequirements(SkillActivateFixedPointWrap& row) const {
  for (const int32_t id : row.ReqTriggerId()) {
    if (!Owner->TriggerMgr->FindTriggerByIdxRange(id * 10, id * 10 + 9, true, false)) return false;
  }
  return true;
}

PlayerSkillChain& PlayerSkillMgr::ChainOf(int32_t group) {
  // Made at the first use and kept until Clear, so a rebuild fills the same object and pointers to
  // the chain stay good.
  Ref<PlayerSkillChain>& chain = At(m_SkChains, static_cast<size_t>(group));
  if (!chain) chain = MakeRef<PlayerSkillChain>();
  return *chain;
}

void PlayerSkillMgr::InitTeacherSkillChain(int32_t actorId, int32_t skillId, int32_t group, float attrLv,
                                           float teacherDamMul) {
  InitTeacherSkillChainFp(actorId, skillId, group, PvpDefine::GetFpJs(attrLv), PvpDefine::GetFpJs(teacherDamMul));
}

void PlayerSkillMgr::InitTeacherSkillChainFp(int32_t actorId, int32_t skillId, int32_t group, Fp attrLv, Fp teacherDamMul) {
  PlayerSkillChain& chain = ChainOf(group);
  List<Ref<PlayerSkill>> skills;
  bool isFirst = skillId != 0;
  for (const Ref<SkillFromTeacherFixedPointWrap>& row : XlsxFixedPoint::Xlsx::SkillFromTeacherFixedPoint().All()) {
    // With skillId 0 no row passes, and Init at the end leaves the chain empty and inactive.
    if (skillId == 0 || static_cast<int32_t>(row->TeacherSkillId()) != skillId) continue;
    // The exchange stands first so that the first matching row uses up the flag, whatever the
    // other tests say; later rows can't overwrite the recovery.
    if (std::exchange(isFirst, false) && PvpDefine::IsPVPGameMode() && IsTeacherGroup(group)) {
      Owner->Attr->MPRecoverOverride[static_cast<size_t>(group)] = row->MpRecover();
    }
    const auto conf = PlayerSkillUtility::TeacherSkillToSkillActivate(actorId, row, group);
    if (!MeetsRequirements(*conf)) continue;
    skills.push_back(MakeRef<PlayerSkill>(conf, conf->Order(), attrLv, teacherDamMul));
    skills.back()->SkillId = skillId;
  }
  if (!skills.empty()) {
    constexpr Fp full = 100;
    Owner->Attr->ChangeMPBy(full, PlayerSkillUtility::GetSkillFirstMpSlot(skills[0]->SkillActivate));
  }
  chain.Init(this, skills, group);
}

// ---- The frame

// Whatever starts may have the chains built anew.
template <class Act> void PlayerSkillMgr::ForEachChain(const Act& act) {
  for (size_t i = 0; i < m_SkChains.size(); ++i) {
    // The copy keeps the chain alive while act runs, even if the entry is replaced meanwhile; the
    // index survives where an iterator might not.
    const Ref<PlayerSkillChain> chain = m_SkChains[i];
    if (chain) act(*chain);
  }
}

void PlayerSkillMgr::DoUpdate(Fp dt) {
  if (ShouldRebuildSkillChains) InitSkills();
  // The clocks of all chains run before a skill can start by command. In a single pass, a mute set
  // by an earlier chain on a later one would lose dt in the same frame.
  ForEachChain([&](PlayerSkillChain& chain) { chain.DoUpdate(dt); });
  // Cooldowns and mutes have run by now, so death, stun and locks stop new skills but not the
  // clocks.
  if (Owner->Attr->IsHPZero()) return;
  if (Owner->BuffMgr && (Owner->BuffMgr->BuffAttr.Stun || Owner->BuffMgr->BuffAttr.LockInputAttack)) return;
  ForEachChain([&](PlayerSkillChain& chain) { chain.DoUpdateAndCheckInputSucc(dt); });
  if (!PvpDefine::IsOnlineMode() && IsPlayedHere(*Owner)) UpdateMpTip(static_cast<float>(dt));
}

void PlayerSkillMgr::MpLowTip(int32_t group) {
  m_MpLowTipGroup = static_cast<PlayerSkillGroup>(group);
  // Each call starts the wait afresh, so it counts from the last frame in which a chain reported
  // the lack.
  m_MpLowTipDelayRemain = MpLowTipDelayMax;
}

// A press that was meant for something else shows no tip: it waits until that would have begun.
void PlayerSkillMgr::UpdateMpTip(float dt) {
  ForEachChain([](PlayerSkillChain& chain) { chain.CheckTipMpNotEnough(); });
  if (m_MpLowTipGroup == PlayerSkillGroup::None) return;
  m_MpLowTipDelayRemain -= dt;
  const Ptr<InputCmdState> state = Owner->Input ? Owner->Input->GetCmdStatus(InputCmd::Skill) : nullptr;
  if (m_MpLowTipDelayRemain > 0 || !state) return;
  const float age = static_cast<float>(Owner->Input->GetTimeEllaps(state->LastPressTimeStamp));
  const bool isHeld = state->Pressing && age > MpLowTipDelayMax - dt;
  const float inAction = static_cast<float>(Owner->ActionMgr->ActionRunner.CurrentTime());
  // The tip needs an action older than the wait plus a frame, which means nothing new has begun
  // meanwhile. With a wait of 0.2 and dt 0.03 the action must have run for more than 0.23. A
  // command still held for about the whole wait suppresses the tip.
  if (!isHeld && inAction > MpLowTipDelayMax + dt) {
    PlayerSkillUtility::TipSkillMpNotEnough(Owner, static_cast<int32_t>(m_MpLowTipGroup));
  }
  // Cleared whether or not the tip was shown, so one wait gives at most one tip.
  m_MpLowTipGroup = PlayerSkillGroup::None;
}

// ---- A skill starts

bool PlayerSkillMgr::SkillChangePreCall(Ptr<PlayerSkill> skill, Ptr<PlayerSkillChain> chain) {
  if (!skill || !chain || skill->SkillActivate->PreScriptCall().empty() || !Owner->ScriptMgr) return true;
  const SkillActivateFixedPointWrap& row = *skill->SkillActivate;
  return Owner->ScriptMgr->CallWithParams(row.PreScriptCall(), row.PreScriptCallParams(), skill) != 0;
}

void PlayerSkillMgr::SkillStartImplement(const Ref<PlayerSkill>& skill, Fp2 dir, Ptr<PlayerSkillChain> chain) {
  FSP_TRACK(421, skill->SkillId, dir);
  if (Owner->Logger) Owner->Logger->Log("Skill", "Start " + skill->ToString());
  // Kept for the exit triggers. LastSkill already names the new skill when ChangeAction runs, so a
  // NotifyActionChanged that came from there wouldn't end the old one a second time.
  const Ref<PlayerSkill> previous = LastSkill;
  LastSkill = skill;
  LastSkillChain = chain;

  const SkillActivateFixedPointWrap& row = *skill->SkillActivate;
  if (row.AutoTurn() == 1) {
    const Fp turn = row.TurnToDrag() ? dir.x : Fp();
    // A drag of -0.4 turns the player to -1. A drag near zero, or a start through StartSkill,
    // which passes no direction, leaves the turn to the input.
    if (Fp::Abs(turn) < Fp::Point001) Owner->ActionMgr->SetActorDirByInputDir({});
    else Owner->SetDirFp(MathFp::sign(turn));
  }
  if (!row.Action().empty()) Owner->ActionMgr->ChangeAction(row.Action());
  PostProcess(previous, skill, chain);
}

// Serves the start and the end of a skill: at the end skillNew and chain are null, so nothing is
// counted or paid and just the old skill's exit triggers are told.
void PlayerSkillMgr::PostProcess(const Ref<PlayerSkill>& skillOld, const Ref<PlayerSkill>& skillNew,
                                 Ptr<PlayerSkillChain> chain) {
  if (chain) ++SkillCastSessionIdIncremented;
  if (skillNew) ApplySkill(*skillNew);
  if (Owner->TriggerMgr) TellTriggers(skillOld, skillNew);
  if (!skillNew) return;
  const SkillActivateFixedPointWrap& row = *skillNew->SkillActivate;
  if (!row.StartScriptCall().empty() && Owner->ScriptMgr) {
    Owner->ScriptMgr->CallWithParams(row.StartScriptCall(), row.StartScriptCallParams(), skillNew);
  }
  if (row.StartTrigger().Count() > 0 && Owner->Statistics) Owner->Statistics->OnSkillStart(chain);
}

void PlayerSkillMgr::ApplySkill(PlayerSkill& skill) {
  const SkillActivateFixedPointWrap& row = *skill.SkillActivate;
  for (const PlayerSkillMpSlotCache& mp : skill.MpLimitCaches) {
    // A cost is skipped when MP is already under its bound: with a change of -30 and a bound of
    // 20, 15 MP stays untouched. Gains aren't held back by the bound here.
    const bool isBelowBound = mp.MpChange < Fp::Zero && Owner->Attr->GetMP(mp.Slot) < mp.MpChangeLowbound;
    if (mp.MpChange == Fp::Zero || isBelowBound) continue;
    Owner->Attr->ChangeMPWithLowerBound(mp.MpChange, mp.Slot, mp.MpChangeLowbound);
  }
  for (const std::string& text : row.BuffList()) {
    BuffStartParam buff;
    buff.ParseBriefString(text);
    buff.Caster = Owner;
    Owner->BuffMgr->AddBuff(buff);
  }
  if (row.BulletId() > 0 && BattleBase::Cur && BattleBase::Cur->BulletMgr) {
    BattleBase::Cur->BulletMgr->CreateBulletByParams(Owner, row.BulletId(), Owner->PositionFp(), {Owner->DirFp(), {}}, 1,
                                                     row.BulletAction(), skill.SkillActivate, {});
  }
  for (int32_t group = 0; group < ChainCount; ++group) {
    const Ptr<PlayerSkillChain> muted = (*this)[group];
    const Fp time = skill.GetMuteTime(group);
    // The mute names the group of the started skill as its cause; that group's own chain is muted
    // too if the list gives it a time.
    if (muted && time > Fp::Zero) muted->SetMute(row.Group(), time);
  }
}

void PlayerSkillMgr::TellTriggers(const Ref<PlayerSkill>& skillOld, const Ref<PlayerSkill>& skillNew) {
  if (skillOld) {
    for (const std::string& name : skillOld->SkillActivate->ExitTrigger()) {
      if (!name.empty()) Owner->TriggerMgr->TriggerSkillExit(name);
    }
  }
  if (!skillNew) return;
  for (const std::string& name : skillNew->SkillActivate->StartTrigger()) {
    if (!name.empty()) Owner->TriggerMgr->TriggerSkillStart(name);
  }
}

// ---- What happens to the player

void PlayerSkillMgr::NotifyActionChanged(Ptr<GameActionLogic>, Ptr<GameActionLogic> actionCur) {
  if (!LastSkill || !actionCur) return;
  const ActionType type = actionCur->ActionType;
  // A change to another skill's action ends nothing here; SkillStartImplement tells the old
  // skill's exit triggers itself.
  if (!ActorDefine::IsIdleState(type) && !ActorDefine::IsPassiveState(type)) return;
  if (Owner->Logger) {
    Owner->Logger->Log("Skill", Format("ActionChanged To: {0}, exit {1}", actionCur->Name, LastSkill->ToString()));
  }
  // Emptied before PostProcess, so a skill that an exit trigger starts can set LastSkill without
  // having it wiped afterwards.
  const Ref<PlayerSkill> ended = std::exchange(LastSkill, nullptr);
  LastSkillChain = nullptr;
  PostProcess(ended, nullptr, nullptr);
}

void PlayerSkillMgr::NotifyBehit(Ptr<ActorHitResult> hitResult) {
  const bool isThrown = ActorDefine::IsPassiveState(Owner->ActionMgr->CurrentActionType());
  if (hitResult->BeHitType != BattleActorBehitType::NormalHit || !isThrown) return;
  ForEachChain([](PlayerSkillChain& chain) {
    // Reset drops the cooldown and mute as well, so these chains are idle at once.
    if (chain.Count() > 0 && chain.Status == PlayerSkillChain::ChainStatus::active) chain.Reset();
  });
}

// ---- Commands and look-ups

Ptr<PlayerSkillChain> PlayerSkillMgr::operator[](int32_t group) const {
  return group >= 0 && group < ChainCount ? Ptr<PlayerSkillChain>(m_SkChains[static_cast<size_t>(group)]) : nullptr;
}

bool PlayerSkillMgr::ChangeSkillByActionName(const std::string& actionName, int32_t skGroupReq, int32_t skcheck) {
  if (actionName.empty()) return false;
  Ptr<PlayerSkillChain> chain = (*this)[skGroupReq];
  Ref<PlayerSkill> skill;
  // Group 0 searches all chains and takes the one that holds the match; another group is searched
  // alone.
  if (skGroupReq == 0) FindSkillAndChainByActionName(actionName, chain, skill);
  else if (chain) skill = chain->FindByActionName(actionName);
  if (!skill) return false;
  if (Owner->Logger) {
    Owner->Logger->Log("Skill", Format("Start {0} by ActionName {1} ", skill->ToString(), actionName));
  }
  return chain->StartSkill(skill, skcheck);
}

template <class Test> Ref<PlayerSkill> PlayerSkillMgr::FindSkill(const Test& test) const {
  for (const Ref<PlayerSkillChain>& chain : m_SkChains) {
    if (!chain) continue;
    for (const Ref<PlayerSkill>& skill : chain->SkillList) {
      if (test(*skill)) return skill;
    }
  }
  return {};
}

bool PlayerSkillMgr::FindSkillAndChainByActionName(const std::string& actionName, Ptr<PlayerSkillChain>& chain,
                                                   Ref<PlayerSkill>& skill) const {
  skill = FindSkillByActionName(actionName);
  chain = skill ? skill->Owner : nullptr;
  return static_cast<bool>(skill);
}

Ref<PlayerSkill> PlayerSkillMgr::FindSkillByActionName(const std::string& actionName) const {
  return FindSkill([&](const PlayerSkill& skill) { return skill.SkillActivate->Action() == actionName; });
}

Ref<PlayerSkill> PlayerSkillMgr::FindSkillBySkillAttr(int32_t actorId, int32_t order) const {
  return FindSkill([&](const PlayerSkill& skill) {
    // Skills without an Attr, such as those of the common groups, can't match.
    return skill.Attr && static_cast<int32_t>(skill.Attr->ActorId()) == actorId && skill.Attr->Order() == order;
  });
}

Ref<PlayerSkill> PlayerSkillMgr::FindSkillBySkillId(int32_t skillId) const {
  return FindSkill([&](const PlayerSkill& skill) { return skill.SkillId == skillId; });
}

void PlayerSkillMgr::SetChainCD(int32_t group, Fp cd, Fp) {
  if (const Ptr<PlayerSkillChain> chain = (*this)[group]) chain->SetCoolDown(cd, true);
}

void PlayerSkillMgr::SetMute(int32_t group, Fp mute) {
  if (const Ptr<PlayerSkillChain> chain = (*this)[group]) chain->SetMute(0, mute);
}

void PlayerSkillMgr::ResetChain(int32_t group, Fp cd) {
  FSP_TRACK(422, group, cd);
  const Ptr<PlayerSkillChain> chain = (*this)[group];
  if (!chain) return;
  chain->Reset();
  // Comes after Reset, which would wipe it. With cd 3 the chain ends in status cd, with 0 it stays
  // idle.
  chain->SetCoolDown(cd, true);
}

// Skips PostProcess, so nothing is paid and no trigger fires now. The exit triggers of the skill
// put here are told when the next skill starts or the player turns idle or passive.
void PlayerSkillMgr::ForceChangeLastSkill(Ptr<PlayerSkillChain> chain, const Ref<PlayerSkill>& skill) {
  LastSkillChain = chain;
  LastSkill = skill;
}

}  // namespace zarn
