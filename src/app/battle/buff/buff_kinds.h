#pragma once

#include <concepts>
#include <functional>
#include <map>

#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/ref_pool.h"

namespace zarn {

// The kinds of effects. Each family of kinds has a source of its own, which adds them:
//
//   kinds.Add<BuffLogic_HpChange>(BuffLogicType::HP);
//   kinds.AddSum(BuffLogicType::Armor, [](Logic logic, Attr sum) { sum.ArmorAdd += logic.Value; });
class HIDDEN BuffKindTable {
 public:
  using Sum = void (*)(const BuffLogic& logic, PlayerBuffAttr& sum);

  template <std::derived_from<BuffLogic> T> void Add(BuffLogicType type, BuffLogicFlag flags = BuffLogicFlag::None) {
    AddPool(type, flags, [] { return Ref<BuffLogic>(MakeRef<T>()); });
  }
  // A kind that only adds to the summed attributes, from its value and parameters.
  void AddSum(BuffLogicType type, Sum sum, BuffLogicFlag flags = BuffLogicFlag::None);

  IBuffLogicPool* Find(BuffLogicType type) const;
  void ClearPools();

 private:
  void AddPool(BuffLogicType type, BuffLogicFlag flags, std::function<Ref<BuffLogic>()> make);

  std::map<BuffLogicType, Own<IBuffLogicPool>> pools;
};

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
