/*
 * Registers script functions that start an action or a turn depending on who is near the actor.
 * Some scan a box for actors that pass a filter; the two hero checks instead compare positions
 * through Nearness. Those that return a bool share one convention: false when the condition held
 * and was acted on, true when it failed and nothing was changed.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

ActorTargetFactionFilter FactionOf(const ActorCall& c) { return c.p.GetEnum("faction", ActorTargetFactionFilter::enemy); }

bool AimAndAct(ActorCall& c) {
  const std::string action = c.p.GetS("act");
  const bool isSkill = c.p.GetB("isskill"), turn = c.p.GetB("turn"), turnAround = c.p.GetB("turn360");
  Scan scan{HalfBox(c.p), ActorTargetSort::Default, FactionOf(c), Need(c.p)};
  // These flags are added to whatever Need has already put into the filter, so they can only make
  // the collision check stricter.
  if (c.p.GetB("coCheck_Solid")) scan.filter.CollisionCheck |= CollisionFilter::Solid;
  if (c.p.GetB("coCheck_Platform")) scan.filter.CollisionCheck |= CollisionFilter::Platform;
  if (c.p.GetB("coCheck_AirWall")) scan.filter.CollisionCheck |= CollisionFilter::AirWall;
  if (c.p.GetS("scantype") == "behitbox") scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  const Ptr<ActorBase> found = ScanOne(c.actor, scan);
  if (!found) return true;
  // Target and facing are set before the action changes, so the new action starts with both in
  // place.
  c.actor->TargetMgr->SetTarget(found);
  if (turn) ActorUtilJs::TurnToTarget(c.actor, found, turnAround);
  if (!isSkill) c.actor->ActionMgr->ChangeAction(action);
  else if (c.player) ActorFuncUtils::ChangeSkill(c.player, action);
  return false;
}

// "off_y" lifts the box above the actor.
struct Nearness {
  Fp x, y, lift;
  explicit Nearness(const ScriptArgs& p) : x(p.GetFp("x")), y(p.GetFp("y")), lift(p.GetFp("off_y")) {}
  bool Holds(const ActorBase& actor, const ActorBase& other) const {
    const Fp2 own = actor.PositionFp(), at = other.PositionFp();
    // "x" and "y" are half sizes and the comparison is strict, so an actor exactly on the edge is
    // outside. With own y 1 and a lift of 2, somebody at y 3 is 0 away and somebody at y 1 is 2
    // away.
    return MathFp::abs(own.x - at.x) < x && MathFp::abs(own.y - at.y + lift) < y;
  }
};

bool ActByHeroes(ActorCall& c) {
  const Nearness box(c.p);
  const std::string action = c.p.GetS("act");
  const bool wanted = c.p.GetB("isNear", true);
  const List<Ptr<PlayerObj>> heroes = BattleBase::Cur->GetAllMainPlayers();
  // Without this, an empty list would count as "nobody near" and trigger the action when "isNear"
  // is false.
  if (heroes.empty()) return true;
  // One hero in the box is enough for near; not near means that every hero is outside.
  const bool isNear = std::ranges::any_of(heroes, [&](const auto& hero) { return hero && box.Holds(*c.actor, *hero); });
  if (isNear != wanted) return true;
  c.actor->ActionMgr->ChangeAction(action);
  return false;
}

// Companions leave their hero alone while it does more than strike.
bool IsBusy(const PlayerObj& hero) {
  using enum PlayerSkillGroup;
  const Ptr<PlayerSkill> skill = hero.LastSkill();
  // A hero without a last skill falls under None and so counts as free, as do the three attack
  // groups listed below.
  const auto group = skill ? static_cast<PlayerSkillGroup>(skill->SkillType()) : None;
  return group != None && group != Attack && group != DashAttack && group != LongAttack;
}

bool ActByCaster(ActorCall& c) {
  const Nearness box(c.p);
  const std::string action = c.p.GetS("act"), casterAction = c.p.GetS("plselfAction");
  const bool wanted = c.p.GetB("isNear", true), aloft = c.p.GetB("enablefly", true), turn = c.p.GetB("turn");
  const Ptr<PlayerObj> caster = c.p.GetB("isRootCaster", true) ? c.root : AsPlayer(c.actor->m_Caster);
  // The null test has to come first because IsBusy takes a reference. With "enablefly" off, a
  // caster more than 0.3 above the ground is left alone too.
  if (!caster || IsBusy(*caster) || (!aloft && Height(caster) > Fp::Point3)) return true;
  if (box.Holds(*c.actor, *caster) != wanted) return true;
  // It is the caster that turns, towards the actor: actor at 7, caster at 4, direction 1. At equal
  // x the sign is 0, which is no direction, so the facing is kept.
  const Fp side = MathFp::sign(c.actor->PositionFp().x - caster->PositionFp().x);
  if (turn && side != Fp::Zero) caster->SetDirFp(side);
  // Either action may be left empty to change only the other one; with both empty the function
  // still returns false.
  if (!action.empty()) c.actor->ActionMgr->ChangeAction(action);
  if (!casterAction.empty()) caster->ActionMgr->ChangeAction(casterAction);
  return false;
}

}  // namespace

void AddScannedActions(ActorFuncs& f) {
  f["ScanTargetAndChangeAction"] = AimAndAct;
  f["ScanTargetAndChangeHisAction"] = [](ActorCall& c) {
    // The action is given to the actor that was found, not to the one that scans.
    const std::string action = c.p.GetS("act");
    Scan scan{HalfBox(c.p), ActorTargetSort::Default, FactionOf(c), Need(c.p)};
    scan.filter.ReqPlTag = c.p.GetS("pltag");
    scan.filter.InvincipalMax = c.p.GetI("invincipalMax");
    if (const Ptr<ActorBase> found = ScanOne(c.actor, scan)) found->ActionMgr->ChangeAction(action);
  };
  f["ScanTargetAndChangeDir"] = [](ActorCall& c) {
    const bool turn = c.p.GetB("turn", true), turnAround = c.p.GetB("turn360");
    Scan scan{HalfBox(c.p), ActorTargetSort::Nearest, ActorTargetFactionFilter::enemy, Need(c.p)};
    scan.filter.NoPlTag = c.p.GetS("nopltag");
    const Ptr<ActorBase> found = ScanOne(c.actor, scan);
    if (found && turn) ActorUtilJs::TurnToTarget(c.actor, found, turnAround);
  };
  f["ScanNoTargetAndChangeAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("act");
    // Anybody who passes the filter blocks the action, which makes this the reverse of AimAndAct.
    if (!ScanAll(c.actor, {.range = HalfBox(c.p), .filter = Need(c.p)}).empty()) return true;
    c.actor->ActionMgr->ChangeAction(action);
    return false;
  };
  f["ScanTargetAndTargetChangeAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("act"), group = c.p.GetS("targetActionGroup");
    // The list is complete before the first action changes, so those changes can't affect who is
    // in it.
    const List<Ptr<ActorBase>> found =
        ScanAll(c.actor, {.range = HalfBox(c.p), .faction = FactionOf(c), .filter = Need(c.p)});
    for (const auto& actor : found) {
      // An empty group accepts everybody; otherwise an actor must be in that action group at this
      // moment.
      if (actor && (group.empty() || actor->ActionGroupID() == group)) actor->ActionMgr->ChangeAction(action);
    }
  };
  f["CheckPlayerSelfNearAndChangeAction"] = ActByHeroes;
  f["CheckRootCasterNearAndChangeAction"] = ActByCaster;
}

}  // namespace zarn
