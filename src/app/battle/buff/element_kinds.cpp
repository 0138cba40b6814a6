// Effects on elements, and their damage.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/repeat_clock.h"
#include "app/battle/player/player_obj.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

// The number of an element; 0, and what is none, does nothing.
int32_t ElementOf(const BuffLogic& logic) {
  // The parameter is read afresh on each call, so nothing about the element is cached here.
  const int32_t element = logic.Conf->Int("Element");
  // The upper bound is exclusive because callers index per-element arrays with the result. With an
  // ElementCount of 5, ids 1 to 4 pass, while 5 and -1 both become 0.
  return element > 0 && element < PlayerBuffAttr::ElementCount ? element : 0;
}

// Runs change on the one entry that belongs to the effect's element and leaves slot 0 untouched.
// The array needs at least ElementCount entries, since the id is checked against that count and
// not against N.
template <class T, size_t N> void WithElement(std::array<T, N>& elements, const BuffLogic& logic, auto change) {
  const int32_t element = ElementOf(logic);
  if (element != 0) change(elements[static_cast<size_t>(element)]);
}

// Buffs of the same element add up: 0.1 and 0.2 on element 3 leave 0.3 more in entry 3.
void AddToElement(PlayerBuffAttr::ByElement& elements, const BuffLogic& logic) {
  WithElement(elements, logic, [&](Fp& entry) { entry += logic.Value; });
}

Fp AtLeastZero(Fp x) { return MathFp::max(x, Fp::Zero); }

// What the caster's attributes make of a value, and the victim's of that.
Fp ElementDamage(const BuffLogic& logic, PlayerObj& caster, int32_t element) {
  // The actor is used without a check, so an effect must have one before it asks for damage.
  ActorBase& victim = *logic.Actor();
  const FinalActorAttr &by = caster.Attr->FinalAttr, &on = victim.Attr->FinalAttr;
  // Relies on the enum keeping the attributes of all elements in one run, in the order of their
  // ids: element 3 reads the attribute three places after begin.
  const auto ofElement = [&](const FinalActorAttr& attr, EAttrType begin) {
    return attr[static_cast<EAttrType>(static_cast<int32_t>(begin) + element)];
  };
  Fp damage = logic.Value;
  const Fp attackBase = caster.Attr->AttackBase();
  // Scales by how far attack has grown over its base: 150 over a base of 100 turns 20 into 30. The
  // test also keeps a base of zero out of the division.
  if (attackBase > Fp::One) damage = damage * (by[EAttrType::AtkBase] / attackBase);
  damage = damage * (Fp::One + by[EAttrType::ElementDamAddRatioAll]);
  // Rates of both sides are summed before they multiply, so 0.2 and 0.3 give 1.5 and not 1.56. The
  // floor at zero matters because Deal negates the result: a factor below zero would turn damage
  // into healing.
  damage = damage * AtLeastZero(Fp::One + by[EAttrType::FinalDamAddRate] + on[EAttrType::FinalDamAddRateVictim]);
  damage = damage * AtLeastZero(Fp::One - on[EAttrType::FianlDamReduceRate]);
  damage = damage * AtLeastZero(Fp::One + ofElement(by, EAttrType::ElementDamAddRatioBegin));
  damage = damage * AtLeastZero(Fp::One - ofElement(on, EAttrType::ElementDamReduceRatioBegin));
  // Bonuses for the other side's tags form one factor too: 0.1 from the caster and 0.2 from the
  // victim make 1.3.
  const Fp forTags = caster.BuffMgr->BuffAttr.GetActorTagHitDamageRAdd(&victim) +
                     victim.BuffMgr->BuffAttr.GetActorTagBehitDamageRAdd(&caster);
  return damage * AtLeastZero(Fp::One + forTags);
}

class ElementLogic : public BuffLogic {
 protected:
  // Takes damage as a positive amount and negates it, since the manager expects a change of HP.
  // The root caster is named as its source.
  void Deal(Fp damage, int32_t element) {
    Manager()->BuffChangeHP(this, -damage, static_cast<EAttrElementType>(element), Owner->RootCaster(), false);
  }
};

