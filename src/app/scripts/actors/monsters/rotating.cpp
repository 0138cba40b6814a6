/*
 * Sets up two turning traps, one that swings a hammer bullet in a circle and one with laser beams.
 * The hammer is an ordinary bullet on a looping motion, replaced by each new swing and removed by
 * ClearHammer. The ray gets its lasers at birth, and LaserStart then gives them their angle and
 * length, so it can be called again while they run. LaserStop ends the beams together with their
 * sound.
 */
#include "app/scripts/actors/monsters/rotating.h"

#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

// StartTrapBeams sets the beams 180 degrees apart, so a third would lie on the first again at 360.
// It also writes MaxLen from m_laserLength on each call, so a new default length belongs there as
// well as in this text.
const LaserRow trapBeams{
    .text =
        "HitboxWidth=0.05f;RotateUpdateInterval=0.03;Tag=Trap,CantBeHit;LaserWarn=Scene/pitfall_605a;"
        "LaserAttack=Monster/combat/rotate_ray_01;LaserFXLen=3;WarnLaserFxLen=7.5;LaserPoint=Scene/pitfall_605b;"
        "LaserDissapear=;LaserHitData=rotate_laser;LaserMaxLen=5;LaserHitPlatform=1;DisableOutboundsFx=1;"
        "FireStartOffsetRadius=0.5;LaserEndNonHitPoint=Monster/combat/rotate_ray_03;",
    .count = 2};

void SwingHammer(ActorCall& c) {
  const Fp turn = c.p.GetFp("time", 3);
  // Clearing first means that a second call replaces the hammer instead of adding another.
  ClearBullets(c.script);
  const Ptr<BulletObj> hammer = Shoot(c.actor, {9065, "hammer", At(c.actor, ActorBindPos::Top) - Fp2(0, 1), {1, 0}});
  if (!hammer) return;
  AddMotionData circle;
  circle.MotionType = AddMotionType::CircleCurve;
  circle.DeltaX = circle.DeltaY = 3;
  circle.DurationEx = 99;
  circle.TimePerLoopEx = turn;
  // A quarter of a loop, taken as a share of turn so that the starting point is the same at any
  // speed: with turn 3 the offset is -0.75.
  circle.StartTimeOffsetEx = -(Fp::Point2 + Fp::Point05) * turn;  // it begins below
  circle.CurveDir = MotionCurveDirection::Global;
  StartMotion(hammer, circle);
  AddTag(hammer, "RotatingHammer");
}

void StopSounds(const Ptr<ActorBase>& actor) {
  if (const auto sounds = actor->AudioAssist()) sounds->StopSoundNormal();
}

// Beams that run go on, with the new angle and length.
void StartTrapBeams(ActorCall& c) {
  const Ptr<ActorJs_rotate_ray> self = c.As<ActorJs_rotate_ray>();
  const Any given = ParamsOf(c.actor).Get("LaserMaxLen");
  // Only a text value that parses as a whole number counts. Otherwise m_laserLength keeps what an
  // earlier call stored, or its initial 5.
  const auto length = given.GetKind() == Any::Kind::Text ? ParseInt(given.ToText()) : std::nullopt;
  if (length) self->m_laserLength = *length;
  for (int i = 0; i < self->lasers.Count(); ++i) {
    ActorBattleModule_Laser& laser = *self->lasers[static_cast<size_t>(i)];
    // With a renderer rotation of 30 the beams get 30 and 210.
    laser.RotateAdd = c.actor->RendererRotation() + 180 * i;
    laser.MaxLen = self->m_laserLength;
    if (!laser.m_enabled) laser.Start();
  }
}

}  // namespace

void AddMonstersRotating(ScriptKinds& k) {
  ScriptKind& hammer = k["rotate_hammer"];
  hammer = {.trace = {.map = 3258, .dead = 3257}, .dead = {ClearBullets}};
  hammer.functions("CreateHammerAndRotate", "bullet 9065") = SwingHammer;
  hammer.functions["ClearHammer"] = [](ActorCall& c) {
    ClearBullets(c.script);
    EndSoon(FindBuff(c.actor, "skill_times"), .0001_fp);
  };

  ScriptKind& ray = k["rotate_ray"];
  ray = {.trace = {.map = 3261, .born = 3259, .dead = 3260}, .born = {MakeLasers(trapBeams)}, .dead = {ClearBullets}};
  ray.functions["LaserStart"] = StartTrapBeams;
  ray.functions["LaserStop"] = [](ActorCall& c) {
    for (const auto& laser : c.As<ActorJs_aiming>()->lasers) laser->Stop();
    StopSounds(c.actor);
  };
  ray.functions["StopLaserLoopSound"] = [](ActorCall& c) { StopSounds(c.actor); };
  ray.functions["ScanNoTargetAndChangeAction"] = [](ActorCall& c) {
    const Fp reach = c.p.GetFp("distance", 5);
    const std::string action = c.p.GetS("act");
    const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
    // No target counts as not near, and a target exactly at reach still counts as near. With an
    // empty act nothing changes either way.
    const bool isNear = target && MathFp::distance(c.actor->PositionFp(), target->PositionFp()) <= reach;
    if (!isNear && !action.empty()) c.actor->ActionMgr->ChangeAction(action);
  };
}

}  // namespace zarn
