/*
 * Runs poison bullets, meaning slime, puddles and bubbles, and the dragons that follow a hero and
 * spit. A dragon keeps its prey and its direction in its script: FindPrey chooses the one,
 * FacePrey derives the other from it, and SpitAhead shoots that way. The passives of the root hero
 * decide on damage, size and lifetime, and several also on whether anything is created at all.
 */
#include "app/scripts/actors/blessings/poison.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "app/vfx/vfx_effect_hub.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr int poisonBullet = 800005;

// Stays for a while where the dragon has been.
void LeaveRemains(ActorCall& c) {
  const Fp2 center = Center(c.actor);
  // Strewn by up to 0.2 each way, so that remains don't lie exactly on top of each other.
  const Fp x = BattleUtils::RandomRange(-.2_fp, .2_fp);
  const Fp y = BattleUtils::RandomRange(-.2_fp, .2_fp);
  const Ptr<BulletObj> remains = Shoot(c.actor, {poisonBullet, "poisonDragon_bulletRemain", center + Fp2{x, y}, Fp2{1, 0}});
  // The buff sets how long the remains stay: 1.5, and longer with passive 3369.
  AddBuff(remains, {"delay_destroy_self", 1.5_fp + Bonus(c.root, 3369)});
}

// ---- Slime, puddles, bubbles

void EndSlime(ActorCall& c) {
  const Ptr<BulletObj> slime = c.actor->AsBullet();
  if (!slime) return;
  // The tag "delete" ends the slime without a blast. The second check stands on its own, and when
  // it holds as well, its action is the one asked for last.
  if (HasTag(slime, "delete")) slime->ActionMgr->ChangeAction("slm_end");
  if (!HasTag(slime, "End")) return;
  const TriggerRef burst = Trigger(c.root, 3310), stronger = Trigger(c.root, 3313);
  // Replaces the damage scale instead of multiplying it: 2 from the burst and 0.5 from the other
  // passive give 3, whatever the slime had before.
  if (burst) slime->DamageScale = burst.v(0) * (stronger ? Fp::One + stronger.v(1) : Fp::One);
  slime->ActionMgr->ChangeAction(burst ? "slm_boom" : "slm_end");
}

void LeavePuddle(ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 3341);
  // Without the passive the puddle is still made, with 100 and 4 in place of its values.
  ActorFuncUtils::CreateDuYe(c.root, OnGround(Center(c.actor)), passive ? passive.v(0) : Fp(100),
                             passive ? passive.v(1) : Fp(4));
}

void MakeBubble(ActorCall& c) {
  const Fp range = c.p.GetFp("rangex"), scale = c.p.GetFp("scale");
  const TriggerRef passive = Trigger(c.root, 3373);
  if (!passive) return;
  Fp2 at = OnGround(Center(c.actor));
  at.x += BattleUtils::RandomRange(-range, range);
  const Fp damage = passive.v(0) + Bonus(c.root, 3368) + Bonus(c.root, 3370);
  const Ptr<BulletObj> bubble = Shoot(c.actor, {poisonBullet, "poisonDragon_bullet_still", at, Fp2{1, 0}, damage});
  // Drawn before the check, so the same count of random numbers is used up whether or not the
  // bubble came into being. The bonus isn't scaled: 0.8 drawn at scale 2 with 0.3 on top gives
  // 1.9.
  const Fp drawn = BattleUtils::RandomRange(.5_fp, 1.1_fp);
  if (bubble) bubble->SetScale(drawn * scale + Bonus(c.root, 3369, 1));
}

// ---- The dragon

void SpitAhead(ActorCall& c) {
  const auto dragon = c.As<ActorJs_puffer>();
  if (!dragon) return;
  const Ptr<BulletObj> self = c.actor->AsBullet();
  // Relies on a direction that was set earlier, at birth by LookAhead or since then by FacePrey.
  const Ptr<BulletObj> bullet = Shoot(
      self, {poisonBullet, "poisonDragon_bullet", At(self, ActorBindPos::Origin), dragon->m_direction, self->DamageScale});
  const Fp drawn = BattleUtils::RandomRange(.5_fp, 1.1_fp);
  if (bullet) bullet->SetScale(drawn + Bonus(c.root, 3369, 1));
}

void ThrowBall(ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 3372);
  if (!c.As<ActorJs_puffer>() || !passive) return;
  // Thrown 2 to 4 the way the dragon faces; y is always negative.
  const Fp x = BattleUtils::RandomRange(2, 4) * c.actor->DirFp();
  const Fp y = BattleUtils::RandomRange(-2, -4);
  ActorFuncUtils::CreateDuDan(c.root, At(c.actor, ActorBindPos::Origin), passive.v(0), x, y, 0);
}

void FindPrey(ActorCall& c) {
  auto& prey = c.As<ActorJs_puffer>()->m_nearestEnemy;
  // Prey within 6 is kept even if somebody else has come nearer, so the dragon doesn't waver.
  // Otherwise it is chosen anew and can end up null, which FacePrey allows for.
  if (prey && MathFp::distance(c.actor->PositionFp(), prey->PositionFp()) <= 6) return;
  prey = AsPlayer(ScanOne(c.actor, {Box(8, 4), ActorTargetSort::Nearest}));
}

