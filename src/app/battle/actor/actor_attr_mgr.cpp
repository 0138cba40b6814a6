/*
 * Holds the changing state of an actor, such as hit points, shield, sanity and MP, and keeps it
 * within limits taken from its attributes. InitAttr must come first: it stores the original
 * attributes and derives the final ones. RefreshWithBuffAttr then derives them again from the
 * originals plus buffs, so repeated refreshes don't pile up. Changes go through setters that limit
 * the value and update what depends on it. Update refills MP and lets healable hit points run
 * down, for players that aren't monsters.
 */
#include "app/battle/actor/actor_attr_mgr.h"

#include <algorithm>

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/buff/player_buff_attr.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "fixed/fp_extra.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// The lower limit wins when they cross.
Fp Limit(Fp value, Fp lowest, Fp highest) { return MathFp::max(MathFp::min(value, highest), lowest); }

bool IsSlot(int32_t order) { return order >= 0 && order < ActorAttrMgr::MAX_MP_SLOT; }

// Sanity is read in whole numbers, with a little grace for what was rounded down.
int32_t WholeSan(Fp value) { return static_cast<int32_t>(value + Fp::Point001); }

// A negative count becomes 0.
int32_t LimitUses(int32_t count, int32_t most) { return count < 0 ? 0 : std::min(count, most); }

}  // namespace

ActorAttrMgr::ActorAttrMgr(Ptr<ActorBase> owner) : Owner(owner) {
  // By default a slot refills even while its skill is in use; Skill1 and Summon are the
  // exceptions.
  MpRecoverEnableByCurSkill.fill(true);
  MpRecoverEnableByCurSkill[static_cast<size_t>(PlayerSkillGroup::Skill1)] = false;
  MpRecoverEnableByCurSkill[static_cast<size_t>(PlayerSkillGroup::Summon)] = false;
  MPTimeRecoverRate.fill(Fp::One);
  MpDecRate.fill(Fp::One);
}

void ActorAttrMgr::InitAttr(Ptr<ActorCreateAttr> attrInput) {
  FSP_TRACK(110);
  OriAttr.CopyFrom(attrInput->BaseAttr);
  FinalAttr.CaculateFinal(attrInput->BaseAttr);
  // Must precede SetHP and the reads of MaxHp below, which work with the cached maximum.
  UpdateCachedAttr();
  // The Hp attribute is a part of the maximum: 0.5 with a MaxHp of 2000 gives 1000 hit points.
  SetHP(MaxHp() * FinalAttr[EAttrType::Hp]);
  SetSan(FinalAttr[EAttrType::San]);
  SetHealthFlaskUseCount(MathFpExtra::RoundToInt(FinalAttr[EAttrType::HealthFlaskUseCount]));
  SetRebornUseCount(MathFpExtra::RoundToInt(FinalAttr[EAttrType::RebornUsed]));
  SetExtraHealthFlaskCount(static_cast<int32_t>(FinalAttr[EAttrType::ExtraHealthFlaskCount]));
  SetExtraRebornCount(static_cast<int32_t>(FinalAttr[EAttrType::ExtraRebornMax]));
  DamageToSpecificFaction.clear();
  HPClamp = {};
  m_attackBaseCached = ActorUtil::BaseAttackByActorBaseId(Owner->BaseID());
  MPRecoverOverride = {};
}

// Clears the original flags first, so names from an earlier setup don't linger, then makes them
// the current ones.
void ActorAttrMgr::InitResistance(Ptr<ActorCreateAttr> attrInput) {
  FSP_TRACK(111);
  ActorOriResistance.fill(false);
  SetResistanceBatchByNames(ActorOriResistance, attrInput->Resistance, true);
  ResetToOriResistance();
}

