// Effects on speeds, attributes, armour and resistances.
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/player_buff_attr.h"
#include "engine/core/type.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

// By its exact name; the first member for all other texts.
template <class E> E EnumParam(const BuffLogic& logic, std::string_view key) {
  return ParseEnum<E>(logic.Conf->Text(key)).value_or(E{});
}

// Without these parameters both factors are 1. With a value of 0.2 and "motion" at 0.5, action
// grows by 0.2 and motion by 0.1.
void AddTo(Fp& action, Fp& motion, const BuffLogic& logic) {
  action += logic.Value * logic.Conf->Number("action", 1);
  motion += logic.Value * logic.Conf->Number("motion", 1);
}

// The element is an offset from the first type of a row: if that were type 20, offset 3 would
// change type 23. A first type outside None and Max, or a sum that reaches AttrCount, adds
// nothing.
void AddToAttribute(PlayerBuffAttr& sum, EAttrType first, EAttrElementType offset, Fp value) {
  const int32_t type = static_cast<int32_t>(first) + static_cast<int32_t>(offset);
  if (first > EAttrType::None && first < EAttrType::Max && type < AttrSet::AttrCount) {
    sum.BasicAttr[static_cast<EAttrType>(type)] += value;
  }
}

// The higher priority wins whatever its value, and within one priority the larger value does.
// After 0.5 at priority 1, a 0.2 at priority 2 brings the bound down to 0.2, and another 0.4 at
// priority 2 lifts it to 0.4. The order in which the buffs are summed therefore makes no
// difference.
void RaiseArmorLowerBound(const BuffLogic& logic, PlayerBuffAttr& sum) {
  const int32_t priority = logic.Conf->Int("Priority");
  if (priority < sum.ArmorLowerBoundPriority) return;
  const bool isHigher = priority > sum.ArmorLowerBoundPriority;
  sum.ArmorLowerBound = isHigher ? logic.Value : MathFp::max(sum.ArmorLowerBound, logic.Value);
  sum.ArmorLowerBoundPriority = priority;
}

// Resistances that are not named keep what earlier buffs have set; where several buffs name the
// same one, the last to be summed decides. Each text other than "1" switches it off, and unknown
// names are skipped.
void SwitchResistances(const BuffLogic& logic, PlayerBuffAttr& sum) {
  if (!logic.Conf->ParamSet) return;
  for (const auto& [key, value] : logic.Conf->ParamSet->ParamList) {
    const auto resistance = ParseEnum<ActorAttrResistance>(key);
    if (!resistance || *resistance == ActorAttrResistance::Count) continue;
    sum.AttrResistance[static_cast<size_t>(*resistance)] = value == "1" ? TriState::True : TriState::False;
  }
}

}  // namespace

// Enters each kind with the function that adds its share to the sums. Takes lists the parameter
// names that the function reads, so the two have to be changed together.
void AddAttributeKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using Logic = const BuffLogic&;
  using Attr = PlayerBuffAttr&;

  kinds
      .AddSum(Type::PActSC,
              [](Logic logic, Attr sum) { AddTo(sum.PassiveActTimeRatioModify, sum.PassiveMotionTimeRatioModify, logic); })
      .Takes({"action", "motion"});
  kinds
      .AddSum(Type::AActSC,
              [](Logic logic, Attr sum) { AddTo(sum.ActiveActTimeRatioModify, sum.ActiveMotionTimeRatioModify, logic); })
      .Takes({"action", "motion"});
  kinds.AddSum(Type::MovSC, [](Logic logic, Attr sum) { sum.MoveSpeedAdd += logic.Value; });
  kinds.AddSum(Type::MovSCRatio, [](Logic logic, Attr sum) { sum.MoveSpeedRatio += logic.Value; });
  kinds
      .AddSum(Type::AttrChange,
              [](Logic logic, Attr sum) {
                AddToAttribute(sum, EnumParam<EAttrType>(logic, "Attr"), EAttrElementType::None, logic.Value);
              })
      .Takes({"Attr"});
  kinds
      .AddSum(Type::ElementAttrChange,
              [](Logic logic, Attr sum) {
                AddToAttribute(sum, EnumParam<EAttrType>(logic, "AttrBegin"), EnumParam<EAttrElementType>(logic, "Element"),
                               logic.Value);
              })
      .Takes({"AttrBegin", "Element"});
  // Set and not added: of several such buffs the last one summed decides, with its value rounded
  // to a whole number.
  kinds.AddSum(Type::Inv, [](Logic logic, Attr sum) { sum.Invincipal = MathFpExtra::RoundToInt(logic.Value); });
  kinds.AddSum(Type::Armor, [](Logic logic, Attr sum) { sum.ArmorAdd += logic.Value; });
  kinds.AddSum(Type::ArmorLowBound, RaiseArmorLowerBound).Takes({"Priority"});
  kinds.AddSum(Type::AntiArmorLowBound,
               [](Logic logic, Attr sum) { sum.AntiArmorLowerBound = MathFp::max(sum.AntiArmorLowerBound, logic.Value); });
  kinds.AddSum(Type::ResistanceChange, SwitchResistances).TakesNamesOf<ActorAttrResistance>();
  kinds.AddSum(Type::HurtFreezeRAdd, [](Logic logic, Attr sum) { sum.HurtFreezeRAdd += logic.Value; });
  // HitFlySpeedR adds to the same x, so the two kinds pile up.
  kinds.AddSum(Type::HitBackXRAdd, [](Logic logic, Attr sum) { sum.HitFlySpeedRatioAdd.x += logic.Value; });
  kinds
      .AddSum(Type::HitFlySpeedR,
              [](Logic logic, Attr sum) {
                sum.HitFlySpeedRatioAdd.x += logic.Conf->Number("X") * logic.Value;
                sum.HitFlySpeedRatioAdd.y += logic.Conf->Number("Y") * logic.Value;
              })
      .Takes({"X", "Y"});
}

}  // namespace zarn
