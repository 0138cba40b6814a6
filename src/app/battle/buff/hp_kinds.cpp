// Effects on hit points and shields.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/repeat_clock.h"
#include "app/battle/player/player_obj.h"

namespace zarn {
namespace {

// Needs an actor; effects that may lack one test Actor() first.
ActorAttrMgr& AttrOf(const BuffLogic& logic) { return *logic.Actor()->Attr; }

class HpLogic : public BuffLogic {
 protected:
  // The root caster is the source unless a kind names another through the second overload. A
  // negative delta is damage.
  void ChangeHp(Fp delta) { ChangeHp(delta, Owner->RootCaster()); }
  void ChangeHp(Fp delta, Ptr<ActorBase> caster) {
    Manager()->BuffChangeHP(this, delta, EAttrElementType::None, caster, false);
  }
};

// ---- At once, and again with each add

class InstantLogic : public HpLogic {
 public:
  void Start() override { Apply(); }
  void OnRefreshOrAppending() override { Apply(); }

 private:
  virtual void Apply() = 0;
};

class BuffLogic_HpChange : public InstantLogic {
  void Apply() override { ChangeHp(Value); }
};

// A share of maximum HP: -0.1 of 500 takes 50. Actors at zero HP are left out, so a positive share
// gives them nothing back.
class BuffLogichpChangeRatio : public InstantLogic {
  void Apply() override {
    if (Actor() && !AttrOf(*this).IsHPZero()) ChangeHp(Value * AttrOf(*this).MaxHp());
  }
};

// Works on what is left, so repeats shrink: if each loss counts in full, -0.5 takes 100 down to 50
// and then to 25.
class BuffLogic_HpChangeRatioCur : public InstantLogic {
  void Apply() override {
    if (Actor() && !AttrOf(*this).IsHPZero()) ChangeHp(Value * AttrOf(*this).HP());
  }
};

// Kinds supply Gain, which the actor's ShieldAddRatio multiplies: a gain of 100 at 1.2 changes the
// shield by 120.
class ShieldLogic : public InstantLogic {
  void Apply() override {
    if (AttrOf(*this).IsHPZero()) return;
    // The call needs this output, but nothing here reads it.
    Fp applied;
    AttrOf(*this).ChangeShieldBy(Gain() * Manager()->BuffAttr.ShieldAddRatio, applied);
  }
  virtual Fp Gain() const = 0;
};

class BuffLogic_ShieldChange : public ShieldLogic {
  Fp Gain() const override { return Value; }
};

class BuffLogic_ShieldChangeRatio : public ShieldLogic {
  Fp Gain() const override { return Value * AttrOf(*this).MaxShield(); }
};

// ---- Over time: whole intervals, at most one in a frame, and one more at the end

class OverTimeLogic : public HpLogic {
 public:
  void Start() override { clock.Start(GetOverTimeUpdateInterval()); }
  void Update(Fp time) override {
    // The clock is asked last, so frames at zero HP or held back are not handed to it.
    if (AttrOf(*this).IsHPZero() || IsHeldBack() || !clock.IsDueAfter(time)) return;
    ChangeHp(PerSecond() * clock.interval, Source());
  }
  void Finish() override {
    if (AttrOf(*this).IsHPZero()) return;
    // Pays a whole last interval, however long ago the latest tick was.
    ChangeHp(PerSecond() * LastInterval(), Source());
    clock.Restart();
  }
  // The next buff may end before this effect starts: then it deals nothing, whoever had it before.
  void OnRecycle() override {
    HpLogic::OnRecycle();
    clock = {};
  }

 private:
  virtual Fp PerSecond() const = 0;
  virtual Fp LastInterval() const { return clock.interval; }
  virtual Ptr<ActorBase> Source() const { return Owner->RootCaster(); }

  RepeatClock clock;
};

class BuffLogic_HpOverTime : public OverTimeLogic {
 public:
  // The total already includes the time, so no interval is applied.
  void ProcResultImmediateByTotalValueMultipleTime(Fp total) override { ChangeHp(total); }

 private:
  Fp PerSecond() const override { return Value; }
};

// Kinds whose amount is reckoned when the value changes.
class FixedRateLogic : public OverTimeLogic {
 public:
  // The rate must be cleared before OnChangeValue, because some kinds leave it as it is when they
  // find no skill caster; the rate of an earlier buff would then live on.
  void Start() override {
    OverTimeLogic::Start();
    deltaHPPerSec = {};
    OnChangeValue();
  }
  void OnRecycle() override {
    OverTimeLogic::OnRecycle();
    // Clearing the clock alone is not enough: a kind whose LastInterval does not come from the
    // clock would still pay the old rate in Finish.
    deltaHPPerSec = {};
  }

 protected:
  Fp deltaHPPerSec;

