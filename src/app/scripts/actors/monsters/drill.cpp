/*
 * Sets up a monster with lasers, its boss variant and the boss's bullets. The boss remembers a
 * place and can shoot a bullet there later; one bullet kind carries a laser, and another circles
 * by means of a follow module or flies at a target. For circling, RegisterFollow comes first and
 * keeps the module it creates in m_followModule, StartFollow sets that module going, and
 * UnRegisterFollow takes it off the bullet again.
 */
#include "app/scripts/actors/monsters/drill.h"

#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

// Used both for the row of "drill_bossbullet" and by its "RegisterLaser", so a change here reaches
// both.
const LaserRow bulletBeam{
    .text =
        "HitboxWidth=0.05f;RotateUpdateInterval=0.03;Tag=Trap,CantBeHit;LaserWarn=Scene/pitfall_605a;"
        "LaserAttack=Monster/drill/drill_boss_attack4_02;LaserFXLen=10;WarnLaserFxLen=7.5;"
        "LaserPoint=Monster/drill/drill_boss_attack4_08;LaserDissapear=Monster/drill/drill_boss_attack4_09;"
        "LaserHitData=SLlaser1;LaserMaxLen=20;LaserHitPlatform=1;DisableOutboundsFx=1;FireStartOffsetRadius=0.5;"
        "LaserEndNonHitPoint=Monster/combat/rotate_ray_03;",
    .count = 0,
    .takesSettings = false};

Ptr<ActorBattleModule_CircleFollow> FindCircle(const Ptr<ActorBase>& bullet) {
  // The module is looked up by text, which has to match the class name exactly.
  return Cast<ActorBattleModule_CircleFollow>(
      bullet->BattleModuleManager->FindModuleByName("ActorBattleModule_CircleFollow"));
}

void StrikeRememberedPlace(ActorCall& c) {
  const int bullet = c.p.GetI("bulletid");
  const std::string action = c.p.GetS("act");
  const Fp up = c.p.GetFp("dy");
  const Spot place = RememberedPlace(c);
  const Fp height = place ? BattleUtils::GroundHeight(*place) : Fp::Zero;
  // Without a remembered place the height is 0, so this also keeps the lines below from reading an
  // empty one. Places on the ground, or 6 and more above it, get no bullet.
  if (height == 0 || height >= 6) return;
  // Taking the height off brings the bullet down to the ground before "dy" lifts it: y 4, height 3
  // and "dy" 0.5 give 1.5.
  Shoot(c.actor, {bullet, action, {place->x, place->y - height + up}, {1, 0}, 1, LastSkill(c.player)});
}

void FlyToTarget(ActorCall& c) {
  const Fp dur = c.p.GetFp("totalDuration", 6), speed = c.p.GetFp("speed", 10), up = c.p.GetFp("y");
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  // The extra "y" raises the aim only for a living reference to a target; the stored "targetPos"
  // is used as it is.
  const Fp2 goal = target ? Center(target) + Fp2(0, up) : ParamsOf(c.actor).GetFp2("targetPos");
  const Fp2 velocity = MathFp::normalizesafe(goal - Center(c.actor)) * Fp2(speed);
  // The path is as long as the whole duration allows, not as far as the goal: speed 10 for 6 makes
  // 60, so the bullet flies on past a nearer goal.
  StartMotion(c.actor, {.way = velocity * Fp2(dur), .dur = dur, .global = true});
}

void RegisterFollow(ActorCall& c) {
  const Fp turn = c.p.GetFp("circleMoveDur", 8), radiusX = c.p.GetFp("radiusX", Fp::Point5);
  const Fp radiusY = c.p.GetFp("radiusY", 1), x = c.p.GetFp("offsetX"), y = c.p.GetFp("offsetY", 2);
  const Fp rotation = c.p.GetFp("circleRotation");
  const Ptr<ActorJs_drill_bossbullet1> self = c.As<ActorJs_drill_bossbullet1>();
  AddTag(c.actor, "CircleFollow");
  self->m_followModule = {};
  Ptr<ActorBattleModule_CircleFollow> circle = FindCircle(c.actor);
  // A module that is already attached is used again and just initialised anew, so the bullet
  // doesn't get a second one.
  if (!circle) {
    self->m_followModule = MakeRef<ActorBattleModule_CircleFollow>();
    circle = self->m_followModule;
    c.actor->BattleModuleManager->RefModule(self->m_followModule);
  }
  // The count is kept on the root caster, where its bullets can share it. Init gets one less, so a
  // count of 3 becomes 2.
  const int count = ParamsOf(c.actor->RootCaster()).GetI("circleFollowCount");
  circle->Init(count - 1, turn, radiusX, radiusY, x, y, rotation);
}

}  // namespace

void AddMonstersDrill(ScriptKinds& k) {
  k["drill"] = {.trace = {.map = 3066, .born = 3065}};
  k["drill"] += Lasers({.text = "HitboxWidth=0.2f;RotateUpdateInterval=0.02"});
  // Made after the lasers were added to "drill", so that the twin is built from the finished row.
  k["drill_boss"] = Twin(k["drill"], {.map = 3090, .born = 3089});
  // "SummonBullets" below reads the place that this part remembers, so the boss needs both.
  k["drill_boss"] += RememberPlace(40);
  k["drill_boss"].functions["SummonBullets"] = StrikeRememberedPlace;

  k["drill_bossbullet"] = {.trace = {.map = 3091}};
  k["drill_bossbullet"] += Lasers(bulletBeam);
  // The cast needs a script with the ActorJs_aiming base.
  k["drill_bossbullet"].functions["RegisterLaser"] = [](ActorCall& c) {
    AddLaser(*c.As<ActorJs_aiming>(), bulletBeam)->MaxLen = 20;
  };

  ScriptKind& circling = k["drill_bossbullet1"];
  circling = {.trace = {.map = 3092}};
  circling.functions["FlyToTarget"] = FlyToTarget;
  circling.functions["RegisterFollow"] = RegisterFollow;
  circling.functions["StartFollow"] = [](ActorCall& c) {
    const auto circle = c.As<ActorJs_drill_bossbullet1>()->m_followModule;
    if (circle) circle->StartFollow();
    // Tells the caller whether there was a module to start.
    return static_cast<bool>(circle);
  };
  circling.functions["UnRegisterFollow"] = [](ActorCall& c) {
    c.As<ActorJs_drill_bossbullet1>()->m_followModule = {};
    // Holds the module while the script's reference and the manager's go, so that it still exists
    // for the Release call.
    const Ref<ActorBattleModule_CircleFollow> circle(FindCircle(c.actor));
    if (!circle) return;
    c.actor->BattleModuleManager->UnrefModule(circle);
    circle->Release();
  };
}

}  // namespace zarn
