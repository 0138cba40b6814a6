/*
 * Adds, merges, finds and removes the buffs of one actor. AddBuff first refuses or weakens a buff,
 * then merges it into the running one with the same id or starts another from the pool, and at
 * last refreshes attributes and removes what is now banned. Removal ends a buff but leaves it in
 * m_BuffList; DropDestroyed takes it out and gives it back to the pool, which is why the searches
 * by id and tag skip destroyed ones. m_AttrNeedRefresh and m_BuffChanged collect what is due, so
 * that a batch of removals needs one refresh.
 */
#include "app/battle/buff/buff_mgr.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_mgr_impl.h"
#include "app/battle/buff/buff_tags.h"
#include "app/battle/buff/ref_pool.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/overhead/damage_num_ui.h"
#include "app/battle/player/player_obj.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "math/support/online_hooks.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Shared by the managers of all actors.
RefPool<Buff> buffPool;

// The time at which the buff goes on, and the one at which it ends, when it is added once more.
struct NewTime {
  Fp now, end;
};

// Take a buff of 10 seconds that has run for 4 and has 6 left, added again with 5. RestartAsNewDur
// gives 0 and 5, KeepLonger 0 and 6, KeepTime 4 and 10, AddTime 4 and 15.
NewTime TimeAfterAdd(const Buff& buff, Fp newDuration) {
  switch (buff.Config->TimeReplaceType) {
    case BuffTimeOPOnReplace::RestartAsNewDur: return {{}, newDuration};
    case BuffTimeOPOnReplace::KeepLonger: return {{}, MathFp::max(newDuration, buff.TimeRemain())};
    case BuffTimeOPOnReplace::KeepTime: return {buff.TimeEllapsed, buff.StartParam.Duration};
    case BuffTimeOPOnReplace::AddTime: return {buff.TimeEllapsed, buff.StartParam.Duration + newDuration};
  }
  return {buff.TimeEllapsed, buff.StartParam.Duration};
}

}  // namespace

BuffMgr::BuffMgr(Ptr<ActorBase> owner) : Owner(owner) {
  // One entry for each tag, in the order of the tag indices. With no tags loaded at this point the
  // list stays empty, and then no tag is resisted.
  for (int32_t i = 0; i < BuffTagAsset::GetTagGroup()->Count(); ++i) {
    BuffAttr.BuffResistance.push_back({.Mask = GameTagNameGroup::TagMaskByIndex(i)});
  }
}

BuffMgr::~BuffMgr() = default;

void BuffMgr::CreateBuffPool() {
  buffPool.Clear();
  // Numbering starts again here, so ids are unique only among buffs made since the last call.
  s_BuffUniqueIdGen = 0;
}

void BuffMgr::ReleaseFinal() {
  // Must run while Owner is set, because it notifies the owner when it marks a buff.
  RemoveAllQuiet();
  Owner = nullptr;
}

// ---- Adding

Ptr<Buff> BuffMgr::AddBuff(const std::string& idx, Fp duration, Fp strength, int32_t stack, Ptr<ActorBase> caster,
                           const Ref<SkillActivateFixedPointWrap>& skillActivate, int32_t, const Any& paramSet) {
  if (!Owner) return {};
  BuffStartParam param;
  param.Idx = idx;
  param.Duration = duration;
  param.StrengthInit = strength;
  param.Stack = stack;
  param.Caster = caster;
  if (const Ptr<PlayerObj> player = caster ? caster->AsPlayer() : nullptr) {
    param.Ssss = SkillStartSrcState::CreateFromPlayer(player, skillActivate);
  }
  param.ParamSet = ParamSet::FromObject(paramSet);
  return AddBuff(param);
}