// Must run after each change of FinalAttr that touches MaxHp, MaxMp or the lock rates. The lock
// counts only as far as it exceeds HpRateEq: 0.5 against 0.25 leaves 0.25 locked.
void ActorAttrMgr::UpdateCachedAttr() {
  FSP_TRACK(112);
  _lockedHpr = MathFp::max(Fp::Zero, FinalAttr[EAttrType::HpRateLock] - FinalAttr[EAttrType::HpRateEq]);
  _maxHp = FinalAttr[EAttrType::MaxHp];
  // Starts all slots afresh, which drops the MP additions of earlier buffs; RefreshWithBuffAttr
  // adds the current ones afterwards.
  m_MaxMp.fill(FinalAttr[EAttrType::MaxMp]);
  m_MaxMp[static_cast<size_t>(PlayerSkillGroup::Skill1)] += FinalAttr[EAttrType::MaxMpAdd2];
  m_MaxMp[static_cast<size_t>(PlayerSkillGroup::Ultra)] += FinalAttr[EAttrType::MaxMpAdd3];
}

// Hit points and shield keep their part of the whole; MP stay as they are.
void ActorAttrMgr::RefreshWithBuffAttr(Ptr<PlayerBuffAttr> buffAttr) {
  FSP_TRACK(113);
  const PlayerBuffAttr& buffs = *buffAttr;
  // Read before the recalculation, because the old maxima are overwritten and the refits below
  // need them to keep the proportions.
  const Fp maxShieldBefore = MaxShield(), shieldBefore = m_Shield, hprBefore = _HPR, maxHpBefore = _maxHp;
  FinalAttr.CaculateFinal(OriAttr, buffs);
  UpdateCachedAttr();
  // Starts from the original speed, so refreshes don't stack. A speed of 5 with ratio 0.5 and
  // addition 1 gives 3.5.
  FinalAttr.MoveSpeed = MathFp::max(Fp::Zero, OriAttr.MoveSpeed * buffs.MoveSpeedRatio + buffs.MoveSpeedAdd);
  FinalAttr.MPAddRate = Fp::One + buffs.MPGainRAdd;
  HPClamp = buffs.HPClamp;
  HealableHpDecHPRPerSec = buffs.HealableHpDecHPRPerSec;
  HealableHpFromDamageRate = buffs.HealableHpFromDamageRate;
  HealableHpHealRateByTotalDamage = buffs.HealableHpHealRateByTotalDamage;
  HealableHpHealRateByAttackerHPMax = buffs.HealableHpHealRateByAttackerHpMax;
  // Without a rate to run down by, healable hit points would stay for good, so they are dropped.
  if (HealableHpDecHPRPerSec <= Fp::Zero) m_HealableHp = Fp::Zero;
  for (size_t i = 0; i < m_MaxMp.size(); ++i) m_MaxMp[i] += buffs.MPMaxAdd[i];
  MPTimeRecoverRate = buffs.MPRecoverRate;
  MPTimeRecoverRateAdd = buffs.MPRecoverRateAdd;
  MpDecRate = buffs.MpDecRate;
  // Comes after HPClamp is set, since SetHP applies it.
  refitHpOnMaxHpChanged(maxHpBefore, _maxHp, hprBefore);

  const auto resistanceBefore = ActorResistance;
  for (size_t i = 0; i < ActorResistance.size(); ++i) {
    // A buff can force a resistance on or off; None falls back to the flag from creation. This
    // replaces whatever SetResistance had set.
    const TriState wish = buffs.AttrResistance[i];
    ActorResistance[i] = wish == TriState::None ? ActorOriResistance[i] : wish == TriState::True;
  }
  refitShieldOnMaxShieldChanged(maxShieldBefore, MaxShield(), shieldBefore);
  updateHprCache();
  // The collision layers depend on the resistances, so they are set again only if one has changed.
  if (ActorResistance != resistanceBefore) Owner->AutoSetCollisionLayerMaskByActorResistance();
}

void ActorAttrMgr::DebugDump(std::string&) { FSP_TRACK(116); }

