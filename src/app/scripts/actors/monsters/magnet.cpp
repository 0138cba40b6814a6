/*
 * Lets two actors of the "citie" kind pull or push each other, and makes the bullets for when they
 * clamp or hit a wall. Each call looks for the partner anew, and their facing decides: the same
 * way means pull, opposite ways mean push. An actor moves only itself, so the full effect needs
 * the call on both. The distance of the last pull stays in the actor's script and sets the length
 * of a later push. Bullet kinds that rebound are registered here too.
 */
#include "app/scripts/actors/monsters/magnet.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

// Gives one ally inside the box described by the call's parameters, or null, on which the callers
// do nothing.
Ptr<ActorBase> FindPartner(const ActorCall& c) {
  Scan scan{HalfBox(c.p), ActorTargetSort::Default, ActorTargetFactionFilter::ally, Need(c.p)};
  scan.filter.InvincipalMax = 10;
  return ScanOne(c.actor, scan);
}

bool FaceSameWay(const Ptr<ActorBase>& a, const Ptr<ActorBase>& b) { return a->DirFp() == b->DirFp(); }

// Positive when the partner is to the right in world x, whichever way the actor faces.
Fp Side(const ActorCall& c, const Ptr<ActorBase>& partner) {
  return MathFp::sign(partner->PositionFp().x - c.actor->PositionFp().x);
}

// The keys are parameter names that hold the effects, and these are shown at the calling actor
// alone. On a pull the left one of the pair shows blue with combineEffect turned and high, the
// right one red with it unturned and low, so the two calls complete each other.
void ShowForce(const ActorCall& c, const Ptr<ActorBase>& partner) {
  const Fp2 low = At(c.actor, ActorBindPos::Origin), high = low + Fp2(0, 1.3_fp);
  const auto show = [&](const char* key, Fp2 at, Fp rotation = {}, Fp face = 1) {
    PlayEffect(c.actor, c.p.GetS(key),
               {.at = at,
                .scale = {face, 1},
                .rotation = rotation,
                .layer = static_cast<int32_t>(LayerHelper::ESortingLayer::NearEffectBack)});
  };
  if (!FaceSameWay(c.actor, partner)) {
    show("pulseEffect", high, 180);
    show("blueEffect", low);
    show("moveEffect", low);
    return;
  }
  const bool isRight = Side(c, partner) > 0;
  show("combineEffect", isRight ? high : low, isRight ? 180 : 0);
  show(isRight ? "blueEffect" : "redEffect", low);
  show("moveEffect", low, 0, isRight ? -1 : 1);
}

// Two that draw each other near end 5 apart.
void DrawOrPush(ActorCall& c) {
  AddMotionData motion;
  motion.MotionType = MotionTypeOf(c);
  motion.IsGlobalDelta = true;
  motion.EaseMode = MotionEaseMode::EaseIn;
  motion.DurationEx = c.p.GetFp("Duration");
  const std::string ended = c.p.GetS("RemoveBuff");
  const Ptr<ActorBase> partner = FindPartner(c);
  if (!partner) return;
  const Ptr<ActorJs_citie> self = c.As<ActorJs_citie>();
  const Fp side = Side(c, partner);
  if (FaceSameWay(c.actor, partner)) {
    // Half the gap less 2.5: 17 apart gives 6 for each and leaves 5. When they are nearer than 5
    // it is negative and parts them: 3 apart gives -1.
    self->m_distance = MathFp::abs(partner->PositionFp().x - c.actor->PositionFp().x) / 2 - 2.5_fp;
    motion.DeltaX = self->m_distance * side;
  } else {
    // Away from the partner by half a unit more than the last pull; before any pull the initial 6
    // gives 6.5.
    motion.DeltaX = (self->m_distance + Fp::Point5) * -side;
  }
  ShowForce(c, partner);
  StartMotion(c.actor, motion);
  if (!ended.empty()) RemoveBuff(partner, ended);
}

// Works only while the two face the same way. The bullet appears halfway between them at the
// actor's own height, for x 2 and 8 at 5, and both lose the skill_times buff that HitWall gives.
void Clamp(ActorCall& c) {
  const std::string ended = c.p.GetS("RemoveBuff");
  const Ptr<ActorBase> partner = FindPartner(c);
  if (!partner || !FaceSameWay(c.actor, partner)) return;
  const Fp2 place = c.actor->PositionFp();
  Shoot(c.actor, {9062, "jiaji", {place.x + (partner->PositionFp().x - place.x) / 2, place.y}, {1, 0}});
  RemoveBuff(c.actor, "skill_times");
  RemoveBuff(partner, "skill_times");
  if (!ended.empty()) RemoveBuff(partner, ended);
}

bool Rebound(ActorCall& c) {
  // str scales x only, and the facing is read before the action changes: x 4 with str 0.5 gives -2
  // when facing left.
  const Fp2 velocity{c.p.GetFp("x") * c.actor->DirFp() * c.p.GetFp("str", 1), c.p.GetFp("y")};
  // Going back and forth between two actions makes each rebound a change to a different one. The
  // velocity is set afterwards, so that it holds whatever the change did to it.
  c.actor->ActionMgr->ChangeAction(c.actor->ActionMgr->CurrentActionName() == "fly" ? "stop" : "fly");
  c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity(velocity);
  return false;
}

}  // namespace

void AddMonstersMagnet(ScriptKinds& k) {
  ScriptKind& magnet = k["citie"];
  magnet = {.trace = {.map = 3054, .born = 3052, .gone = 3053}, .gone = {ClearToKept}};
  magnet.born = {[](ActorJs_base& script) {
    // Assigned and not or-ed, so other flags do not stay set.
    script.Actor->ActorPosition->SkipFuncs =
        ActorPositionSkipFunctions::SkipOverlapCheck | ActorPositionSkipFunctions::SkipStayOnGround;
    return true;
  }};
  magnet.functions["ScanCitieAndAddEffect"] = [](ActorCall& c) {
    if (const auto partner = FindPartner(c)) ShowForce(c, partner);
  };
  magnet.functions["ScanCitieAndAddMotion"] = DrawOrPush;
  magnet.functions("ScanTargetAndCreateBullet", "bullet 9062") = Clamp;
  magnet.functions("HitWall", "buff skill_times, bullet 9062") = [](ActorCall& c) {
    // The place is the last ray hit stored with the action, so the call belongs where a ray has
    // just struck.
    Shoot(c.actor, {9062, "zhuangqiang", c.actor->ActionMgr->Attr.LastRaycastHitInAction.point, {1, 0}});
    AddBuff(c.actor, {"skill_times", 99, 1, c.actor});
    c.actor->PlayAudio("sfx_citie_hit");
  };

  k["cmr91bullet"] = {.trace = {.map = 3055}};
  k["cmr91bullet"].functions["HitRebounce"] = Rebound;
  // The twins are built from the kind as it stands here, so its functions have to be added before.
  k["mstbullet"] = Twin(k["cmr91bullet"], {.map = 3207});
  k["st01bullet"] = Twin(k["cmr91bullet"], {.map = 3274});
}

}  // namespace zarn
