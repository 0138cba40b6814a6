/*
 * Makes electric balls for a player, either as a ring that circles its owner or as a volley that
 * starts at a target. The caller's numbers go into a Balls, which passives change once; balls are
 * then shot, tagged and set in motion. Afterwards the owner gets a buff for the lifetime, a shadow
 * ring may follow with the numbers already raised, and the trigger node receives its cooldown. The
 * node must be set for rings and volleys, while the shadow ring does not use it.
 */
#include <algorithm>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr const char* ballTag = "dianqiu";

// A ring of balls, or a volley, with all that its owner's passives add.
struct Balls {
  // Callers fill these by position, so the order of the first four fields has to stay count,
  // damage, lifetime, cd.
  Fp count, damage, lifetime, cd = {}, scale = 1, wider = {};

  // The order of the steps matters, since some add and others multiply or replace. Call it once
  // per set of numbers, or the passives count twice.
  void AddPassives(const Ptr<PlayerObj>& player) {
    Fp bonus;
    if (const TriggerRef more = Trigger(player, 2135)) {
      count += more.n(0);
      bonus += more.v(1);
    }
    lifetime = lifetime * (1 + Bonus(player, 2136));
    if (const TriggerRef large = Trigger(player, 2123)) bonus = large.v(1);  // in place of the other
    Grow(player);
    // Comes after 2123, so its damage share survives the replacement: 2123 with 0.5 and 2139 with
    // 0.1 give 0.6, whatever 2135 added.
    if (const TriggerRef breath = Trigger(player, 2139)) {
      bonus += breath.v(0);
      lifetime += 1;
    }
    // Shortens a lifetime that is otherwise complete: 10 seconds with 0.2 from 2136 is 12, plus 1
    // from 2139 is 13, and a v(0) of 0.5 leaves 6.5. The cooldown shrinks by the same share.
    if (const TriggerRef fast = Trigger(player, 2142)) {
      lifetime = lifetime * (1 - fast.v(0));
      cd = cd * (1 - fast.v(0));
    }
    damage = damage * (1 + bonus);
  }
  // Kept apart from AddPassives for the shadow ring, whose damage and lifetime arrive already
  // raised and which needs the size alone. A bonus of 0.5 gives scale 1.5 and widens the ring from
  // 2 to 2.1.
  void Grow(const Ptr<PlayerObj>& player) {
    const Fp larger = Bonus(player, 2123);
    scale = 1 + larger;
    wider = Fp::Point2 * larger;
  }
};

// Returns null when no bullet was shot, which callers have to check. The tag is what CreateDianqiu
// searches by when it clears an old ring.
Ptr<BulletObj> MakeBall(const Ptr<PlayerObj>& player, const Balls& balls, const std::string& action, Fp2 place) {
  const Ptr<BulletObj> ball = Shoot(player, {800002, action, place, {}, balls.damage});
  if (!ball) return {};
  ball->SetScale(balls.scale);
  AddTag(ball, ballTag);
  ParamsOf(ball).Set("NoStageClear", 1);
  return ball;
}

// With this passive a ring widens and narrows, by a curve of the balls' action.
void Breathe(const BulletObj& ball, AddMotionData& orbit) {
  // Looks up this fixed action name whatever action the ball was shot with. If the action or its
  // curve is absent, the ring keeps an even width.
  const Ptr<GameActionLogic> action = ball.ActionMgr->ActionGroup()->FindAction("dianqiu");
  if (!action) return;
  for (const auto& curve : action->ValueCurve) {
    if (curve->Key != "1") continue;
    // Replaces the equal limits of 1 that Orbit has set, so Breathe has to run after them and
    // before the motion starts.
    orbit.MinDistEx = Fp::Point5;
    orbit.MaxDistEx = 1 + Fp::Point5;
    orbit.CurveX = curve->Curve;
    orbit.CurveXFp = curve->CurveFp;
    return;
  }
}

void Orbit(const Ptr<PlayerObj>& player, const Ptr<BulletObj>& ball, const Balls& balls, Fp startTime) {
  AddMotionData orbit;
  orbit.MotionType = AddMotionType::CircleCurveWithChangingRiadius;
  orbit.DeltaX = orbit.DeltaY = 2 + balls.wider;
  orbit.DurationEx = 99;
  orbit.MinDistEx = orbit.MaxDistEx = 1;
  orbit.CurveXFp.reset();
  orbit.TrackTargetBindPos = ActorBindPos::Center;
  orbit.CurveOrigin = MotionCurveOrigin::FollowCaster;
  orbit.CurveDir = MotionCurveDirection::Global;
  orbit.TimePerLoopEx = 3;
  orbit.StartTimeOffsetEx = startTime;
  if (Trigger(player, 2139)) Breathe(*ball, orbit);
  StartMotion(ball, orbit);
}

// The ring begins three quarters of a second into its turn.
const Fp firstTime = Fp::Point5 + Fp::Point2 + Fp::Point05;

