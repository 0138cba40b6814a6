#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/ref_pool.h"
#include "app/battle/enums/buff_logic_type.h"
#include "engine/core/type.h"

namespace zarn {

// The kinds of effects. Each family of kinds has a source of its own, which adds them:
//
//   kinds.Add<BuffLogic_HpChange>(BuffLogicType::HP);
//   kinds.Add<BuffLogic_FreeMove, BuffLogicFlag::Update>(BuffLogicType::FreeMove).Takes({"SpeedX", "SpeedY"});
//   kinds.AddSum(BuffLogicType::Armor, [](Logic logic, Attr sum) { sum.ArmorAdd += logic.Value; });
class HIDDEN BuffKindTable {
 public:
  using Sum = void (*)(const BuffLogic& logic, PlayerBuffAttr& sum);

  // One kind. The packer refuses parameters that its row doesn't name.
  struct Row {
    Own<IBuffLogicPool> pool;
    std::vector<std::string_view> parameters;
    bool takesAll = false;  // names of other things, or what a function wants

    void Takes(std::vector<std::string_view> names) { parameters = std::move(names); }
    void TakesAll() { takesAll = true; }
    template <class E> void TakesNamesOf() {
      for (const Enumerator& one : TypeOf<E>().enumerators) parameters.push_back(one.name);
    }
  };

  template <std::derived_from<BuffLogic> T, BuffLogicFlag flags = BuffLogicFlag::None> Row& Add(BuffLogicType type) {
    static_assert((flags & NeededBy<T>()) == NeededBy<T>(), "nobody calls what this kind overrides: a flag is missing");
    return AddPool(type, flags, [] { return Ref<BuffLogic>(MakeRef<T>()); });
  }
  // A kind that only adds to the summed attributes, from its value and parameters.
  Row& AddSum(BuffLogicType type, Sum sum, BuffLogicFlag flags = BuffLogicFlag::None);

  const Row* Find(BuffLogicType type) const;
  void ClearPools();

 private:
  template <auto own, auto base, BuffLogicFlag flag> static constexpr BuffLogicFlag IfOverridden() {
    return std::is_same_v<decltype(own), decltype(base)> ? BuffLogicFlag::None : flag;
  }
  template <class T> static constexpr BuffLogicFlag NeededBy() {
    using enum BuffLogicFlag;
    return IfOverridden<&T::CalcWithBuffAttributes, &BuffLogic::CalcWithBuffAttributes, AttrCalc>() |
           IfOverridden<&T::OnBehitStage, &BuffLogic::OnBehitStage, BehitProc>() |
           IfOverridden<&T::OnHitStage, &BuffLogic::OnHitStage, HitProc>() |
           IfOverridden<&T::OnHpChange, &BuffLogic::OnHpChange, HpChangeProc>() |
           IfOverridden<&T::OnKill, &BuffLogic::OnKill, KillProc>() |
           IfOverridden<&T::ProcResultImmediateByTotalValueMultipleTime,
                        &BuffLogic::ProcResultImmediateByTotalValueMultipleTime, DOT>();
  }
  Row& AddPool(BuffLogicType type, BuffLogicFlag flags, std::function<Ref<BuffLogic>()> make);

  std::map<BuffLogicType, Row> rows;
};

const BuffKindTable& AllBuffKinds();

void AddHpKinds(BuffKindTable& kinds);
void AddAttributeKinds(BuffKindTable& kinds);
void AddMpKinds(BuffKindTable& kinds);
void AddElementKinds(BuffKindTable& kinds);
void AddControlKinds(BuffKindTable& kinds);
void AddResistanceKinds(BuffKindTable& kinds);
void AddModifierKinds(BuffKindTable& kinds);
void AddMovementKinds(BuffKindTable& kinds);
void AddReplacementKinds(BuffKindTable& kinds);
void AddScriptKinds(BuffKindTable& kinds);
void AddPositionKinds(BuffKindTable& kinds);
void AddFollowUpKinds(BuffKindTable& kinds);
void AddSkeletalKinds(BuffKindTable& kinds);

}  // namespace zarn
