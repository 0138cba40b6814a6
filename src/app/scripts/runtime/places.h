#pragma once

#include "app/scripts/runtime/bullets.h"
#include "fixed/rect_fp.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

// Points of an actor; errors without one.
Fp2 At(const Ptr<ActorBase>& actor, ActorBindPos point);
inline Fp2 Center(const Ptr<ActorBase>& actor) { return At(actor, ActorBindPos::Center); }
inline Fp2 HitCenter(const Ptr<ActorBase>& actor) { return At(actor, ActorBindPos::BehitBoxCenter); }
// Away from where it stands; x counts towards its front.
Fp2 Ahead(const Ptr<ActorBase>& actor, Fp2 offset);

Fp2 OnGround(Fp2 place);                // let down to the ground; the same place when there is none
Spot GroundBelow(Fp2 place, Fp reach);  // none when there is none so near
Fp Height(const Ptr<ActorBase>& actor);  // above the ground; 100 above none
RaycastHit2DWarp Probe(Fp2 from, Fp2 way, Fp length, CollisionFilter filter);

RectFp MoveBounds();  // where players may go
inline Fp2 Middle(const RectFp& rect) { return rect.center(); }
// What the camera shows. Cameras differ online: there it is a rectangle around the actor, and also without one.
RectFp View(const Ptr<ActorBase>& actor);

}  // namespace zarn