// Resets MP, recovery, healable hit points and resistances. Hit points, shield, sanity and use
// counts stay.
void ActorAttrMgr::FullReset() {
  FSP_TRACK(114);
  MPTimeRecoverRate = MPTimeRecoverRateAdd = MPRecoverOverride = m_MPs = {};
  m_HealableHp = m_HealableHpDelayRemain = HealableHpDecHPRPerSec = HealableHpFromDamageRate = Fp::Zero;
  HealableHpHealRateByTotalDamage = HealableHpHealRateByAttackerHPMax = Fp::Zero;
  HealableHpDecDelay = 2;
  ResetToOriResistance();
}

void ActorAttrMgr::Update(Fp deltaTime) {
  FSP_TRACK(115, deltaTime);
  const Ptr<PlayerObj> player = Owner->AsPlayer();
  if (!player || player->IsMonster()) return;
  regenMP(deltaTime);
  healableHpUpdate(deltaTime);
}

// Limits the value to 0 and MaxHp, then to HPClamp if that is in force. A clamp from 1 to 500
// turns 0 into 1, so such an actor can't be brought to zero here.
void ActorAttrMgr::SetHP(Fp value) {
  FSP_TRACK(117, value);
  m_HP = Limit(value < Fp::Point001 ? Fp::Zero : value, Fp::Zero, MaxHp());  // hits that were rounded down leave no life
  if (HPClamp.y > Fp::Zero) m_HP = Limit(m_HP, HPClamp.x, HPClamp.y);
  updateHprCache();
  // What can be healed back is never more than what is lacking: at 900 of 1000 at most 100 remain.
  m_HealableHp = Limit(m_HealableHp, Fp::Zero, MaxHp() - m_HP);
}

void ActorAttrMgr::SetHPToMax() {
  FSP_TRACK(118);
  SetHP(MaxHp());
}

// In PvP an actor dies in two steps. Reaching 0 puts it near death with 1 hit point; from then on
// changes go to the dead hit points while HP is held at 1. With 500 of them, -200 leaves 300, and
// a further -300 ends it: HP becomes 0 and realDead is set, after which this method changes HP
// alone.
void ActorAttrMgr::ChangeHPBy(Fp delta) {
  FSP_TRACK(119, delta);
  SetHP(m_HP + delta);
  if (!Owner->PVPActor || Owner->realDead) return;
  if (Owner->nearDeath) {
    SetHP(Fp::One);
    SetDeadHP(m_deadHp + delta);
    if (m_deadHp > Fp::Zero) return;
    SetHP(Fp::Zero);
    Owner->SetNearDeath(false);
    Owner->realDead = true;
  } else if (IsHPZero()) {
    // Set before the call, so that SetNearDeath finds 1 hit point and not 0.
    SetHP(Fp::One);
    Owner->SetNearDeath(true);
  }
}

// An actor without hit points has no part of them either: 0 / 0 would stay with it for good.
void ActorAttrMgr::updateHprCache() {
  FSP_TRACK(120);
  _HPR = _maxHp == Fp::Zero ? Fp::Zero : m_HP / _maxHp;
}

// Keeps the part, not the amount: 600 of 1000 becomes 900 of 1500. `hprOld` has to be the part
// from before the new maximum. An unchanged maximum leaves HP alone.
void ActorAttrMgr::refitHpOnMaxHpChanged(Fp maxHpOld, Fp maxHp, Fp hprOld) {
  FSP_TRACK(121, maxHpOld, maxHp, hprOld);
  if (maxHpOld != maxHp) SetHP(hprOld * maxHp);
}

void ActorAttrMgr::SetDeadHP(Fp value) {
  FSP_TRACK(122, value);
  m_deadHp = Limit(value, Fp::Zero, MaxDeadHP());
}

void ActorAttrMgr::ChangeHealableHpBy(Fp v, bool refreshDecDelay) {
  FSP_TRACK(123, v, refreshDecDelay);
  m_HealableHp = Limit(m_HealableHp + v, Fp::Zero, MaxHp() - m_HP);
  // A delay that is still running isn't prolonged; a new one starts only once the last has run
  // out.
  if (refreshDecDelay && m_HealableHpDelayRemain <= Fp::Zero) m_HealableHpDelayRemain = HealableHpDecDelay;
}

