/*
 * Answers yes or no questions for scripts: where the target is, what the actor or its caster is
 * doing, how much time has passed and which mode is played. The questions about distance share
 * WayTo, which returns an empty Spot when there is no target, and they answer false in that case.
 * AddConditions registers them all, the distance group through AddDistanceQuestions. The handlers
 * change nothing, so their order doesn't matter.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/places.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// From the actor to its target; none without one.
Spot WayTo(const ActorCall& c, const Ptr<ActorBase>& target) {
  return target ? Spot(target->PositionFp() - c.actor->PositionFp()) : Spot();
}
Spot WayToTarget(const ActorCall& c) { return WayTo(c, c.actor->TargetMgr->GetDefaultTarget()); }

// Tests a box and not a circle, with the edges left out: a way of (1.5, -0.5) is short for 2 and
// 1, a way of (2, 0) isn't. The test of the Spot must come first, as an empty one has no x or y to
// read.
bool IsShort(const Spot& way, Fp x, Fp y) { return way && MathFp::abs(way->x) < x && MathFp::abs(way->y) < y; }

void AddDistanceQuestions(ActorFuncs& f) {
  f["IsTargetInRange"] = [](ActorCall& c) { return IsShort(WayToTarget(c), c.p.GetFp("RangeX"), c.p.GetFp("RangeY")); };
  f["DistToTargetSmallerThan"] = [](ActorCall& c) {
    const std::string key = c.p.GetS("targetKey");
    // A "targetKey" picks one of the targets kept under a key. Without it the default target is
    // measured.
    const Spot way = key.empty() ? WayToTarget(c) : WayTo(c, c.actor->TargetMgr->GetTarget(key));
    return IsShort(way, c.p.GetFp("distX", 1), c.p.GetFp("distY", 1));
  };
  f["IsTargetDisXInX1X2"] = [](ActorCall& c) {
    const Fp least = c.p.GetFp("x1"), most = c.p.GetFp("x2", 99);
    const Spot way = WayToTarget(c);
    // The side doesn't matter here, as the sign is dropped. Both bounds are left out.
    return way && MathFp::abs(way->x) > least && MathFp::abs(way->x) < most;
  };
  f["IsTargetYInY1Y2"] = [](ActorCall& c) {
    const Fp least = c.p.GetFp("y1", -99), most = c.p.GetFp("y2", 99);
    const Spot way = WayToTarget(c);
    // The height keeps its sign, unlike the x test above, so a target below the actor gives a
    // negative value and "y1" can be negative too.
    return way && way->y > least && way->y < most;
  };
  f["IsOnGround"] = [](ActorCall& c) {
    const Fp2 offset{c.p.GetFp("distx"), c.p.GetFp("disty")};
    const Ptr<ActorBase> actor = c.p.GetB("rootCaster") ? RootOf(c.actor) : c.actor;
    // A height below 0.3 still counts as standing. It is measured at the offset point, so a script
    // can ask about the ground ahead of the actor.
    return BattleUtils::GroundHeight(Ahead(actor, offset)) < Fp::Point3;
  };
}

// Lets a choice hold for a part of each second: true while its tenths lie in between.
bool IsInTenths(const ActorCall& c, Fp seconds) {
  // At 12.3 seconds the product is 123 and the rest is 3, so a "min" of 2 and a "max" of 4 give
  // true. Both ends count. The range can't run over the full second: a "min" of 8 with a "max" of
  // 1 is never true.
  const Fp tenths = Mod(static_cast<int32_t>(seconds * 10), 10);
  return tenths >= c.p.GetFp("min") && tenths <= c.p.GetFp("max");
}

}  // namespace

void AddConditions(ActorFuncs& f) {
  AddDistanceQuestions(f);
  f["IsSelf"] = [](ActorCall& c) {
    // The last test rules out things the hero has sent out, because their root is the hero but
    // they aren't the hero.
    return c.player && c.player->PlayerObjType == PlayerObjType::MainHero && c.root == c.player;
  };
  f["PerfectPass"] = [](ActorCall& c) { return c.player && c.player->Statistics->BehitTimes == 0; };
  f["IfTargetStage"] = [](ActorCall& c) {
    const Ptr<PlayerObj> target = AsPlayer(c.actor->TargetMgr->GetDefaultTarget());
    // Without a target the type is None, which makes the answer false.
    const ActionType type = target ? target->ActionMgr->CurrentActionType() : ActionType::None;
    return type == ActionType::PassiveFly || type == ActionType::PassiveLie;
  };
  f["CasterIsAttackState"] = [](ActorCall& c) {
    return ActorDefine::IsAttackState(RootOf(c.actor)->ActionMgr->CurrentActionType());
  };
  f["IsFromAction"] = [](ActorCall& c) { return c.actor->ActionMgr->FromAction == c.p.GetS("fromAction"); };
  f["IsOverTime"] = [](ActorCall& c) { return c.actor->Time > c.p.GetFp("time"); };
  // The same test on two clocks: the player's own time here, the time of the fight in the next
  // one.
  f["CheckPlayerTimeIn"] = [](ActorCall& c) { return IsInTenths(c, c.player->Time); };
  f["CheckFightTimeIn"] = [](ActorCall& c) { return IsInTenths(c, BattleBase::Cur->FightTimeFp); };
  f["IsPVP"] = [](ActorCall&) { return PvpDefine::IsPVPGameMode(); };
  f["IsOnlineMode"] = [](ActorCall&) { return PvpDefine::IsOnlineMode(); };
  f["IsBossRush"] = [](ActorCall&) { return PvpDefine::IsOnlineBossMode(); };
}

}  // namespace zarn