void FacePrey(ActorCall& c) {
  const auto dragon = c.As<ActorJs_puffer>();
  if (!dragon) return;
  const Ptr<PlayerObj> prey = dragon->m_nearestEnemy;
  // Only the side matters, not the height: prey to the upper right still gives a direction of {1,
  // 0}. Without prey the dragon looks the way its hero does, and a side of exactly 0 counts as
  // left.
  const Fp side = prey ? MathFp::normalizesafe(prey->PositionFp() - c.actor->PositionFp()).x : RootOf(c.actor)->DirFp();
  dragon->m_directionDegree = side > Fp::Zero ? Fp::Zero : Fp::Pi;
  dragon->m_direction = {MathFp::cos(dragon->m_directionDegree), MathFp::sin(dragon->m_directionDegree)};
  c.actor->AsBullet()->ChangeDir2(dragon->m_direction);
}

// All dragons of a hero stand on a half circle above its head.
void TakePlace(ActorCall& c) {
  const Fp dur = c.p.GetFp("duration", 2);
  if (!c.root) return;
  const auto dragons = OwnBullets(c.root, "", "poison_dragon");
  const auto own = std::ranges::find(dragons, c.actor);
  if (own == dragons.end()) return;
  // The place depends on the position among all dragons of the hero, so each has to call this
  // again when one comes or goes.
  const int index = static_cast<int>(own - dragons.begin()), count = dragons.Count();
  Fp2 offset{0, .25_fp};
  // A single dragon sits in the middle, which also avoids dividing by 0. Three get the angles 0,
  // 90 and 180 degrees, and with them the offsets {0.5, 0.25}, {0, 0.75} and {-0.5, 0.25}.
  if (count != 1) {
    const Fp angle = Fp::Pi / (count - 1) * index;
    offset = {MathFp::cos(angle) * .5_fp, .25_fp + MathFp::sin(angle) * .5_fp};
  }
  AddMotionData follow;
  follow.MotionType = AddMotionType::FollowTarget;
  follow.FollowPositionDampEx = .1_fp;
  follow.TrackTargetOffsetX = offset.x;
  follow.TrackTargetOffsetY = offset.y;
  follow.MaxSpeedEx = 25;
  follow.DurationEx = dur;
  // Reaching the place doesn't end the motion; the dragon goes on following for the whole
  // duration.
  follow.EndMotionOnTrackArrived = false;
  follow.TrackTargetBindPos = ActorBindPos::Top;
  // Older motions go first, or an earlier one could still pull the dragon to its former place.
  c.actor->MotionMgr->Clear();
  StartMotion(c.actor, follow);
}

bool DissolveInTime(ActorCall& c) {
  // The buff "timer" is the lifetime: as long as it is there the action goes on, and the first
  // check after it has run out ends the bullet.
  if (FindBuff(c.actor, "timer") || !c.root) return true;
  SceneEffect("Benediction/Poison/venom_spray_001c", c.actor->PositionFp());
  c.actor->OnActionChangeToDestroy();
  return false;
}

bool LookAhead(ActorJs_base& script) {
  // Gives the dragon a direction from birth, so that it can spit before it has looked for prey.
  if (const auto dragon = Cast<ActorJs_puffer>(&script)) dragon->m_direction = {script.Actor->DirFp(), 0};
  return true;
}

}  // namespace

void AddBlessingsPoison(ScriptKinds& k) {
  k["poisonbullet"] = {.trace = {.map = 3227, .born = 3226}};
  ActorFuncs& f = k["poisonbullet"].functions;
  f["ChangeAction_slm"] = EndSlime;
  f("CreateDuYe", "buff 24771, buff 33251, buff 33361, bullet 800005") = LeavePuddle;
  f["CreatePoisonBubble"] = MakeBubble;
  f("PoisonDragonBulletRemain", "buff delay_destroy_self") = LeaveRemains;

  // As with the poison bullet above, the entry is set as a whole before its functions are added,
  // since the assignment would wipe them out.
  k["puffer"] = {.trace = {.map = 3229, .born = 3228}, .born = {LookAhead}};
  ActorFuncs& dragon = k["puffer"].functions;
  dragon("PoisonDragonBulletRemain", "buff delay_destroy_self") = LeaveRemains;
  dragon["PoisonDragonBurst"] = SpitAhead;
  dragon("PoisonDragonBurstDudan", "buff 33221, bullet 800005") = ThrowBall;
  dragon["AutoFindTarget"] = FindPrey;
  dragon["AutoRotate"] = FacePrey;
  dragon["CreateTargetMotion"] = TakePlace;
  dragon("CheckTimerAndDestroySelf", "effect Benediction/Poison/venom_spray_001c") = DissolveInTime;
  dragon["ModifyPreAttackEffectTimescale"] = [](ActorCall& c) {
    const float dur = PvpDefine::GetFloatSafe(c.p.GetFp("duration", 2));
    const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
    const auto effect = effects ? effects->FindEffectByName("Benediction/Poison/venom_spray_001a") : nullptr;
    // The speed of the effect follows the duration in proportion: 2 gives about 0.86, and 2.33333
    // leaves it at 1.
    if (effect) effect->SetTimeScale(dur / 2.33333f);
  };
}

}  // namespace zarn
