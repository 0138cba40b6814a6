#include "app/battle/buff/player_buff_attr.h"

#include "app/battle/not_built.h"

namespace zarn {

PlayerBuffAttr::PlayerBuffAttr() {}
void PlayerBuffAttr::SetZero() { NOT_BUILT("PlayerBuffAttr.SetZero"); }
Fp PlayerBuffAttr::GetActorTagHitDamageRAdd(Ptr<ActorBase>) const {
  NOT_BUILT("PlayerBuffAttr.GetActorTagHitDamageRAdd");
  return {};
}
Fp PlayerBuffAttr::GetActorTagBehitDamageRAdd(Ptr<ActorBase>) const {
  NOT_BUILT("PlayerBuffAttr.GetActorTagBehitDamageRAdd");
  return {};
}

}  // namespace zarn
