/*
 * Registers the shooting of one hero and the behaviour of its bullets. A parameter kept on the
 * shooting actor counts the shots between special ones, so the cycle carries over from call to
 * call. The bullets can pull foes towards their caster, bounce off surfaces, expire, or reward the
 * hero for a hit. Which bullet is shot, how strong it is and whether a reward is paid depend on
 * the passives that Trigger finds.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/heroes.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

constexpr const char* shotCount = "a4times";  // since the last special one

// With cycle.n(0) = 4, the counts 0, 1 and 2 give usual bullets, count 3 gives the special one,
// and the counter returns to 0. Without passive 1083 each shot is usual, yet the counter still
// grows, so a passive gained later may fire at once.
void ShootInCycle(ActorCall& c) {
  const bool isBetter = static_cast<bool>(Trigger(c.player, 6101));
  const std::string usual = c.p.GetS(isBetter ? "OldBullet2" : "OldBullet");
  const std::string special = c.p.GetS(isBetter ? "NewBullet2" : "NewBullet");
  const int id = c.p.GetI("id");
  const TriggerRef cycle = Trigger(c.player, 1083);
  const int count = ParamsOf(c.actor).GetI(shotCount);
  const bool isSpecial = cycle && count >= cycle.n(0) - 1;
  Shoot(c.player, {id, isSpecial ? special : usual, {}, {}, 1, LastSkill(c.player)});
  ParamsOf(c.actor).Set(shotCount, isSpecial ? 0 : count + 1);
}

void PullToHero(ActorCall& c) {
  const Ptr<ActorBase> hero = c.actor->Caster();
  Scan scan;
  scan.range.SetCenterRadius(0, 1, 2, 2);
  for (const auto& found : ScanAll(c.actor, scan)) {
    const Ptr<PlayerObj> foe = AsPlayer(found);
    if (!foe) continue;
    RemoveBuff(foe, "2114");
    foe->ActionMgr->ChangeAction("push_back");
    // Nine tenths of the way: a foe 2 away moves 1.8 and stops .2 short of the hero.
    const Fp2 way = (hero->PositionFp() - foe->PositionFp()) * Fp2(.9_fp);
    AddMotionData pull;
    pull.MotionType = AddMotionType::Ease;
    pull.DurationEx = .1_fp;
    pull.DeltaX = way.x;
    pull.DeltaY = way.y;
    // The way is a difference of world positions, so it must not be turned by the foe's facing.
    pull.IsGlobalDelta = true;
    pull.IsActiveAction = false;
    StartMotion(foe, pull);
  }
}

// Off the floor, the ceiling or a wall, and out of it.
void Bounce(ActorCall& c) {
  // One surface counts per call: down goes before up, and up before front.
  const bool isDown = c.p.GetB("down"), isUp = !isDown && c.p.GetB("up");
  const bool isFront = !isDown && !isUp && c.p.GetB("front");
  if (!isDown && !isUp && !isFront) return;
  // The turn has to come before "away" is worked out, which reads the new facing to point off the
  // wall.
  if (isFront) c.actor->SetDirFp(-c.actor->DirFp());
  const Fp2 speed = c.actor->ActorPosition->CurPhysicsVelocity(), from = c.actor->PositionFp();
  const Fp2 away = isFront ? Fp2{c.actor->DirFp(), 0} : Fp2{0, isDown ? 1 : -1};
  const Fp margin = isFront ? 1.1_fp : .25_fp;
  // Only the part of the speed that runs into the surface is reversed; the part along it is kept.
  c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity(isFront ? Fp2{-speed.x, speed.y} : Fp2{speed.x, -speed.y});
  // The probe starts one unit off the surface and looks back, so it also finds a surface the
  // bullet has already entered. With a floor at y = 0 and the bullet at -.1, it starts at .9, hits
  // 0 and puts the bullet at .25. If it finds nothing, the bullet stays one unit away.
  const RaycastHit2DWarp surface = Probe(from + away, -away, 2, CollisionFilter::Solid | CollisionFilter::Platform);
  Fp2 place = from + away;
  if (surface && isFront) place.x = surface.point.x + margin * away.x;
  if (surface && !isFront) place.y = surface.point.y + margin * away.y;
  c.actor->SetPositionFp(place);
}

// Past "delTime" the bullet ends with its effect. Before that, or without the parameter, the call
// counts as an impact: it plays the sound and, with passive 6106, strengthens the bullet.
void EndOrImpact(ActorCall& c) {
  const Fp lifetime = c.p.GetFp("delTime");
  if (c.p.Has("delTime") && c.actor->Time > lifetime) {
    SceneEffect(c.p.GetS("delFx"), c.actor->PositionFp());
    return c.actor->DeactivateOnDeadEnd();
  }
  c.actor->PlayAudio("sfx_ma_bullet_h_impact");
  if (const TriggerRef harder = Trigger(c.root, 6106)) AddBuff(c.actor, {"12121", 1, harder.v(1), c.root});
}

}  // namespace

void AddHeroesMa(ScriptKinds& k) {
  k["ma"] = {.trace = {.map = 3188, .born = 3185, .ready = 3187, .gone = 3186},
             .born = {HeroBirth},
             .ready = {SpecialKeys},
             .gone = {ClearToKept}};
  k["ma"] += AimLine({0, 1.2_fp}, {.segments = 3, .length = 9999}, true);
  k["ma"].functions["HoldUpOrDown"] = [](ActorCall&) {};
  k["ma"].functions["CreateBullet"] = [](ActorCall& c) {
    ShootInCycle(c);
    return false;
  };

  k["mabullet"] = {.trace = {.map = 3189}};
  ActorFuncs& f = k["mabullet"].functions;
  f["PushBack_h2"] = PullToHero;
  f["Rebounce"] = Bounce;
  // MaSkillHit asks for passive 6100 alone; MaSkillHit2 needs 6102 as well. Both take their
  // numbers from 6100.
  for (const auto& [name, also] : {std::pair{"MaSkillHit", 6100}, std::pair{"MaSkillHit2", 6102}}) {
    f[name] = [also](ActorCall& c) {
      const TriggerRef reward = Trigger(c.root, 6100);
      if (!HasTag(AsPlayer(c.hit->Target), "Monster", "Boss") || !reward || !Trigger(c.root, also)) return;
      // Buff 10811 limits the reward: no ball once its stack reaches n(2), until the buff, given
      // for half a second, has gone.
      if (FindBuff(c.root, "10811") && BuffStack(c.root, "10811") >= reward.n(2)) return;
      MpBall(c.root, Center(c.foe), reward.v(1));
      AddBuff(c.root, {"10811", .5_fp, 1, c.root});
    };
  }
  f["HoldRebounce"] = EndOrImpact;
  f("IfBuffAddBuff", "buff ma_AddDam") = [](ActorCall& c) {
    const Ptr<ActorBase> root = RootOf(c.actor);
    if (FindBuff(root, "ma_AddDamTimes")) {
      // The strength is one less than the stack: 3 stacks give 2, and a single one gives 0.
      AddBuff(c.actor, {"ma_AddDam", 99, BuffStack(root, "ma_AddDamTimes") - 1, root});
    }
  };
}

}  // namespace zarn