// One burst with each add.
class BuffLogic_ElementDamage : public ElementLogic {
 public:
  void Start() override { Burst(); }
  void OnRefreshOrAppending() override { Burst(); }

 private:
  // Reckoned anew from the attributes of the moment, so a later add can hit harder than the first.
  // Without a caster or an element nothing is dealt.
  void Burst() {
    const Ptr<PlayerObj> caster = Owner->RootCaster();
    const int32_t element = ElementOf(*this);
    if (caster && element != 0) Deal(ElementDamage(*this, *caster, element), element);
  }
};

// Keeps a damage rate that OnChangeValue reckons, and pays it out in Update one interval at a
// time.
class BuffLogic_ElementDamageOT : public ElementLogic {
 public:
  void Start() override {
    clock.Start(GetOverTimeUpdateInterval());
    OnChangeValue();
  }
  void OnChangeValue() override {
    element = ElementOf(*this);
    const Ptr<PlayerObj> caster = Owner->RootCaster();
    // Without a caster or an element the rate is zero, which also replaces any earlier rate.
    damagePerSec = caster && element != 0 ? ElementDamage(*this, *caster, element) : Fp();
  }
  void Update(Fp time) override {
    // Returns before the clock is asked, so frames in which the actor is dead or the effect held
    // back are not handed to it.
    if (Actor()->Attr->IsHPZero() || IsHeldBack()) return;
    const bool isDynamic = Conf->Text("Dynamic") == "1";
    // A dynamic effect takes its new interval before the due test, but reckons the rate only once
    // a tick is due, right before dealing it.
    if (isDynamic) clock.interval = GetOverTimeUpdateInterval();
    if (!clock.IsDueAfter(time)) return;
    if (isDynamic) OnChangeValue();
    // A rate of 40 per second with an interval of 0.5 deals 20.
    Deal(damagePerSec * clock.interval, element);
  }
  // The total holds the value already: what one of it does per second is its measure.
  void ProcResultImmediateByTotalValueMultipleTime(Fp total) override {
    // Value is the divisor below, so zero has to leave here.
    if (!Owner->SkillCaster() || Value == Fp::Zero) return;
    // With a Value of 10 that makes 15 per second, each unit is worth 1.5, and a total of 100
    // deals 150.
    Deal(damagePerSec / Value * total, element);
  }

 private:
  int32_t element = 0;
  Fp damagePerSec;
  RepeatClock clock;
};

}  // namespace

// Kinds that just add to the actor's sums are given as functions, those with a course of their own
// as classes. Takes names the parameters that a kind reads.
void AddElementKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using Logic = const BuffLogic&;
  using Attr = PlayerBuffAttr&;

  kinds
      .AddSum(Type::ElementDamageAppendAttacker,
              [](Logic logic, Attr sum) { AddToElement(sum.ElementDamageAppendedAttacker, logic); })
      .Takes({"Element"});
  kinds
      .AddSum(Type::ElementDamageAppendVictim,
              [](Logic logic, Attr sum) { AddToElement(sum.ElementDamageAppendedVictim, logic); })
      .Takes({"Element"});
  kinds.AddSum(Type::ElementHitMissProb, [](Logic logic, Attr sum) { AddToElement(sum.ElementHitMissProb, logic); })
      .Takes({"Element"});
  kinds.AddSum(Type::ElementBeHitMissProb, [](Logic logic, Attr sum) { AddToElement(sum.ElementBeHitMissProb, logic); })
      .Takes({"Element"});
  kinds
      .AddSum(Type::ElementWeakness,
              [](Logic logic, Attr sum) {
                // Set and not added: the last buff summed for an element decides, and a value of
                // zero or less clears what an earlier one set.
                WithElement(sum.ElementWeakness, logic, [&](bool& isWeak) { isWeak = logic.Value > Fp::Zero; });
              })
      .Takes({"Element"});
  kinds.Add<BuffLogic_ElementDamage>(Type::ElementDamage).Takes({"Element"});
  kinds.Add<BuffLogic_ElementDamageOT, BuffLogicFlag::Update | BuffLogicFlag::DOT>(Type::ElementDamageOT)
      .Takes({"Element", "Dynamic"});
}

}  // namespace zarn
