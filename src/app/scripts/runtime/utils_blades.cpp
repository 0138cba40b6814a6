/*
 * Shoots rings, swords, storms and knives for a player, with damage, size or lifetime altered by
 * the player's passives. Rings, swords and storms are each built in one method. The three knife
 * methods fill a Knife, add its passives, aim it if there is a target and then throw it; Throw
 * comes last because it uses the way, damage and duration as they stand by then.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// A knife flies past its target: how it was thrown shows in its place and strength.
struct Knife {
  Ptr<PlayerObj> caster;
  Fp damage, duration;
  // The way is the caller's until AimAt replaces it. Throw multiplies it by the speed, so a
  // caller's way needs length 1 to fly at that speed.
  Fp2 start, way;

  void AddPassives(bool is3273Duration) {
    damage += Bonus(caster, 3271) + Bonus(caster, 3272);
    // The first value of 3271 is damage and its second is time.
    duration += Bonus(caster, 3271, 1);
    (is3273Duration ? duration : damage) += Bonus(caster, 3273);
  }
  // Two to four units beyond the target, as seen from there. Three draws.
  void AimAt(const Ptr<ActorBase>& target, const Ptr<ActorBase>& thrower, Fp2 from) {
    const Fp2 straight = MathFp::normalizesafe(target->PositionFp() - from);
    // The sideways part takes its sign from where the thrower faces, not from where the target
    // stands: straight (0.6, 0.8), facing -1 and beyond 3 give an offset of (-1.8, 2.4) before the
    // stray.
    const Fp side = MathFp::sign(thrower->DirFp()) * MathFp::abs(straight.x);
    // The draws change the battle's state, so their number and order have to stay.
    const Fp beyond = BattleUtils::RandomRange(2, 4);
    const Fp strayX = BattleUtils::RandomRange(-Fp::Point5, Fp::Point5);
    const Fp strayY = BattleUtils::RandomRange(-Fp::Point5, Fp::Point5);
    const Fp2 aim = Center(target) + Fp2{side * beyond, straight.y * beyond} + Fp2{strayX, strayY};
    // Measured from start, which can differ from the point the target was seen from.
    way = MathFp::normalizesafe(aim - start);
  }
  Ptr<BulletObj> Throw(Fp2 posDelta) const {
    constexpr Fp speed = 30;
    // posDelta shifts the start after the way is settled, so the path moves over without turning.
    const Ptr<BulletObj> knife = Shoot(caster, {800009, "feidao", start + posDelta, way, damage});
    if (!knife) return {};
    AddBuff(knife, {"34681", duration, 1, caster});
    knife->ChangeDir2(way);
    knife->ActorPosition->ForceSetCurrentPhysicsVelocity(way * Fp2(speed));
    knife->TargetMgr->SetTarget(caster);
    return knife;
  }
};

}  // namespace

void ActorFuncUtils::CreateRenHuan(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Chain activatedTriggers, int32_t currentTrigger) {
  FSP_TRACK(3507, pos, dam, currentTrigger);
  const Ref<TriggerChain> chain = TriggerChain::Fire(activatedTriggers, currentTrigger);
  if (!chain) return;
  const TriggerRef small = Trigger(player, 3250);
  // The small ring divides the damage first and takes the bonus after: 100 with a v1 of 2 and
  // bonuses of 0.2 in sum gives 60.
  if (small) dam = dam / small.v(1);
  const Fp bonus = Bonus(player, 3252) + Bonus(player, 3251) + Bonus(player, 3250);
  const Ptr<BulletObj> ring = Shoot(player, {800009, small ? "renhuan_s" : "renhuan", pos, {}, dam * (1 + bonus)});
  if (!ring) return;
  ring->SetScale(1 + Bonus(player, 3251, 1));
  ring->TargetMgr->SetTarget(player);
  ParamsOf(ring).SetObj(TriggerChain::Key, chain);
}

bool ActorFuncUtils::CreateFeiJian(Ptr<PlayerObj> player, Fp2 pos, Fp2 dir, Fp dam, int32_t isDash) {
  FSP_TRACK(3508, pos, dir, dam, isDash);
  const Ptr<BulletObj> sword = Shoot(player, {800009, "fly_sword", pos, dir, dam});
  if (!sword) return false;
  sword->SetScale(Trigger(player, 3228) ? 1 + Fp::Point5 : Fp::One);
  if (isDash == 1) AddTag(sword, "isDash");
  return false;
}

void ActorFuncUtils::CreateFengBao(Ptr<PlayerObj> player, Fp2 pos, Fp dam, Fp dur, int32_t isDouble) {
  FSP_TRACK(3509, pos, dam, dur, isDouble);
  const TriggerRef large = Trigger(player, 3247), slow = Trigger(player, 3249);
  const Fp bonus = Bonus(player, 3246) + Bonus(player, 3247) + Bonus(player, 3248) + Bonus(player, 3249);
  const Ptr<BulletObj> storm =
      Shoot(player, {800009, isDouble == 1 ? "fengbao_double" : "fengbao", pos, {}, dam * (1 + bonus)});
  if (!storm) return;
  // This one runs out 0.01 before the buffs that last for dur: at 4.99 for a dur of 5.
  if (isDouble == 1) AddBuff(storm, {"32621_shadow", dur - Fp::Point01, 1, player});
  if (slow) AddBuff(storm, {"1204", 99, slow.v(1), player});
  storm->SetScale(1 + Bonus(player, 3247, 1));
  AddBuff(storm, {"32441_end", dur, 1, player});
  // 3246 decides whether there is a buff, 3247 which of the two it is.
  if (Trigger(player, 3246)) AddBuff(storm, {large ? "32461_big" : "32461", dur, 1, player});
}

Ptr<BulletObj> ActorFuncUtils::CreateFeiDao(Ptr<PlayerObj> player, Fp2 dir, Fp2 posDelta, Ptr<ActorBase> target) {
  FSP_TRACK(3510, dir, posDelta);
  if (!player) return {};
  const TriggerRef own = Trigger(player, 3268);
  // Without 3268 the knife has 90 damage and its buff lasts 5. The passives that follow are added
  // to these, not multiplied.
  Knife knife{player, own ? own.v(0) : 90, own ? own.v(1) : 5, Center(player), dir};
  knife.AddPassives(false);
  if (target) knife.AimAt(target, player, player->PositionFp());
  return knife.Throw(posDelta);
}

void ActorFuncUtils::CreateFeiDaoByFJ(Ptr<ActorBase> actor, Fp2 dir, Fp2 posDelta, Fp damage, Ptr<PlayerObj> target) {
  FSP_TRACK(3511, dir, posDelta, damage);
  const Ptr<PlayerObj> player = actor->AsPlayer();
  // An actor that isn't a player borrows the first main player as caster, whose passives then
  // count; the start and the facing stay the actor's.
  Knife knife{player ? player : BattleBase::Cur->GetAllMainPlayers()[0], damage, 4, Center(actor), dir};
  knife.AddPassives(false);
  if (target) knife.AimAt(target, actor, actor->PositionFp());
  knife.Throw(posDelta);
}

void ActorFuncUtils::CreateFeiDaoByLL(Ptr<ActorBase> actor, Fp2 dir, Fp2 posDelta, Fp damage, Ptr<PlayerObj> target,
                                      std::optional<Fp2> customPos) {
  FSP_TRACK(3512, dir, posDelta, damage);
  const Ptr<PlayerObj> player = actor->AsPlayer();
  // customPos stands in for the actor both as the start and as the point the target is seen from,
  // while the facing is still the actor's.
  Knife knife{player ? player : BattleBase::Cur->GetFirstNetMainPlayer(), damage, 4, customPos.value_or(Center(actor)), dir};
  // Here 3273 lengthens the knife's buff instead of raising the damage.
  knife.AddPassives(true);
  if (target) knife.AimAt(target, actor, customPos.value_or(actor->PositionFp()));
  knife.Throw(posDelta);
}

}  // namespace zarn
