/*
 * Gives the kinds su, subossm and tentacle their functions, which get an ActorCall holding the
 * actor and the parameters of the call. The functions keep nothing themselves: what has to last
 * sits on the actor as buffs, tags, a held value and the "attack" countdown. The tentacle leans on
 * its hero, whose triggers set its reach, pace and choice of strike, and whose death ends it.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/value_holders.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

constexpr CollisionFilter walls = CollisionFilter::Solid | CollisionFilter::AirWall;

void AnswerAction(ActorCall& c) {
  // The default of -1 lies below any absolute difference, so a call without "distance" never
  // changes the action.
  const Fp distance = c.p.GetFp("distance", -1);
  const std::string next = c.p.GetS("nextAction"), answered = c.p.GetS("counterAction");
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  if (!target || target->ActionMgr->CurrentActionName() != answered) return;
  if (MathFp::abs(target->PositionFp().x - c.actor->PositionFp().x) <= distance) c.actor->ActionMgr->ChangeAction(next);
}

void LeapToMiddle(ActorCall& c) {
  constexpr Fp middle = 8, time = Fp::Point5, speed = 30;  // of the arena
  AddMotionData leap;
  leap.MotionType = AddMotionType::ParabFree;
  leap.DeltaX = middle - c.actor->PositionFp().x;
  leap.DurationEx = time;
  leap.StartSpeedX = (middle - c.actor->PositionFp().x) / time;
  leap.StartSpeedY = speed;
  // With this gravity, -120, the leap is back at its starting height when the time is up: 30 * 0.5
  // - 120 * 0.5 * 0.5 / 2 = 0. From x = 2 it covers 6 at a speed of 12.
  leap.Gravity = speed * -2 / time;
  leap.IsGlobalDelta = true;
  leap.CanInterrupt = false;
  leap.Tag = "moveToCenter";
  StartMotion(c.actor, leap);
}

void CallBoss(ActorCall& c) {
  Scan scan{HalfBox(c.p), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  scan.filter.ReqBuff = c.p.GetS("buff");
  const std::string action = c.p.GetS("act");
  const Ptr<ActorBase> boss = ScanOne(c.actor, scan);
  // The scan yields one ally with the buff; if that is another monster, the call ends without
  // looking further.
  if (!boss || boss->BaseID() != 503301) return;
  boss->ActionMgr->ChangeAction(action);
  ActorUtilJs::TurnToTarget(boss, c.actor, true);
}

// Players first, then monsters that are bullets.
Ptr<ActorBase> FindPrey(const Ptr<ActorBase>& tentacle, const BattleTargetScanRange& range) {
  Scan scan{range, ActorTargetSort::Random, ActorTargetFactionFilter::enemy, Vulnerable()};
  scan.filter.CollisionCheck = walls;
  scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  if (const auto enemy = ScanOne(tentacle, scan)) return enemy;
  TargetScanParamRarelyUsed monsters = Vulnerable();
  monsters.ReqPlTag = "Monster";
  return BattleTargetScanUtil::ScanOneBullet(tentacle, range, true, ActorTargetFactionFilter::enemy,
                                             ActorTargetSort::Default, &monsters);
}

Ptr<ActorBase> FindMeal(const Ptr<ActorBase>& tentacle, bool isLong) {
  // Without the longer reach this box is narrower than the one for prey, 3 against 3.8, so prey
  // may be in reach while a meal is not.
  Scan scan{Box(isLong ? 5.7_fp : 3, 2.25_fp), ActorTargetSort::Random};
  scan.filter.ReqBuff = "35021";
  scan.filter.NoPlTag = "CantScan";
  scan.filter.CollisionCheck = walls;
  return ScanOne(tentacle, scan);
}

// False when it strikes. The passives of its hero make it quicker and longer, and give it other strikes.
bool Strike(ActorCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(c.actor->Caster());
  if (!hero || hero->Attr->HP() <= 0) return true;
  Fp interval = 0, rest = 1;
  // With v(2) = 3 and a bonus of 0.5 both become 2. Without this trigger the interval stays 0 and
  // the rest 1.
  if (const TriggerRef own = Trigger(hero, 3403)) rest = interval = own.v(2) / (Fp::One + Bonus(hero, 3421));
  const bool isLong = static_cast<bool>(Trigger(hero, 3410)), isFourth = static_cast<bool>(Trigger(hero, 3422));
  if (isFourth) rest += Fp::Point3;

  const Ptr<ActorBase> prey = FindPrey(c.actor, Box(isLong ? 5.7_fp : 3.8_fp, 2));
  if (!prey || c.actor->ActionCountDown->GetCountDown("attack") > 0) return true;
  const std::string side = c.actor->PositionFp().x > prey->PositionFp().x ? "_L" : "_R", reach = isLong ? "_long" : "";
  // Yields for example "attack_L_4_long"; prey at the very same x counts as right.
  std::string action = "attack" + side + (isFourth ? "_4" : "") + reach;

  constexpr Fp skillTime = 2.85_fp;
  const TriggerRef skill = Trigger(hero, 3439);
  const Ptr<Buff> life = FindBuff(c.actor, "34031");
  if (skill && life && life->TimeRemain() < 4.85_fp) {
    AddBuff(c.actor, {"34391", 999, skill.v(0), hero});
    action = "skill" + side;
    // Leaves 2.85 of the life: with a duration of 10 the elapsed time becomes 7.15. The rest grows
    // by the same span.
    life->TimeEllapsed = life->Duration() - skillTime;
    rest += skillTime;
  }
  // Comes last, so eating replaces the action and the rest chosen above. The rest starts again
  // from the interval: 2 gives 4.
  if (Trigger(hero, 3443) && FindMeal(c.actor, isLong)) {
    rest = interval + 2;
    action = "eat" + side + reach;
  }
  c.actor->ActionMgr->ChangeAction(action);
  c.actor->ActionCountDown->SetCountDown("attack", rest);
  return false;
}

// It ends with its hero, or when it is told to.
bool EndTentacle(ActorCall& c) {
  const std::string action = c.p.GetS("act", "dead");
  const Ptr<PlayerObj> hero = AsPlayer(c.actor->Caster());
  // Without a living hero "act" is ignored and the action is "dead".
  if (!hero || hero->Attr->HP() <= 0) {
    c.actor->ActionMgr->ChangeAction("dead");
    return true;
  }
  if (!HasTag(c.actor, "Delete", "End")) return true;
  c.actor->ActionMgr->ChangeAction(action);
  return false;
}

}  // namespace

void AddMonstersSu(ScriptKinds& k) {
  ScriptKind& boss = k["su"];
  // Replaces the whole kind, so the functions have to be added after it.
  boss = {.trace = {.map = 3276, .born = 3275}, .born = {RaiseMp(2, 100)}};
  boss.functions["CountBullet"] = [](ActorCall& c) {
    c.actor->FpValueHolder->Set("bullet_total", OwnBullets(c.actor, "subullet", "attack1").Count());
  };
  boss.functions["actionCounter"] = AnswerAction;
  boss.functions["SanBuff_8405"] = [](ActorCall& c) {
    const Ptr<Buff> buff = FindBuff(c.actor, "84051");
    if (!buff) return;
    // Strength and caster are read from the old buff before it is told to end.
    AddBuff(c.actor, {"84051_dam", 1, buff->Strength(), buff->Caster()});
    EndSoon(buff);
  };
  boss.functions["MoveToCenter"] = LeapToMiddle;

  k["subossm"] = {.trace = {.map = 3277}};
  k["subossm"].functions["ScanBossAndChangeHisAction"] = CallBoss;

  k["tentacle"] = {.trace = {.map = 3290, .dead = 3289}, .dead = {ClearBullets}};
  k["tentacle"].functions["Attack"] = Strike;
  k["tentacle"].functions("ChangeAction_tentacle", "buff 34351_end") = EndTentacle;
}

}  // namespace zarn
