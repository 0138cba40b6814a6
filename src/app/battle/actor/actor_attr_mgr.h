/*
 * Declares the manager of an actor's combat values. The attributes come in two layers: the set
 * from creation, which refreshes start from, and the final set, from which the limits are derived.
 * Some of those limits are cached in fields, so a change to the final set takes effect there only
 * through UpdateCachedAttr. The current values are public fields, but the setters are what keeps
 * them within limits and the dependent values in step.
 */
#pragma once

#include <span>

#include "app/battle/actor/actor_attr.h"

namespace zarn {

// Hit points, MP, shield, sanity and resistances of an actor, and the attributes behind them.
class ActorAttrMgr : public Object {
 public:
  static constexpr int32_t MAX_MP_SLOT = AttrSet::MpSlotCount;
  static constexpr int32_t ResistanceCount = static_cast<int32_t>(ActorAttrResistance::Count);

  Ptr<ActorBase> Owner;
  // Overwritten by refreshes, so a lasting change belongs in OriAttr.
  FinalActorAttr FinalAttr;
  ActorAttrBaseSet OriAttr;
  // By MP slot: whether it refills while the last skill belongs to it, and how fast
  std::array<bool, MAX_MP_SLOT> MpRecoverEnableByCurSkill;
  // A factor; the next array is added to 1 and multiplied in, so 0.5 there means half as much
  // again.
  std::array<Fp, MAX_MP_SLOT> MPTimeRecoverRate;
  std::array<Fp, MAX_MP_SLOT> MPTimeRecoverRateAdd;
  // Replaces the base recovery of the slot.
  std::array<Fp, MAX_MP_SLOT> MPRecoverOverride;  // where it isn't 0
  // What an actor near death in PvP has left before it really dies.
  Fp m_deadHp;
  // _HPR is m_HP as a part of _maxHp. Whoever writes m_HP directly must call updateHprCache, or
  // HPR and IsHpMax go stale.
  Fp m_HP, _HPR, _maxHp, _lockedHpr;
  // The delay counts down first; the amount shrinks only after it.
  Fp m_HealableHp, m_HealableHpDelayRemain;  // lost, but may be healed back for a while
  Fp HealableHpDecHPRPerSec, HealableHpDecDelay = 2;
  Fp HealableHpFromDamageRate, HealableHpHealRateByTotalDamage, HealableHpHealRateByAttackerHPMax;
  std::array<Fp, MAX_MP_SLOT> m_MPs, m_MaxMp;
  Fp2 HPClamp;  // from x to y, when y is above 0
  Fp m_San;
  int32_t m_HealthFlaskUseCount = 0, ExtraHealthFlask = 0;
  int32_t m_RebornUseCount = 0, ExtraRebornCount = 0;
  std::array<bool, ResistanceCount> ActorOriResistance{}, ActorResistance{};  // at creation, and now
  // Indexed by faction number; it may be shorter than the number of factions.
  List<Fp> DamageToSpecificFaction;
  Fp m_attackBaseCached;
  // Applies to losses of MP only; below 1 makes them smaller.
  std::array<Fp, MAX_MP_SLOT> MpDecRate;
  Fp m_Shield;

  explicit ActorAttrMgr(Ptr<ActorBase> owner);

  void InitAttr(Ptr<ActorCreateAttr> attrInput);
  void InitResistance(Ptr<ActorCreateAttr> attrInput);
  void UpdateCachedAttr();
  // Needs InitAttr before it, as it recalculates from OriAttr and keeps the MinMp and MPRecover
  // that were copied there.
  void RefreshWithBuffAttr(Ptr<PlayerBuffAttr> buffAttr);
  void FullReset();
  void Update(Fp deltaTime);
  void DebugDump(std::string& sb);