Ptr<Buff> BuffMgr::AddBuff(const BuffStartParam& asked) {
  FSP_TRACK(385, FSPDebuger::SParam2Long(asked.Idx), asked.Duration, asked.StrengthInit, asked.Stack);
  const Ref<BuffConfig> config = BuffConfigMgr::Instance()->Find(asked.Idx);
  if (!config) {
    LogFormat("Add buff failed: conf not found:{0}", asked.Idx);
    return {};
  }
  // A copy, since resistance and merging change the duration, strength and stack.
  BuffStartParam param = asked;
  // The fixed refusals come first and cut the second test short, so a refused buff draws no random
  // number. Swapping the two would change the sequence of draws.
  if (IsRefused(*config) || ResistsByChance(*config, param)) return {};
  param.Stack = std::min(param.Stack, config->MaxStack);

  // A destroyed buff isn't found, so adding its id again starts a new one even while the old one
  // is still in the list.
  const Ref<Buff> existing(Find(param.Idx));
  if (existing) TakeUp(*existing, param);
  const Ref<Buff> buff = existing ? existing : StartNew(config, param);
  Owner->OnBuffUpdate(buff);
  // A refresh left over from an earlier removal is done here as well, even if this buff doesn't
  // touch attributes.
  const bool refreshes = buff->HasLogicFlag(BuffLogicFlag::AttrCalc) || m_AttrNeedRefresh;
  if (refreshes) refreshAttr();
  LogFormat("Add buff:{0},dur:{1},str:{2}, AttrRefresh={3},new stack={4},caster={5}, buffLogicFlags={6}", param.Idx,
            param.Duration, param.StrengthInit, refreshes, buff->StackOrCoexistLayerCount(), NameOf{param.Caster},
            buff->LogicFlags());
  if (existing && config->StackRefreshEffect) buff->ForceRestartEffect();
  // Follows the attribute refresh, so that the running buffs are tested against the resistances as
  // they are now.
  RemoveBanned();
  if (m_BuffChanged) buffChangedPostRefresh();

  const Ptr<PlayerObj> caster = param.Caster ? param.Caster->AsPlayer() : nullptr;
  // Buffs that a player puts on himself don't count.
  if (caster && caster != Owner && caster->Statistics) caster->Statistics->BuffAddToOther(buff, Owner);
  return buff;
}

bool BuffMgr::IsRefused(const BuffConfig& config) const {
  if (Owner->Attr->GetResistance(ActorAttrResistance::NoBuff)) {
    LogFormat("Add buff {0} get ActorAttrResistance.NoBuff: ", config.Idx);
    return true;
  }
  const int32_t invincipal = Owner->GetInvincipalLevel();
  // The level itself still passes: with the default of 2, a target at level 2 takes the buff and
  // one at level 3 refuses it.
  if (invincipal > config.AllowAddToInvincipal) {
    LogFormat("Add buff {0} failed: invincipal {1}>{2}", config.Idx, invincipal, config.AllowAddToInvincipal);
    return true;
  }
  const Fp armor = Owner->GetArmorType();
  if (armor > config.MaxArmorLevelFp) {
    LogFormat("Add buff {0} failed: armor {1}>{2}", config.Idx, armor, config.MaxArmorLevelFp);
    return true;
  }
  if (CheckBuffTagMaskBannedByResistance(config.TagMask)) {
    LogFormat("Add buff {0} failed: resited {1}", config.Idx, config.TagMask);
    return true;
  }
  return false;
}

// Draws once, whatever the chance. What gets through may be weaker and shorter.
bool BuffMgr::ResistsByChance(const BuffConfig& config, BuffStartParam& param) const {
  Fp strengthR, timeR, passR, attackerPassR = 1;
  GetBuffResistValues(config.TagMask, strengthR, timeR, passR);
  if (param.Caster && param.Caster->BuffMgr) {
    param.Caster->BuffMgr->GetBuffResistValuesForAttacker(config.TagMask, attackerPassR);
  }
  // The chances of target and attacker multiply. With 0.5 on both sides the limit is 0.25, so a
  // draw of 0.3 is resisted and one of 0.2 goes through.
  if (BattleUtils::Random01() > passR * attackerPassR) {
    LogFormat("Add buff {0} failed: resited bfPassRatio={1} attackerPassR={2}", config.Idx, passR, attackerPassR);
    if (const auto numbers = DamageNumUIRoot::Cur()) {
      numbers->ShowElementResist(Buff::ElementByTagMask(config.TagMask),
                                 PvpDefine::GetVec2Safe(Owner->GetGlobalPosByBindPosType(ActorBindPos::Center)));
    }
    return true;
  }
  // Done before merging, so TakeUp compares and stores the weakened strength and the shortened
  // duration.
  param.StrengthInit *= strengthR;
  param.Duration *= timeR;
  return false;
}

