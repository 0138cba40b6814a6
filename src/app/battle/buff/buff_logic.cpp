/*
 * Holds the shared behaviour of buff logics and the factory that hands them out by type. The table
 * of kinds is built on first use by the Add functions of the families. CreateBuffLogic takes an
 * object from the pool of its type and gives it that pool's flags; Init must follow before
 * anything that reads Owner or Conf.
 */
#include "app/battle/buff/buff_logic.h"

#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "engine/core/format.h"

namespace zarn {

Ptr<ActorBase> BuffLogic::Actor() const { return Owner->Actor; }

Ptr<BuffMgr> BuffLogic::Manager() const { return Owner->Owner; }

void BuffLogic::Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) {
  Owner = owner;
  Value = value;
  Conf = conf;
}

void BuffLogic::OnRecycle() {
  Owner = nullptr;
  Conf = nullptr;
}

// The format is a set of marks in any order, not a pattern. With "+%" a value of 0.25 reads
// "+25%", and with "-%" it reads "-25%", because the minus mark flips the sign of the value. Zero
// counts as positive, so "+" gives "+0".
std::string BuffLogic::GetValueText(const std::string& format, Fp value) const {
  const auto has = [&](char c) { return format.find(c) != std::string::npos; };
  if (has('-')) value = -value;
  if (has('%')) value = value * 100;
  const int32_t whole = static_cast<int32_t>(value);
  return (whole >= 0 && has('+') ? "+" : "") + std::to_string(whole) + (has('%') ? "%" : "");
}

Fp BuffLogic::GetOverTimeUpdateInterval() const {
  // An override of zero or less counts as none, and the entry's own interval holds.
  const Fp override = Owner->OverrideBuffLogicDamageInterval;
  return override > Fp::Zero ? override : Conf->OverTimeUpdateIntervalFp;
}

bool BuffLogic::IsHeldBack() const {
  // Outside a battle nothing is held back.
  return Conf->OnlyUpdateWhenBattleRun && BattleBase::Cur && BattleBase::Cur->BattleState != BattleState::Run;
}

namespace {

class BuffLogic_Null : public BuffLogic {};

BuffKindTable& Kinds() {
  // A local static is initialised once, at the first call; after that ClearPools empties the pools
  // but leaves the rows.
  static BuffKindTable kinds = [] {
    BuffKindTable table;
    table.Add<BuffLogic_Null>(BuffLogicType::None);
    for (const auto add :
         {AddHpKinds, AddAttributeKinds, AddMpKinds, AddElementKinds, AddControlKinds, AddResistanceKinds, AddModifierKinds,
          AddMovementKinds, AddReplacementKinds, AddScriptKinds, AddPositionKinds, AddFollowUpKinds, AddSkeletalKinds}) {
      add(table);
    }
    return table;
  }();
  return kinds;
}

}  // namespace

const BuffKindTable& AllBuffKinds() { return Kinds(); }

Ptr<IBuffLogicPool> BuffLogicFactory::GetPool(BuffLogicType buffType) {
  const BuffKindTable::Row* row = Kinds().Find(buffType);
  return row == nullptr ? nullptr : Ptr<IBuffLogicPool>(row->pool);
}

Ref<BuffLogic> BuffLogicFactory::CreateBuffLogic(BuffLogicType buffType) {
  const Ptr<IBuffLogicPool> pool = GetPool(buffType);
  if (!pool) return {};
  Ref<BuffLogic> logic = pool->CreateLogic();
  logic->LogicFlag = pool->LogicFlags();
  return logic;
}

void BuffLogicFactory::ClearPools() { Kinds().ClearPools(); }

}  // namespace zarn