// First waits out the delay, then takes a part of MaxHp per second: a rate of 0.25 with MaxHp 1000
// and a step of 0.5 seconds removes 125. The update that uses up the delay removes nothing yet.
void ActorAttrMgr::healableHpUpdate(Fp deltaTime) {
  FSP_TRACK(124, deltaTime);
  if (m_HealableHp <= Fp::Zero || HealableHpDecHPRPerSec <= Fp::Zero) return;
  if (m_HealableHpDelayRemain > Fp::Zero) {
    m_HealableHpDelayRemain -= deltaTime;
  } else {
    // Passes false because the delay is over at this point, and true would start it again after
    // each step.
    ChangeHealableHpBy(-HealableHpDecHPRPerSec * MaxHp() * deltaTime, false);
  }
}

Fp ActorAttrMgr::ShieldR() const { return MaxShield() <= Fp::Zero ? Fp::Zero : m_Shield / MaxShield(); }

// Setting the shield to 0 this way doesn't report a break; ChangeShieldBy does.
void ActorAttrMgr::SetShield(Fp v) {
  FSP_TRACK(125, v);
  m_Shield = Limit(v, Fp::Zero, MaxShield());
}

void ActorAttrMgr::SetShieldToMax() {
  FSP_TRACK(126);
  m_Shield = MaxShield();
}

// Hands back the change that really took place: a shield of 30 hit by -50 ends at 0 and reports
// -30, so the caller can tell how much got through. A loss that ends at 0 calls procShieldBreak,
// after the result is written. `changeResult_out` is also traced on entry, so give it a value
// first.
void ActorAttrMgr::ChangeShieldBy(Fp delta, Fp& changeResult_out) {
  FSP_TRACK(127, delta, changeResult_out);
  const Fp before = m_Shield;
  if (delta < Fp::Zero) {
    m_Shield = m_Shield >= -delta ? m_Shield + delta : Fp::Zero;
    changeResult_out = m_Shield - before;
    if (m_Shield <= Fp::Zero) procShieldBreak();
  } else {
    m_Shield = MathFp::min(m_Shield + delta, MaxShield());
    changeResult_out = m_Shield - before;
  }
}

void ActorAttrMgr::refitShieldOnMaxShieldChanged(Fp maxShieldOld, Fp maxShield, Fp shieldOld) {
  FSP_TRACK(128, maxShieldOld, maxShield, shieldOld);
  if (maxShieldOld == maxShield) return;
  // With next to no maximum before there is no part to keep, so a newly gained shield starts full:
  // 0 to 200 gives 200, while 50 of 100 becomes 100 of 200.
  const Fp part = maxShieldOld > Fp::Point001 ? shieldOld / maxShieldOld : Fp::One;
  SetShield(maxShield * part);
}

void ActorAttrMgr::procShieldBreak() {
  FSP_TRACK(129);
  if (const Ptr<PlayerObj> player = Owner->AsPlayer()) player->NotifyShieldBreak();
}

int32_t ActorAttrMgr::San() const { return WholeSan(m_San); }

int32_t ActorAttrMgr::MinSan() const { return WholeSan(FinalAttr[EAttrType::SanMin]); }

// A SanMax that isn't above 0 counts as not set, and the default applies.
int32_t ActorAttrMgr::MaxSan() const {
  const Fp most = FinalAttr[EAttrType::SanMax];
  return WholeSan(most > Fp::Zero ? most : ActorDefine::MaxActorSanDefault);
}

// 1 at the most, else 0: it is a quotient of whole numbers.
Fp ActorAttrMgr::SanR() const {
  const int32_t range = MaxSan() - MinSan();
  return range == 0 ? Fp::Zero : Limit((San() - MinSan()) / range, Fp::Zero, Fp::One);
}

