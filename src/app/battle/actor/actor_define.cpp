#include "app/battle/actor/actor_define.h"

#include "app/battle/not_built.h"

namespace zarn {

int32_t ActorDefine::CollisionFilterToLayerMask(CollisionFilter) {
  ThrowNotBuilt("ActorDefine.CollisionFilterToLayerMask");
}
const std::string& ActorDefine::MpText() { ThrowNotBuilt("ActorDefine.MpText"); }
const std::string& ActorDefine::HpText() { ThrowNotBuilt("ActorDefine.HpText"); }
const std::string& ActorDefine::SpText() { ThrowNotBuilt("ActorDefine.SpText"); }

}  // namespace zarn