// Merges a repeated buff into the running one by its config's rule, and writes the resulting stack
// and duration back into the parameters. The start time of a new layer, its length and the total
// duration must agree, so all of them come from one NewTime.
void BuffMgr::TakeUp(Buff& buff, BuffStartParam& param) {
  const BuffAddReplaceType rule = buff.Config->AddReplaceType;
  // Under ReplaceLessStr only a stronger buff replaces; at equal strength the present one stays.
  const bool isReplaced = rule == BuffAddReplaceType::Replace ||
                          (rule == BuffAddReplaceType::ReplaceLessStr && buff.Strength() < param.StrengthInit);
  if (rule == BuffAddReplaceType::CoExist) {
    // The new layer brings its own duration and strength, while the buff's elapsed time runs on.
    buff.AppendCoexistLayer(param.Duration, param.StrengthInit);
    buff.OnRefreshOrAppending(param, buff.TimeEllapsed);
  } else if (rule == BuffAddReplaceType::AddStack || isReplaced) {
    // Adding 4 to a stack of 3 with a maximum of 5 gives 5. A replacement takes the new stack
    // alone, which AddBuff has already capped.
    if (!isReplaced) param.Stack = std::min(buff.Stack() + param.Stack, buff.MaxStack());
    const NewTime time = TimeAfterAdd(buff, param.Duration);
    param.Duration = time.end;
    // The layer gets what is left, not the total: at 4 of 10 seconds under KeepTime it lasts 6,
    // while the parameters carry 10.
    buff.ClearAndSetCoexistLayer(time.now, time.end - time.now, param.StrengthInit);
    buff.OnRefreshOrAppending(param, time.now);
  } else {
    // Leaves before m_BuffChanged is set, as nothing has changed.
    return LogFormat("Add buff {0} changes nothing: the present one stays, rule {1}", param.Idx, rule);
  }
  m_BuffChanged = true;
}

Ref<Buff> BuffMgr::StartNew(const Ref<BuffConfig>& config, const BuffStartParam& param) {
  m_BuffChanged = true;
  const Ref<Buff> buff = buffPool.Take();
  buff->UniqueAutoId = s_BuffUniqueIdGen++;
  buff->InitWithConfig(this, config, param);
  // Asked only after InitWithConfig, because a buff from the pool may have served another config.
  // Buffs that grant resistance go to the front of the list, the others to its end.
  const bool isFirst = buff->HasLogicFlag(BuffLogicFlag::BuffResistance);
  m_BuffList.insert(isFirst ? m_BuffList.begin() : m_BuffList.end(), buff);
  // The buff is already in the list, so code that its start runs can find it.
  buff->Start();
  return buff;
}

void BuffMgr::RemoveBanned() {
  // The ids are collected first because Remove runs code of the buff and its owner, which could
  // change the list during the loop. An id that has gone meanwhile is simply not found.
  List<std::string> banned;
  for (const Ref<Buff>& buff : m_BuffList) {
    if (CheckBuffTagMaskBannedByResistance(buff->TagMask)) banned.push_back(buff->Idx());
  }
  for (const std::string& idx : banned) Remove(idx);
}

void BuffMgr::ChangeBuffStack(const std::string& idx, int32_t stack) {
  const Ref<Buff> buff(Find(idx));
  if (!buff) return;
  buff->ChangeStack(stack);
  // Without AttrCalc no attribute depends on the stack, so the refresh is left out.
  if (!buff->HasLogicFlag(BuffLogicFlag::AttrCalc)) return;
  refreshAttr();
  buffChangedPostRefresh();
}

// ---- Removing

void BuffMgr::removeBuffImpl(const Ref<Buff>& buff) {
  if (!m_BuffList.Contains(buff)) return;
  // Read before Terminate, so that the answer doesn't depend on what is left of the buff
  // afterwards.
  const bool changesAttr = buff->HasLogicFlag(BuffLogicFlag::AttrCalc);
  buff->Terminate(!Owner->Attr->IsHPZero());
  m_BuffChanged = true;
  Owner->OnBuffRemove(buff->Idx());
  LogFormat("BuffRemove:{0}", buff->Idx());
  // Only noted here; the caller refreshes once after its whole batch.
  if (changesAttr) m_AttrNeedRefresh = true;
}

void BuffMgr::RefreshAfterRemoval() {
  if (m_AttrNeedRefresh) refreshAttr();
  if (m_BuffChanged) buffChangedPostRefresh();
}

void BuffMgr::Remove(const std::string& idx) {
  FSP_TRACK(386, FSPDebuger::SParam2Long(idx));
  const Ref<Buff> buff(Find(idx));
  if (!buff) return;
  removeBuffImpl(buff);
  if (m_AttrNeedRefresh) refreshAttr();
  if (m_BuffChanged) Owner->BuffChangedPostRefresh();
}

void BuffMgr::RemoveByTagMask(uint64_t mask) {
  FSP_TRACK(387, mask);
  // Reset so that the notice after the batch speaks of this removal alone. A pending attribute
  // refresh is kept and done along with it.
  m_BuffChanged = false;
  RemoveWhere([&](const Buff& buff) { return (buff.TagMask & mask) != 0; });
  RefreshAfterRemoval();
}

void BuffMgr::RemoveBySource(const std::string& source) {
  FSP_TRACK(388, FSPDebuger::SParam2Long(source));
  // An empty source would match every buff that has none.
  if (source.empty()) return;
  m_BuffChanged = false;
  RemoveWhere([&](const Buff& buff) { return buff.Source == source; });
  RefreshAfterRemoval();
}

