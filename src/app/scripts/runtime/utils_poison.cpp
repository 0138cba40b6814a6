/*
 * Spawns a player's poison bullets, such as fogs, puddles, balls, slimes and rings. A typical call
 * works out damage, size and duration from the player's passives, shoots the bullet, then hangs
 * params, tags and timed buffs on it. Tags and params on the bullet are the shared state: later
 * calls find older bullets by tag. The newer variants shoot with zero damage and carry their
 * strengths as params.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Null comes back when nothing was shot, so callers that go on to use the bullet have to test it.
Ptr<BulletObj> MakePoison(const Ptr<PlayerObj>& player, const char* action, Fp2 pos, Fp damage, Fp scale = 1) {
  const Ptr<BulletObj> poison = Shoot(player, {800005, action, pos, {}, damage});
  if (poison) poison->SetScale(scale);
  return poison;
}

void MakeFog(const Ptr<PlayerObj>& player, const Ptr<PlayerObj>& target, const char* action, Fp damage, int family,
             int32_t fromTrigger) {
  PlayEffect(player, "Common/buff_651", {Center(target)});
  // The damage bonus is added flat, while the size bonus is a share: damage 10 with bonuses 0.5
  // and 0.2 gives 10.5 damage at scale 1.2. The target is read for its place, so it must not be
  // null.
  const Ptr<BulletObj> fog =
      MakePoison(player, action, target->PositionFp(), damage + Bonus(player, family), 1 + Bonus(player, family, 1));
  if (fog) ParamsOf(fog).Set("trigger", fromTrigger);
}

// The one that goes when there are too many: the last that is older than the first.
int Surplus(const List<Ptr<BulletObj>>& bullets) {
  // Each bullet is compared with the first, not with the best so far: times 3, 5, 4 give index 2.
  // The result is 0 when none is older and also for an empty list, so the caller must rule out an
  // empty list before indexing.
  int index = 0;
  for (int i = 1; i < bullets.Count(); ++i) {
    if (bullets[i]->Time > bullets[0]->Time) index = i;
  }
  return index;
}

void SetStrengths(const Ptr<BulletObj>& bullet, Fp buffStr, Fp buffStrForBoss) {
  ParamsOf(bullet).Set("buffStr", buffStr);
  ParamsOf(bullet).Set("buffStrForBoss", buffStrForBoss);
}

}  // namespace

void ActorFuncUtils::CreatePoisonFogEruption(Ptr<PlayerObj> player, Ptr<PlayerObj> targ, Fp dam, int32_t fromtrigger) {
  FSP_TRACK(3530, dam, fromtrigger);
  if (!targ) return;
  MakeFog(player, targ, "poisonfogEruption", dam, 2308, fromtrigger);
  // Has to follow MakeFog, which still reads the target's centre and position.
  targ->DeactivateOnDeadEnd();
}

void ActorFuncUtils::CreatePoisonFogLowerResist(Ptr<PlayerObj> player, Ptr<PlayerObj> targ, Fp dam, int32_t fromtrigger) {
  FSP_TRACK(3531, dam, fromtrigger);
  MakeFog(player, targ, "poisonfogLowerResist", dam, 2315, fromtrigger);
}

bool ActorFuncUtils::CreatePoisonZone(Ptr<PlayerObj> player, Ptr<PlayerObj> targ, Fp dam, int32_t fromtrigger) {
  FSP_TRACK(3532, dam, fromtrigger);
  MakeFog(player, targ, "poisonzone", dam, 2308, fromtrigger);
  return true;
}

void ActorFuncUtils::CreatePoisonDragon(Ptr<PlayerObj> player, Fp dam, Fp dur, int32_t count) {
  FSP_TRACK(3533, dam, dur, count);
  const Fp2 place = At(player, ActorBindPos::Top) + Fp2{0, Fp::Point5};
  const Ptr<BulletObj> dragon = Shoot(player, {8000051, "born", place, {}, dam});
  if (!dragon) return;
  dragon->TargetMgr->SetTarget(player);
  // The tag goes on before the count below, because OwnBullets looks dragons up by it.
  AddTag(dragon, "poison_dragon");
  for (const char* buff : {"poison_dragon", "timer"}) AddBuff(dragon, {buff, dur});
  EndOldest(OwnBullets(player, "", "poison_dragon"), count);
}

void ActorFuncUtils::CreateDuDan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp speedX, Fp speedY, Fp isDouble) {
  FSP_TRACK(3534, pos, dam, speedX, speedY, isDouble);
  const bool isHalf = isDouble == Fp::One;
  // The base size is 1.25 before the passive's share. When isDouble is 1 the ball is halved, so
  // without a bonus it comes out at 0.625.
  Fp scale = (1 + Fp::Point2 + Fp::Point05) * (1 + Bonus(player, 3323, 1));
  if (isHalf) scale = scale * Fp::Point5;
  const Fp bonus = Bonus(player, 3323) + Bonus(player, 3362);
  const Ptr<BulletObj> ball = MakePoison(player, "poisonball", pos, dam * (1 + bonus), scale);
  if (!ball) return;
  if (isHalf) ParamsOf(ball).Set("isDouble", isDouble);
  ActorPosition& position = *ball->ActorPosition;
  // The throw speed is added to the gravity speed, and the sum replaces the current velocity.
  position.ForceSetCurrentPhysicsVelocity(position.m_gravitySpeed + Fp2{speedX, speedY});
  ParamsOf(ball).Set("fromTrg", 33251);
}

bool ActorFuncUtils::CreateDuYe(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur) {
  FSP_TRACK(3535, pos, dam, dur);
  // The two shares are summed before they multiply: 0.2 and 0.3 turn 100 into 150, not 156. The
  // same figure is stored as "dam" on the puddle further down.
  const Fp damage = dam * (1 + (Bonus(player, 3334) + Bonus(player, 3333)));
  dur = dur * (1 + Bonus(player, 3333, 1));
  const Ptr<BulletObj> puddle = MakePoison(player, "duye_dimian", pos, damage, 1 + Bonus(player, 3334, 1));
  if (!puddle) return true;
  AddBuff(puddle, {"33361", dur, 1, player});
  if (Trigger(player, 2477)) AddBuff(puddle, {"24771", dur, 1, player});
  ParamsOf(puddle).Set("dam", damage);
  return true;
}

void ActorFuncUtils::CreateDuWu(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur) {
  FSP_TRACK(3536, pos, dam, dur);
  // The bullet itself is shot with zero damage; dam travels as the strength of buff 33361.
  AddBuff(MakePoison(player, "duwu", pos, 0), {"33361", dur, dam, player});
}

void ActorFuncUtils::CreateDuWuNew(Ptr<PlayerObj> player, Fp2 pos, Fp buffStr, Fp buffStrForBoss, Fp dur) {
  FSP_TRACK(3537, pos, buffStr, buffStrForBoss, dur);
  const Ptr<BulletObj> fog = MakePoison(player, "duwu_new", pos, 0);
  if (!fog) return;
  // The strengths are stored before 33361 is added with strength 0, so they are already on the fog
  // when that buff starts.
  SetStrengths(fog, buffStr, buffStrForBoss);
  AddBuff(fog, {"33361", dur, 0, player});
}

void ActorFuncUtils::ApplyPoisonToOtherEnemies(Ptr<Buff> poisonBuff, Ptr<ActorBase> curActor, int32_t count) {
  FSP_TRACK(3538, count);
  if (poisonBuff->ParamSet && poisonBuff->ParamSet->GetI("Spread") == 1) return;  // it has spread already
  // A strength of 60 is passed on as 10 and 60. The time already elapsed goes along with them.
  const Fp strength = poisonBuff->Strength();
  KillPoisonAgain(poisonBuff->RootCaster(), Center(curActor), strength / 6, strength, 10, 1, 1, poisonBuff->TimeEllapsed,
                  true);
}

// Passive 3304 supplies the basic numbers; 3311 and 3313 add to them when the player has them.
void ActorFuncUtils::CreateSlm(Ptr<PlayerObj> player, Fp2 pos, Fp2 dir, Fp dam, int32_t isDouble) {
  FSP_TRACK(3539, pos, dir, dam, isDouble);
  const TriggerRef slimes = Trigger(player, 3304), more = Trigger(player, 3311), larger = Trigger(player, 3313);
  int count = slimes.n(4);
  const List<Ptr<BulletObj>> others = OwnBullets(player, "poisonbullet", "slm");
  // Room is made before the new slime is shot. With a limit of 3 and three slimes out, one is
  // tagged; a call tags one at most, however many are over the limit.
  if (!others.empty() && others.Count() >= slimes.n(3)) AddTag(others[Surplus(others)], "delete");

  Fp life = slimes.v(0), bonus = more ? more.v(2) : Fp::Zero, scale = 1;
  if (larger) {
    scale += larger.v(0);
    bonus += larger.v(1);
  }
  const Ptr<BulletObj> slime = Shoot(player, {800005, "slm_born", pos, dir, dam * (1 + bonus)});
  if (!slime) return;
  AddBuff(slime, {"33211_protect", Fp::Point3, 1, player});
  AddTag(slime, "slm");
  // This is the bonus share, not the damage that came out of it.
  ParamsOf(slime).Set("damR3365", bonus);
  if (isDouble == 1) {
    // The smaller slime keeps three quarters of its size: 1.2 becomes 0.9.
    scale = scale * (1 - (Fp::Point2 + Fp::Point05));
    AddTag(slime, "isDouble");
    AddBuff(slime, {"33211", 999, 1, player});
  }
  slime->SetScale(scale);
  if (more) {
    life += more.v(0);
    count += more.n(1);
  }
  // All changes to life must be made by here, as the buffs below share it. A basic 5 with 2 from
  // passive 3311 ends at 7.6.
  life += Fp::Point5 + Fp::Point1;
  AddBuff(slime, {"33041", life, 1, player});
  if (const TriggerRef slow = Trigger(player, 3315)) AddBuff(slime, {"1204", life, slow.v(0), player});
  // The count is carried as the strength of this buff.
  AddBuff(slime, {"33041_count", life, count, player});
}

bool ActorFuncUtils::CreateDuHuan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur) {
  FSP_TRACK(3540, pos, dam, dur);
  const Fp damage = dam * (1 + Bonus(player, 3318));
  const Ptr<BulletObj> ring = MakePoison(player, "poisonCircle", pos, damage, 1 + Bonus(player, 3318, 1));
  if (ring) {
    ring->TargetMgr->SetTarget(player);
    AddTag(ring, "poisoncircle");
  }
  // Passive 3243 goes on cooldown for the ring's duration only if the player has 3261 as well.
  if (const TriggerRef blades = Trigger(player, 3243); blades && Trigger(player, 3261)) blades->SetCD(0, dur);
  const TriggerRef faster = Trigger(player, 3319);
  // Without passive 3319 the interval is 2; with it, its value less 0.01, so 1.5 becomes 1.49. The
  // status goes on the player even when no ring was shot.
  const Fp tick = faster ? faster.v(1) - Fp::Point01 : Fp(2);
  AddStatus(player, {"33171_end", dur, damage, player, 1, MakeParams({{damageInterval, tick}})});
  return false;
}

bool ActorFuncUtils::CreateDuHuanNew(Ptr<PlayerObj> player, Fp2 pos, Fp buffStr, Fp buffStrForBoss, Fp dur) {
  FSP_TRACK(3541, pos, buffStr, buffStrForBoss, dur);
  if (const Ptr<BulletObj> ring = MakePoison(player, "poisonCircle_new", pos, 0)) {
    ring->TargetMgr->SetTarget(player);
    SetStrengths(ring, buffStr, buffStrForBoss);
    // Here the ring carries the damage interval, and the player gets just the plain end buff
    // below.
    AddStatus(ring, {"33361", dur, 0, player, 1, MakeParams({{damageInterval, Fp(2)}})});
  }
  AddBuff(player, {"33171_end", dur, 1, player});
  if (player->TriggerMgr->FindTriggerByIdxRange(32611, 32665, true, false)) {
    if (const TriggerRef blades = Trigger(player, 3243)) blades->SetCD(0, dur);
    AddBuff(player, {"32431", dur, 1, player});
  }
  return false;
}

}  // namespace zarn
