#include "app/battle/buff/player_buff_attr.h"

#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

Fp SumForTags(const List<zarn::ActorTagHitDamageRatio>& ratios, Ptr<ActorBase> actor) {
  Fp sum;
  for (const zarn::ActorTagHitDamageRatio& ratio : ratios) {
    if (actor->TagMgr->HasTag(ratio.Tag)) sum += ratio.DamageR;
  }
  return MathFp::max(sum, -1);
}

}  // namespace

void PlayerBuffAttr::SetZero() {
  // These outlast a rebuild.
  List<PlayerBuffResistance> resistances = std::move(BuffResistance);
  std::string hitEffect = std::move(HitEffectOverride);
  *this = PlayerBuffAttr();
  BuffResistance = std::move(resistances);
  HitEffectOverride = std::move(hitEffect);
  for (PlayerBuffResistance& resistance : BuffResistance) resistance.SetZero();
}

Fp PlayerBuffAttr::GetActorTagHitDamageRAdd(Ptr<ActorBase> target) const {
  return SumForTags(ActorTagHitDamageRatioList, target);
}

Fp PlayerBuffAttr::GetActorTagBehitDamageRAdd(Ptr<ActorBase> attacker) const {
  return SumForTags(ActorTagBeHitDamageRatioList, attacker);
}

}  // namespace zarn