void ActorAttrMgr::SetSan(Fp value) {
  FSP_TRACK(130, value);
  m_San = Limit(value, MinSan(), MaxSan());
}

// Starts from the whole number that San returns, so a fraction is dropped first: 50.75 changed by
// 1 gives 51.
void ActorAttrMgr::ChangeSanBy(Fp delta) {
  FSP_TRACK(131, delta);
  SetSan(Fp(San()) + delta);
}

int32_t ActorAttrMgr::MaxHealthFlask() const { return MathFpExtra::RoundToInt(FinalAttr[EAttrType::HealthFlaskCount]); }

int32_t ActorAttrMgr::HealthFlaskRemainCount() const { return MaxHealthFlask() + ExtraHealthFlask - m_HealthFlaskUseCount; }

void ActorAttrMgr::SetHealthFlaskUseCount(int32_t count) {
  FSP_TRACK(132, count);
  m_HealthFlaskUseCount = LimitUses(count, MaxHealthFlask() + ExtraHealthFlask);
}

void ActorAttrMgr::SetExtraHealthFlaskCount(int32_t count) {
  FSP_TRACK(133, count);
  ExtraHealthFlask = count;
}

int32_t ActorAttrMgr::RebornMax() const { return MathFpExtra::RoundToInt(FinalAttr[EAttrType::RebornMax]); }

// The maximum or the extra count can fall after uses were counted, hence the floor at 0.
int32_t ActorAttrMgr::RebornRemain() const { return std::max(0, RebornMax() + ExtraRebornCount - m_RebornUseCount); }

Fp ActorAttrMgr::RebornHpRate() const { return FinalAttr[EAttrType::RebornHpRate]; }

void ActorAttrMgr::SetRebornUseCount(int32_t count) {
  FSP_TRACK(134, count);
  m_RebornUseCount = LimitUses(count, RebornMax() + ExtraRebornCount);
}

void ActorAttrMgr::SetExtraRebornCount(int32_t count) {
  FSP_TRACK(135, count);
  ExtraRebornCount = count;
}

Fp ActorAttrMgr::GetMP(int32_t order) const { return IsSlot(order) ? m_MPs[static_cast<size_t>(order)] : Fp::Zero; }

Fp ActorAttrMgr::GetMPMax(int32_t order) const { return IsSlot(order) ? m_MaxMp[static_cast<size_t>(order)] : Fp(100); }

// If MinMp is above the slot's maximum, MinMp wins. A slot that doesn't exist is ignored.
void ActorAttrMgr::SetMP(Fp v, int32_t order) {
  if (IsSlot(order)) m_MPs[static_cast<size_t>(order)] = Limit(v, FinalAttr.MinMp, GetMPMax(order));
}

// MpDecRate scales losses, not gains. The owner is told the change after limiting: 5 MP with a
// delta of -20, a rate of 0.5 and MinMp 0 drop to 0, and -5 is reported. For a slot that doesn't
// exist it is told 0.
void ActorAttrMgr::ChangeMPBy(Fp delta, int32_t order) {
  if (delta < Fp::Zero && IsSlot(order)) delta = Fp::FastMul(delta, MpDecRate[static_cast<size_t>(order)]);
  const Fp before = GetMP(order);
  SetMP(Fp::FastAdd(before, delta), order);
  Owner->OnMpChanged(Fp::FastSub(GetMP(order), before), order);
}

// Like ChangeMPBy, but the result is raised to `lowerBound` before SetMP applies its own limits:
// 30 MP with -25, rate 1 and a bound of 10 end at 10.
void ActorAttrMgr::ChangeMPWithLowerBound(Fp delta, int32_t order, Fp lowerBound) {
  FSP_TRACK(136, delta, order, lowerBound);
  if (delta < Fp::Zero && IsSlot(order)) delta = delta * MpDecRate[static_cast<size_t>(order)];
  const Fp before = GetMP(order);
  SetMP(MathFp::max(before + delta, lowerBound), order);
  Owner->OnMpChanged(Fp::FastSub(GetMP(order), before), order);
}

