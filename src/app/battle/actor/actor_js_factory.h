#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"

namespace zarn {

struct Type;

// The idle script objects of one class.
class ActorJsPoolForOneType : public Object {
 public:
  List<Ref<ActorJs_base>> m_Pool;
  const Type* ActorJsType = nullptr;

  Ref<ActorJs_base> Create();
  void Release(Ref<ActorJs_base> actorJs);  // nothing when it is here already
  void Clear();
};

// Script objects by the names that actors know them by. Each class derived from ActorJs_base has a pool: that of
// ActorJs_firebullet is "firebullet", and "base" is always there.
class ActorJs_Factory {
 public:
  // Counts how often everything began anew: with each battle, on all clients alike.
  HIDDEN static inline int32_t s_Generation = 0;
  HIDDEN static inline OrderedMap<std::string, Own<ActorJsPoolForOneType>> s_PoolList;

  static Ptr<ActorJsPoolForOneType> GetPool(const std::string& actionGroupId, const std::string& fallBack);
  static void createPools();
  static void ClearAll();
};

}  // namespace zarn