// With a shadow ring this runs twice for one firing, the second time from CreateDianqiu_shadow
// with the same lifetime.
void FinishRing(const Ptr<PlayerObj>& player, Fp lifetime) {
  AddBuff(player, {"21311", lifetime, 1, player});
  if (const TriggerRef speed = Trigger(player, 2126)) ActorFuncUtils::AddBuffMoveSpeed(player, lifetime, speed.v(0));
}

void SendTo(const Ptr<BulletObj>& ball, const Ptr<ActorBase>& target, int32_t tag) {
  // Taken once: the ball flies to where the target's center is now, and the same point is stored
  // as "pos". The motion itself does not follow a target that moves on.
  const Fp2 place = Center(target);
  StartMotion(ball, {AddMotionType::Linear, place - ball->PositionFp(), 2, true, false});
  AddTag(ball, std::to_string(tag));
  ball->TargetMgr->SetTarget(target);
  ParamSet& params = ParamsOf(ball);
  params.Set("pos", place);
  params.Set("moveStartTime", BattleBase::Cur->FightTimeFp);
  params.Set("hasMoved", 1);
}

}  // namespace

void ActorFuncUtils::CreateDianqiu(Ptr<PlayerObj> player, Fp n, Fp dam, Fp lifetime, const std::string& action,
                                   Ptr<PlayerTriggerNode> trg, Fp cd) {
  FSP_TRACK(3565, n, dam, lifetime, cd);
  // Has to come before the new balls are made, because they get the same tag and would be
  // destroyed too.
  for (const auto& old : OwnBullets(player, "thunderbullet", ballTag)) old->OnActionChangeToDestroy();
  Balls balls{n, dam, lifetime, cd};
  balls.AddPassives(player);
  for (int i = 0; Fp(i) < balls.count; ++i) {
    const Ptr<BulletObj> ball = MakeBall(player, balls, action, player->PositionFp());
    // Spreads the balls evenly over a turn of 3 seconds: four balls start at 0, 0.75, 1.5 and
    // 2.25, plus firstTime.
    if (ball) Orbit(player, ball, balls, 3 * (i / balls.count) + firstTime);
  }
  FinishRing(player, balls.lifetime);
  if (Trigger(player, 2169)) {
    CreateDianqiu_shadow(player, balls.count, balls.damage, balls.lifetime, "dianqiu_shadow", trg);
  }
  trg->SetCD(balls.lifetime, balls.cd);
}

void ActorFuncUtils::CreateDianqiu_shadow(Ptr<PlayerObj> player, Fp n, Fp dam, Fp lifetime, const std::string& action,
                                          Ptr<PlayerTriggerNode>) {
  FSP_TRACK(3566, n, dam, lifetime);
  Balls balls{n, dam, lifetime};
  balls.Grow(player);
  for (int i = 0; Fp(i) < n; ++i) {
    const Ptr<BulletObj> ball = MakeBall(player, balls, action, player->PositionFp());
    if (!ball) continue;
    AddBuff(ball, {"21311_shadow", lifetime, 1, player});
    // The extra term is half the gap between balls. For four balls the gap is 0.75, so the shadows
    // are shifted by 0.375.
    Orbit(player, ball, balls, 3 * (i / n) + 3 / (2 * n) + firstTime);  // between two balls of the ring
  }
  FinishRing(player, lifetime);
}

// Does not clear earlier balls as CreateDianqiu does. A ball whose tag is neither of the two known
// ones, or for which no goal is found, stays at the target's center without a motion.
void ActorFuncUtils::CreateTrackDianqiu(Ptr<PlayerObj> player, Fp n, Fp dam, Fp lifetime, const std::string& action,
                                        Ptr<PlayerTriggerNode> trg, Fp cd, Ptr<ActorBase> target, int32_t tag) {
  FSP_TRACK(3567, n, dam, lifetime, cd, tag);
  constexpr int32_t toFarthest = 2175, toTotem = 2177;
  Balls balls{n, dam, lifetime, cd};
  balls.AddPassives(player);
  for (int i = 0; Fp(i) < balls.count; ++i) {
    const Ptr<BulletObj> ball = MakeBall(player, balls, action, Center(target));
    if (!ball) continue;
    if (tag == toTotem) {
      const Ptr<ActorBase> totem = Kept(target, "totem");
      if (!totem) continue;
      SendTo(ball, totem, tag);
      Keep(ball, "sourceTotem", Kept(target, "sourceTotem"));
    } else if (tag == toFarthest) {
      const Ptr<ActorBase> enemy = ScanOne(player, {Box(16, 8), ActorTargetSort::Farest});
      if (enemy) SendTo(ball, enemy, tag);
    }
  }
  FinishRing(player, balls.lifetime);
  if (Trigger(player, 2169)) {
    CreateDianqiu_shadow(player, balls.count, balls.damage, balls.lifetime, "dianqiu_shadow", trg);
  }
  trg->SetCD(balls.lifetime, balls.cd);
}

}  // namespace zarn