bool ActorAttrMgr::IsSpMax() const {
  const auto slot = static_cast<int32_t>(PlayerSkillGroup::Ultra);
  // SetMP stops exactly at the maximum, so a slot filled up through it compares equal.
  return GetMPMax(slot) == GetMP(slot);
}

// An override other than 0 replaces the base, and the rates still apply to it. Base 10, rate 1,
// MPAddRate 1.5 and an addition of 0.5 give 10 * 1 * 1.5 * 1.5 = 22.5 a second. The slot must
// exist: unlike GetMP, this has no fallback.
Fp ActorAttrMgr::GetMpRecover(int32_t slot) const {
  FSP_TRACK(137, slot);
  const Fp replaced = At(MPRecoverOverride, static_cast<size_t>(slot));
  const Fp base = replaced != Fp::Zero ? replaced : FinalAttr.MPRecover[static_cast<size_t>(slot)];
  const Fp added = Fp::FastAdd(Fp::One, MPTimeRecoverRateAdd[static_cast<size_t>(slot)]);
  const Fp rate = Fp::FastMul(MPTimeRecoverRate[static_cast<size_t>(slot)], Fp::FastMul(FinalAttr.MPAddRate, added));
  return MathFp::max(Fp::Zero, Fp::FastMul(base, rate));
}

void ActorAttrMgr::regenMP(Fp deltaTime) {
  FSP_TRACK(138, deltaTime);
  const Ptr<PlayerObj> player = Owner->AsPlayer();
  const Ptr<PlayerSkill> skill = player ? player->LastSkill() : nullptr;
  // Without a last skill, slot 0 counts as the one in use.
  const int32_t inUse = skill ? static_cast<int32_t>(skill->SkillActivate->Group()) : 0;
  for (int32_t slot = 0; slot < MAX_MP_SLOT; ++slot) {
    if (slot == inUse && !MpRecoverEnableByCurSkill[static_cast<size_t>(slot)]) continue;
    ChangeMPBy(deltaTime * GetMpRecover(slot), slot);
  }
}

bool ActorAttrMgr::GetResistance(ActorAttrResistance resType) const {
  FSP_TRACK(139, static_cast<int32_t>(resType));
  const auto index = static_cast<size_t>(resType);
  return index < ActorResistance.size() && ActorResistance[index];
}

// Lasts until the next RefreshWithBuffAttr, which builds the flags anew. The collision layers
// aren't updated here.
void ActorAttrMgr::SetResistance(ActorAttrResistance resType, bool on) {
  FSP_TRACK(140, static_cast<int32_t>(resType), on);
  const auto index = static_cast<size_t>(resType);
  if (index < ActorResistance.size()) ActorResistance[index] = on;
}

// Touches just the named flags of the span it is given, so it serves the original and the current
// set alike. Empty names change nothing.
void ActorAttrMgr::SetResistanceBatchByNames(std::span<bool> resistance, const std::string& resistanceNamesInput, bool on) {
  FSP_TRACK(141, on);
  if (resistanceNamesInput.empty()) return;
  for (const ActorAttrResistance type : BattleParseResultCache::ParseResistanceList(resistanceNamesInput)) {
    if (static_cast<size_t>(type) < resistance.size()) resistance[static_cast<size_t>(type)] = on;
  }
}

void ActorAttrMgr::ResetToOriResistance() {
  FSP_TRACK(142);
  ActorResistance = ActorOriResistance;
}

// A faction without an entry gets 1, as all do after InitAttr has emptied the list.
Fp ActorAttrMgr::GetDamageToFaction(int32_t fac) const {
  FSP_TRACK(143, fac);
  return fac >= 0 && fac < DamageToSpecificFaction.Count() ? DamageToSpecificFaction[static_cast<size_t>(fac)] : Fp::One;
}

}  // namespace zarn
