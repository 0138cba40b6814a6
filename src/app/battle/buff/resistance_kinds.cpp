// Effects that keep buffs with some tags away, or weaken them.
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/buff_tags.h"
#include "app/battle/buff/player_buff_attr.h"

namespace zarn {
namespace {

// The entries of the tags that a parameter lists; unknown names have none.
void ForEachTag(const BuffLogic& logic, PlayerBuffAttr& sum, auto change) {
  const Ptr<GameTagNameGroup> tags = BuffTagAsset::GetTagGroup();
  for (const std::string& name : logic.Conf->Names("tags")) {
    const int32_t tag = tags->TagIndexByTagName(name);
    if (tag < 0 || tag >= sum.BuffResistance.Count()) continue;
    PlayerBuffResistance& entry = sum.BuffResistance[static_cast<size_t>(tag)];
    entry.Enable = true;
    change(entry);
  }
}

template <Fp PlayerBuffResistance::*factor> void Weaken(const BuffLogic& logic, PlayerBuffAttr& sum) {
  ForEachTag(logic, sum, [&](PlayerBuffResistance& entry) { entry.*factor *= Fp::One - logic.Value; });
}

}  // namespace

void AddResistanceKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  constexpr BuffLogicFlag flag = BuffLogicFlag::BuffResistance;

  kinds
      .AddSum(
          Type::BuffResist,
          [](const BuffLogic& logic, PlayerBuffAttr& sum) {
            ForEachTag(logic, sum, [](PlayerBuffResistance& entry) { entry.ResistAdd = true; });
          },
          flag)
      .Takes({"tags"});
  kinds.AddSum(Type::BuffResistStr, Weaken<&PlayerBuffResistance::ResistStr>, flag).Takes({"tags"});
  kinds.AddSum(Type::BuffResistTime, Weaken<&PlayerBuffResistance::ResistTime>, flag).Takes({"tags"});
  kinds.AddSum(Type::BuffResistPassProb, Weaken<&PlayerBuffResistance::ResistPassProb>, flag).Takes({"tags"});
  kinds.AddSum(Type::BuffAttackerResistPassProb, Weaken<&PlayerBuffResistance::AttackerResistPassProb>, flag)
      .Takes({"tags"});
}

}  // namespace zarn
