#pragma once

#include <string>
#include <string_view>

#include "app/battle/buff/buff_config.h"

namespace zarn {

// What one entry of a buff does to its actor. Pooled by kind, with the fields that the last use left: a kind
// sets what it relies on in `Init` or `Start`.
class BuffLogic : public Object {
 public:
  Ptr<Buff> Owner;
  Fp Value;  // of the entry, with the buff's stack and strength
  Ref<BuffLogicConf> Conf;
  uint32_t LogicFlag = 0;
  HIDDEN IBuffLogicPool* Pool = nullptr;

  PROPERTY Ptr<ActorBase> Actor() const;

  virtual void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf);
  virtual void Start() {}
  virtual void OnRecycle();
  virtual void Update(Fp) {}
  virtual void Finish() {}
  virtual void OnRefreshOrAppending() {}
  virtual void OnChangeValue() {}
  virtual void CalcWithBuffAttributes(PlayerBuffAttr&) {}
  virtual void ProcResultImmediateByTotalValueMultipleTime(Fp) {}
  virtual std::string GetValueText(const std::string& format, Fp value) const;

  // Events of the battle, for kinds whose flags ask for them.
  HIDDEN virtual void OnBehitStage(PlayerHitResultCalcStage, Ptr<ActorHitResult>) {}
  HIDDEN virtual void OnHitStage(PlayerHitResultCalcStage, Ptr<ActorHitResult>) {}
  HIDDEN virtual void OnHpChange(Fp) {}
  HIDDEN virtual void OnKill(Ptr<PlayerObj>) {}

  Fp GetOverTimeUpdateInterval() const;

 protected:
  // For kinds that honour `OnlyUpdateWhenBattleRun`.
  bool IsHeldBack() const;
  Ptr<BuffMgr> Manager() const;
};

// The effects of one kind.
class IBuffLogicPool : public Object {
 public:
  PROPERTY virtual BuffLogicType GetLogicType() const = 0;
  virtual Ref<BuffLogic> CreateLogic() = 0;
  virtual void ReleaseLogic(const Ref<BuffLogic>& logic) = 0;
  PROPERTY virtual uint32_t LogicFlags() const = 0;
  virtual void Clear() = 0;
};

struct BuffLogicFactory {
  static Ptr<IBuffLogicPool> GetPool(BuffLogicType buffType);          // none for kinds that do nothing
  static Ref<BuffLogic> CreateBuffLogic(BuffLogicType buffType);       // none likewise
  static void ClearPools();
};

}  // namespace zarn
