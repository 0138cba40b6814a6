// Effects on MP.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/player_buff_attr.h"

namespace zarn {
namespace {

// The entry of the slot that a parameter names; one that nobody reads when there is no such slot.
Fp& SlotOf(PlayerBuffAttr::ByMpSlot& slots, const BuffLogic& logic, const char* key) {
  static Fp none;
  const int32_t slot = logic.Conf->Int(key);
  return slot >= 0 && slot < AttrSet::MpSlotCount ? slots[static_cast<size_t>(slot)] : none;
}

class BuffLogic_MPChangeOT : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    constexpr Fp noBound = -999999;
    slot = owner->ParamSet->GetI("Slot", conf->Int("Slot"));
    lowerBound = owner->ParamSet->GetFp("LowerBound", conf->Number("LowerBound", noBound));
  }
  void Update(Fp time) override {
    if (Actor()->Attr->IsHPZero() || IsHeldBack()) return;
    Actor()->Attr->ChangeMPWithLowerBound(time * Value, slot, lowerBound);
  }

 private:
  int32_t slot = 0;
  Fp lowerBound;
};

}  // namespace

void AddMpKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using Logic = const BuffLogic&;
  using Attr = PlayerBuffAttr&;

  kinds.AddSum(Type::MPGainRAdd, [](Logic logic, Attr sum) { sum.MPGainRAdd += logic.Value; });
  kinds
      .AddSum(Type::MPTimeRecoverRate,
              [](Logic logic, Attr sum) { SlotOf(sum.MPRecoverRate, logic, "group") = logic.Value; })
      .Takes({"group"});
  kinds
      .AddSum(Type::MPTimeRecoverRateAdd,
              [](Logic logic, Attr sum) { SlotOf(sum.MPRecoverRateAdd, logic, "group") += logic.Value; })
      .Takes({"group"});
  kinds.AddSum(Type::MpMaxAdd, [](Logic logic, Attr sum) { SlotOf(sum.MPMaxAdd, logic, "group") += logic.Value; })
      .Takes({"group"});
  kinds.AddSum(Type::MpDecR, [](Logic logic, Attr sum) { SlotOf(sum.MpDecRate, logic, "mpslot") *= Fp::One + logic.Value; })
      .Takes({"mpslot"});
  kinds.Add<BuffLogic_MPChangeOT, BuffLogicFlag::Update>(Type::MPChangeOT).Takes({"Slot", "LowerBound"});
}

}  // namespace zarn