 private:
  Fp PerSecond() const override { return deltaHPPerSec; }
};

class BuffLogic_HpRatioOverTime : public FixedRateLogic {
 public:
  // Maximum HP is read here and not at each tick, so a later change of it counts from the next
  // call on.
  void OnChangeValue() override { deltaHPPerSec = Value * AttrOf(*this).MaxHp(); }
  void ProcResultImmediateByTotalValueMultipleTime(Fp total) override { ChangeHp(total * AttrOf(*this).MaxHp()); }
};

class BuffLogic_HpChangeFromSkillOverTime : public FixedRateLogic {
 public:
  void OnChangeValue() override {
    // If the skill caster is gone when the value changes, the last rate goes on.
    if (Owner->SkillCaster()) deltaHPPerSec = Value * Attack();
  }
  void ProcResultImmediateByTotalValueMultipleTime(Fp total) override {
    if (Owner->SkillCaster()) ChangeHp(total * Attack());
  }

 protected:
  // Reads the skill caster unchecked, so callers test for it first.
  Fp Attack() const { return Owner->SkillCaster()->Attr->FinalAttr[EAttrType::AtkBase]; }
};

class BuffLogic_HpChangeFromAttackOverTime : public BuffLogic_HpChangeFromSkillOverTime {
 public:
  void OnChangeValue() override {
    // An attack of zero or less leaves the rate as it was, too.
    if (Owner->SkillCaster() && Attack() > Fp::Zero) deltaHPPerSec = Value * Attack();
  }

 private:
  // The last payment goes by the configured interval, not by the one the clock was started with.
  Fp LastInterval() const override { return Conf->OverTimeUpdateIntervalFp; }
  Ptr<ActorBase> Source() const override { return Owner->Caster(); }
};

}  // namespace

void AddHpKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using enum BuffLogicFlag;

  kinds.Add<BuffLogic_HpChange>(Type::HP);
  kinds.Add<BuffLogichpChangeRatio>(Type::HPRatio);
  kinds.Add<BuffLogic_HpChangeRatioCur>(Type::HPRatioCur);
  kinds.Add<BuffLogic_ShieldChange, Shield>(Type::ShieldChange);
  kinds.Add<BuffLogic_ShieldChangeRatio, Shield>(Type::ShieldChangeRatio);

  kinds.Add<BuffLogic_HpChangeFromSkillOverTime, Update | DOT>(Type::HPSkillOT);
  kinds.Add<BuffLogic_HpChangeFromAttackOverTime, Update | DOT>(Type::HPAttOT);
  kinds.Add<BuffLogic_HpOverTime, Update | DOT>(Type::HPOT);
  kinds.Add<BuffLogic_HpRatioOverTime, Update | DOT>(Type::HPRatioOT);

  kinds.AddSum(Type::HPMax, [](const BuffLogic& logic, PlayerBuffAttr& sum) { sum.HPMax += logic.Value; });
  // A share of MaxHpBaseOri, so two buffs of 0.1 on 1000 add 100 each and do not build on one
  // another.
  kinds.AddSum(Type::HPMaxRatio,
               [](const BuffLogic& logic, PlayerBuffAttr& sum) { sum.HPMax += logic.Value * AttrOf(logic).MaxHpBaseOri(); });
  kinds.AddSum(
      Type::ShieldMaxChangeRatioByHPMax,
      [](const BuffLogic& logic, PlayerBuffAttr& sum) { sum.ShieldMax += logic.Value * AttrOf(logic).MaxHpBaseOri(); },
      Shield);
  kinds.AddSum(
      Type::ShieldMaxChange, [](const BuffLogic& logic, PlayerBuffAttr& sum) { sum.ShieldMax += logic.Value; }, Shield);
  // Clamps are set and not merged: of several, HPRClamp included, the one summed last holds.
  // Without Max there is no upper limit in practice.
  kinds
      .AddSum(Type::HPClamp,
              [](const BuffLogic& logic, PlayerBuffAttr& sum) {
                sum.HPClamp = {logic.Conf->Number("Min"), logic.Conf->Number("Max", Fp::MaxValue)};
              })
      .Takes({"Min", "Max"});
  kinds
      .AddSum(Type::HPRClamp,
              [](const BuffLogic& logic, PlayerBuffAttr& sum) {
                const Fp maxHp = AttrOf(logic).MaxHp();
                // Both limits are shares of maximum HP, the lower one scaled by Value: with Min
                // 0.2, Max 0.8, a Value of 1.5 and 1000 HP they are 300 and 800.
                sum.HPClamp = {logic.Conf->Number("Min") * logic.Value * maxHp, logic.Conf->Number("Max", 1) * maxHp};
              })
      .Takes({"Min", "Max"});
}

}  // namespace zarn
