/*
 * Hands out script objects from one pool per class, found by name, so that they are used again
 * instead of being built each time. GetPool fills the table of pools on first use; Create takes an
 * idle object or makes one through the pool's type, and Release puts it back. ClearAll empties the
 * pools but keeps them in the table.
 */
#include "app/battle/actor/actor_js_factory.h"

#include "app/battle/scripts/actor_js_base.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Ref<ActorJs_base> ActorJsPoolForOneType::Create() {
  FSP_TRACK(231);
  if (m_Pool.empty()) {
    const Any made = ActorJsType->Create();
    return Ref<ActorJs_base>(Cast<ActorJs_base>(made.ToObject()));
  }
  const Ref<ActorJs_base> reused = m_Pool.back();
  m_Pool.pop_back();
  return reused;
}

void ActorJsPoolForOneType::Release(Ref<ActorJs_base> actorJs) {
  FSP_TRACK(232);
  if (m_Pool.Contains(actorJs)) return;
  m_Pool.push_back(actorJs);
  // Create does not set this again, so a reused object comes without an actor, its other fields as
  // they were left.
  actorJs->Actor = nullptr;
}

void ActorJsPoolForOneType::Clear() {
  FSP_TRACK(233);
  m_Pool.clear();
}

void ActorJs_Factory::createPools() {
  FSP_TRACK(235);
  s_PoolList.clear();
  const auto add = [](const std::string& name, const Type& type) {
    // The first class to claim a name keeps it; "base" goes in before all others.
    if (s_PoolList.Find(name) != nullptr) return;
    auto pool = MakeOwn<ActorJsPoolForOneType>();
    pool->ActorJsType = &type;
    s_PoolList.try_emplace(name, std::move(pool));
  };
  const Type& base = TypeOf<ActorJs_base>();
  add("base", base);
  for (const Type* type : AllTypes()) {
    if (type != &base && type->Is(base) && type->CanCreate()) add(Replace(type->Name(), "ActorJs_", ""), *type);
  }
}

Ptr<ActorJsPoolForOneType> ActorJs_Factory::GetPool(const std::string& actionGroupId, const std::string& fallBack) {
  FSP_TRACK(234);
  if (s_PoolList.empty()) createPools();
  Own<ActorJsPoolForOneType>* pool = s_PoolList.Find(actionGroupId);
  // Null only when the fallback has no pool either.
  if (pool == nullptr) pool = s_PoolList.Find(fallBack);
  return pool ? Ptr<ActorJsPoolForOneType>(*pool) : nullptr;
}

void ActorJs_Factory::ClearAll() {
  FSP_TRACK(236);
  ++s_Generation;
  for (auto& [name, pool] : s_PoolList) pool->Clear();
}

}  // namespace zarn
