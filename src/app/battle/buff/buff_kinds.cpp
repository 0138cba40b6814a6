/*
 * Keeps a row for each registered type of buff logic, with the pool that creates and takes back
 * its objects. Kinds with a class of their own and kinds that are just a summing function both end
 * in AddPool. CreateLogic marks each object with its pool, and ReleaseLogic ignores objects that
 * bear another mark.
 */
#include "app/battle/buff/buff_kinds.h"

#include "app/battle/buff/player_buff_attr.h"

namespace zarn {
namespace {

class BuffLogicPool : public IBuffLogicPool {
 public:
  using Make = std::function<Ref<BuffLogic>()>;
  BuffLogicPool(BuffLogicType type, BuffLogicFlag flags, Make make)
      : type(type), flags(static_cast<uint32_t>(flags)), make(std::move(make)) {}

  BuffLogicType GetLogicType() const override { return type; }
  uint32_t LogicFlags() const override { return flags; }
  Ref<BuffLogic> CreateLogic() override {
    Ref<BuffLogic> logic = idle.Take(make);
    logic->Pool = this;
    return logic;
  }
  void ReleaseLogic(const Ref<BuffLogic>& logic) override {
    if (logic->Pool != this) return;
    // Comes before the object is given back, so that an idle logic no longer points to its buff or
    // config.
    logic->OnRecycle();
    idle.Give(logic);
  }
  void Clear() override { idle.Clear(); }

 private:
  const BuffLogicType type;
  const uint32_t flags;
  const Make make;
  RefPool<BuffLogic> idle;
};

class SumLogic : public BuffLogic {
 public:
  explicit SumLogic(BuffKindTable::Sum sum) : sum(sum) {}
  void CalcWithBuffAttributes(PlayerBuffAttr& buffAttr) override { sum(*this, buffAttr); }

 private:
  const BuffKindTable::Sum sum;
};

}  // namespace

BuffKindTable::Row& BuffKindTable::AddPool(BuffLogicType type, BuffLogicFlag flags, std::function<Ref<BuffLogic>()> make) {
  // Adding a type again replaces its pool but keeps its parameter names. The returned reference
  // outlasts later additions, as a std::map doesn't move its elements.
  Row& row = rows[type];
  row.pool = MakeOwn<BuffLogicPool>(type, flags, std::move(make));
  return row;
}

BuffKindTable::Row& BuffKindTable::AddSum(BuffLogicType type, Sum sum, BuffLogicFlag flags) {
  // AttrCalc is added here because AddSum doesn't pass through the check of overridden methods in
  // Add.
  return AddPool(type, flags | BuffLogicFlag::AttrCalc, [sum] { return Ref<BuffLogic>(MakeRef<SumLogic>(sum)); });
}

const BuffKindTable::Row* BuffKindTable::Find(BuffLogicType type) const {
  const auto found = rows.find(type);
  return found == rows.end() ? nullptr : &found->second;
}

void BuffKindTable::ClearPools() {
  for (auto& [type, row] : rows) row.pool->Clear();
}

}  // namespace zarn
