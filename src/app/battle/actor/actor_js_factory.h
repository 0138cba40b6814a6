#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"

namespace zarn {

// The idle script objects of one kind.
class ActorJsPoolForOneType : public Object {
 public:
  using Make = Ref<ActorJs_base> (*)();

  HIDDEN explicit ActorJsPoolForOneType(Make make) : make(make) {}
  Ref<ActorJs_base> Create();
  void Release(Ref<ActorJs_base> actorJs);  // nothing when it is here already
  void Clear();

  HIDDEN List<Ref<ActorJs_base>> m_Pool;

 private:
  Make make;
};

// The kinds of script objects by the names that actors know them by; "base" is always there.
class ActorJs_Factory {
 public:
  HIDDEN static void Register(const std::string& name, ActorJsPoolForOneType::Make make);
  static Ptr<ActorJsPoolForOneType> GetPool(const std::string& actionGroupId, const std::string& fallBack);
  static void ClearAll();

 private:
  static OrderedMap<std::string, Own<ActorJsPoolForOneType>>& Pools();
};

}  // namespace zarn
