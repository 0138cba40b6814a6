/*
 * Tells scripts where things are: points of an actor, the ground under a place, and the rectangles
 * of camera and movement, mostly by asking the battle's own helpers.
 */
#include "app/scripts/runtime/places.h"

#include "app/battle/actor/actor_define.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "math/support/pvp_define.h"

namespace zarn {

Fp2 At(const Ptr<ActorBase>& actor, ActorBindPos point) { return actor->GetGlobalPosByBindPosType(point); }

// Only x is mirrored: with a DirFp of -1, an offset of {2, 1} from (10, 0) gives (8, 1).
Fp2 Ahead(const Ptr<ActorBase>& actor, Fp2 offset) { return actor->PositionFp() + Fp2{actor->DirFp() * offset.x, offset.y}; }

Fp2 OnGround(Fp2 place) { return BattleUtils::SnapToGroundSimple(place); }

Spot GroundBelow(Fp2 place, Fp reach) { return BattleUtils::SnapToGround(place, reach) ? Spot(place) : Spot(); }

// Without an actor the height is 0, the same as standing on the ground.
Fp Height(const Ptr<ActorBase>& actor) { return actor ? BattleUtils::GroundHeight(actor->PositionFp()) : Fp::Zero; }

RaycastHit2DWarp Probe(Fp2 from, Fp2 way, Fp length, CollisionFilter filter) {
  return BattleUtils::RayCastGround(from, way, length, ActorDefine::CollisionFilterToLayerMask(filter), false);
}

RectFp MoveBounds() { return BattleBase::Cur->PlayerMoveBounds; }

RectFp View(const Ptr<ActorBase>& actor) {
  const Ptr<CameraDirector> camera = PvpDefine::IsOnlineMode() ? nullptr : BattleBase::Cur->CameraDirector();
  // With a camera the actor isn't touched, so it may be null then.
  if (camera) return RectFp::ToRectFp(camera->GetCurrentViewportRange());
  return ActorFuncUtils::FakeViewportForOnlineMode(actor->PositionFp());
}

}  // namespace zarn