  PROPERTY Fp HP() const { return m_HP; }
  PROPERTY Fp HPR() const { return _HPR; }
  PROPERTY Fp MaxHp() const { return _maxHp; }
  PROPERTY Fp LockedHpr() const { return _lockedHpr; }
  PROPERTY Fp MaxHpWithoutLock() const { return _maxHp; }
  PROPERTY Fp HPRWithoutLock() const { return _HPR; }
  PROPERTY Fp MaxHpBaseOri() const { return OriAttr[EAttrType::MaxHp]; }
  PROPERTY bool IsHPZero() const { return m_HP <= Fp::Zero; }
  PROPERTY bool IsHpMax() const { return _HPR == Fp::One; }
  void SetHP(Fp value) NAMED("SetHP");
  void SetHPToMax();
  // The way to deal damage or heal, as the PvP near-death steps happen here and not in SetHP.
  void ChangeHPBy(Fp delta);
  void updateHprCache();
  void refitHpOnMaxHpChanged(Fp maxHpOld, Fp maxHp, Fp hprOld);

  PROPERTY Fp DeadHP() const { return m_deadHp; }
  // Half of the normal maximum: 500 for a MaxHp of 1000.
  PROPERTY Fp MaxDeadHP() const { return _maxHp * Fp::Point5; }
  void SetDeadHP(Fp value) NAMED("SetDeadHP");

  PROPERTY Fp HealableHp() const { return m_HealableHp; }
  void ChangeHealableHpBy(Fp v, bool refreshDecDelay);
  void healableHpUpdate(Fp deltaTime);

  // Read straight from FinalAttr, unlike MaxHp, so it changes as soon as the attributes do.
  PROPERTY Fp MaxShield() const { return FinalAttr[EAttrType::MaxShield]; }
  PROPERTY Fp Shield() const { return m_Shield; }
  PROPERTY Fp ShieldR() const;
  void SetShield(Fp v) NAMED("SetShield");
  void SetShieldToMax();
  void ChangeShieldBy(Fp delta, Fp& changeResult_out);
  void refitShieldOnMaxShieldChanged(Fp maxShieldOld, Fp maxShield, Fp shieldOld);
  void procShieldBreak();

  PROPERTY int32_t San() const;
  PROPERTY int32_t MinSan() const;
  PROPERTY int32_t MaxSan() const;
  PROPERTY Fp SanR() const;
  void SetSan(Fp value) NAMED("SetSan");
  void ChangeSanBy(Fp delta);

  PROPERTY int32_t HealthFlaskUseCount() const { return m_HealthFlaskUseCount; }
  PROPERTY int32_t MaxHealthFlask() const;
  // Uses are counted instead of what is left, so a higher maximum at once gives more.
  PROPERTY int32_t HealthFlaskRemainCount() const;
  void SetHealthFlaskUseCount(int32_t count) NAMED("SetHealthFlaskUseCount");
  void SetExtraHealthFlaskCount(int32_t count);
  PROPERTY int32_t RebornUseCount() const { return m_RebornUseCount; }
  PROPERTY int32_t RebornMax() const;
  PROPERTY int32_t RebornRemain() const;
  PROPERTY Fp RebornHpRate() const;
  void SetRebornUseCount(int32_t count) NAMED("SetRebornUseCount");
  void SetExtraRebornCount(int32_t count);

  // A slot that doesn't exist holds 0 of 100.
  Fp GetMP(int32_t order) const;
  Fp GetMPMax(int32_t order) const;
  void SetMP(Fp v, int32_t order);
  void ChangeMPBy(Fp delta, int32_t order);
  void ChangeMPWithLowerBound(Fp delta, int32_t order, Fp lowerBound);
  PROPERTY bool IsSpMax() const;
  Fp GetMpRecover(int32_t slot) const;
  void regenMP(Fp deltaTime);

  bool GetResistance(ActorAttrResistance resType) const;
  void SetResistance(ActorAttrResistance resType, bool on);
  HIDDEN void SetResistanceBatchByNames(std::span<bool> resistance, const std::string& resistanceNamesInput, bool on);
  void ResetToOriResistance();

  Fp GetDamageToFaction(int32_t fac) const;
  PROPERTY Fp AttackBase() const { return m_attackBaseCached; }
  // Holds until InitAttr looks the value up again by the owner's base id.
  void SetAttackBase(Fp attack) { m_attackBaseCached = attack; }
};

}  // namespace zarn