void BuffMgr::RemoveAll() {
  FSP_TRACK(389);
  // Ending a buff can lead back here. The inner call returns at once, and the outer one finishes
  // the work.
  if (m_IsCallingRemoveAll) return;
  {
    // The destructor lowers the flag even when an exception leaves the block.
    struct Running {
      bool& flag;
      explicit Running(bool& flag) : flag(flag) { flag = true; }
      ~Running() { flag = false; }
    } const running(m_IsCallingRemoveAll);
    RemoveWhere([](const Buff&) { return true; });
    // Catches buffs that the endings above have added, and empties the queue of those still to be
    // added.
    RemoveAllQuiet();
    RefreshAfterRemoval();
  }
  DropDestroyed();
}

void BuffMgr::RemoveAllQuiet() {
  FSP_TRACK(390);
  m_BuffAddQueue.clear();
  bool hasMarked = false;
  // Walks over a copy, so that changes to m_BuffList while a buff is marked don't disturb the
  // loop. The marked buffs stay in the list until DropDestroyed.
  for (const Ref<Buff>& buff : List(m_BuffList)) {
    if (buff->Destroyed) continue;
    buff->ForceMarkDestroy();
    hasMarked = true;
  }
  // With nothing marked, the owner gets neither a refresh nor a notice.
  if (!hasMarked) return;
  refreshAttr();
  Owner->BuffChangedPostRefresh();
}

void BuffMgr::DropDestroyed() {
  // Runs backwards, so that removing an entry doesn't shift those still to be visited.
  for (size_t i = m_BuffList.size(); i-- > 0;) {
    if (!m_BuffList[i]->Destroyed) continue;
    buffPool.Give(m_BuffList[i]);
    m_BuffList.RemoveAt(i);
  }
}

// ---- Looking

Ptr<Buff> BuffMgr::At(int32_t index) const {
  // Unlike the searches below, this can return a destroyed buff that hasn't been dropped yet.
  return index >= 0 && index < Count() ? Ptr<Buff>(m_BuffList[static_cast<size_t>(index)]) : nullptr;
}

Ptr<Buff> BuffMgr::Find(const std::string& idx) const {
  for (const Ref<Buff>& buff : m_BuffList) {
    if (!buff->Destroyed && buff->Config && buff->Config->Idx == idx) return buff;
  }
  return {};
}

Ptr<Buff> BuffMgr::FindByTagMask(uint64_t mask) const {
  for (const Ref<Buff>& buff : m_BuffList) {
    if (!buff->Destroyed && (buff->TagMask & mask) != 0) return buff;
  }
  return {};
}

List<Ptr<Buff>> BuffMgr::FindAllByTagMask(uint64_t mask) const {
  List<Ptr<Buff>> found;
  for (const Ref<Buff>& buff : m_BuffList) {
    if (!buff->Destroyed && (buff->TagMask & mask) != 0) found.push_back(buff);
  }
  return found;
}

ActorDieEffectAndPrior BuffMgr::GetDieEffect() const {
  // The first valid effect in list order wins, and buffs already destroyed still count.
  for (const Ref<Buff>& buff : m_BuffList) {
    if (buff->Config && buff->Config->DieEffect.IsValid()) return buff->Config->DieEffect;
  }
  return {};
}

bool BuffMgr::CheckBuffTagMaskBannedByResistance(uint64_t mask) const {
  return std::ranges::any_of(BuffAttr.BuffResistance, [&](const PlayerBuffResistance& resistance) {
    // Only entries with ResistAdd ban outright. A buff without tags has mask 0 and matches none of
    // them.
    return resistance.ResistAdd && (resistance.Mask & mask) != 0;
  });
}

void BuffMgr::GetBuffResistValues(uint64_t mask, Fp& strengthR, Fp& timeR, Fp& passR) const {
  strengthR = timeR = passR = Fp::One;
  for (const PlayerBuffResistance& resistance : BuffAttr.BuffResistance) {
    if (!resistance.Enable || (resistance.Mask & mask) == 0) continue;
    // Every matching entry multiplies, so a buff with two tags that are each resisted at 0.5 keeps
    // 0.25 of its strength. If none matches, all three factors stay 1.
    strengthR *= resistance.ResistStr;
    timeR *= resistance.ResistTime;
    passR *= resistance.ResistPassProb;
  }
}

void BuffMgr::GetBuffResistValuesForAttacker(uint64_t mask, Fp& passR) const {
  passR = Fp::One;
  for (const PlayerBuffResistance& resistance : BuffAttr.BuffResistance) {
    if (resistance.Enable && (resistance.Mask & mask) != 0) passR *= resistance.AttackerResistPassProb;
  }
}

}  // namespace zarn
