#include "app/battle/actor/actor_js_factory.h"

#include "app/battle/scripts/actor_js_base.h"

namespace zarn {

Ref<ActorJs_base> ActorJsPoolForOneType::Create() {
  if (m_Pool.empty()) return make();
  Ref<ActorJs_base> reused = m_Pool.back();
  m_Pool.pop_back();
  return reused;
}

void ActorJsPoolForOneType::Release(Ref<ActorJs_base> actorJs) {
  if (!actorJs || m_Pool.Contains(actorJs)) return;
  actorJs->Actor = nullptr;
  m_Pool.push_back(actorJs);
}

void ActorJsPoolForOneType::Clear() { m_Pool.clear(); }

OrderedMap<std::string, Own<ActorJsPoolForOneType>>& ActorJs_Factory::Pools() {
  static auto pools = [] {
    OrderedMap<std::string, Own<ActorJsPoolForOneType>> made;
    made.try_emplace("base", MakeOwn<ActorJsPoolForOneType>([] { return MakeRef<ActorJs_base>(); }));
    return made;
  }();
  return pools;
}

void ActorJs_Factory::Register(const std::string& name, ActorJsPoolForOneType::Make make) {
  Pools().try_emplace(name, MakeOwn<ActorJsPoolForOneType>(make));
}

Ptr<ActorJsPoolForOneType> ActorJs_Factory::GetPool(const std::string& actionGroupId, const std::string& fallBack) {
  Own<ActorJsPoolForOneType>* pool = Pools().Find(actionGroupId);
  if (pool == nullptr) pool = Pools().Find(fallBack);
  return pool ? Ptr<ActorJsPoolForOneType>(*pool) : nullptr;
}

void ActorJs_Factory::ClearAll() {
  for (auto& [name, pool] : Pools()) pool->Clear();
}

}  // namespace zarn
