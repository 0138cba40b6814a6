#pragma once

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"

namespace zarn {

// The attributes of monsters by level. Between the levels of the table they are interpolated.
class MonsterAttrConfCache : public Object {
 public:
  MonsterAttrConfCache();

  PROPERTY static Ptr<MonsterAttrConfCache> Instance();
  static void ClearCache();
  Ref<MonsterAttrConfigFixedPointWrap> GetMonsterAttr(uint32_t attrId, int32_t level) const;  // null below the lowest

  HIDDEN OrderedMap<uint32_t, List<Ref<MonsterAttrConfigFixedPointWrap>>> ConfigByIdx;
};

}  // namespace zarn
