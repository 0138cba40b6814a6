/*
 * Gives drillboss_morve3 its ways to block hits, to call missiles and to wipe out bullets. The
 * blocking functions change the hit while it is being dealt with. The missile functions work over
 * many calls and pass their state on in the boss's parameter set: RegisterGroundPos stores where
 * to aim, Morve3SummonMissile adds one waiting missile per call, and FireHoldingMissile lets them
 * all go and starts the count anew. The tracking missiles keep a count and a side of their own.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/guests/drill_tools.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

// ---- Blocking

bool Pierces(const ActorCall& c) { return FindBuff(c.attacker, "3006") && !FindBuff(c.actor, "3006_Res"); }

// Besides lowering the damage it turns off the hit's ground freeze and its usual effect, which
// leaves the picture to the spark of the caller.
void Block(const ActorCall& c, Fp less) {
  BlockHit(c.hit, less);
  c.hit->HitFreeze->FreezeVictimGroundMotion = 0;
  c.hit->HitEffEnable = false;
}

// Offsets are mirrored towards the attacker: with an x of 1.5 and the attacker on the left, the
// place is 1.5 left of the hit center. Height isn't mirrored.
struct Spark {
  Fp side;  // of the attacker
  Fp2 place;

  Spark(const ActorCall& c, const char* x, const char* y = nullptr)
      : side(MathFp::sign(c.attacker->PositionFp().x - c.actor->PositionFp().x)),
        place(HitCenter(c.actor) + Fp2{side * c.p.GetFp(x), y ? c.p.GetFp(y) : Fp::Zero}) {}
  void Show(const ActorCall& c, const std::string& effect, Fp2 at, Fp rotation) const {
    PlayEffect(c.actor, effect, {.at = at, .rotation = rotation, .lockDir = side});
  }
};

// The border lies ahead of the actor in the direction it faces: at x 10 with ahead 2 it is 12
// facing right and 8 facing left, and an attacker beyond it is in front. A hit that travels
// against the facing counts as frontal too, wherever its attacker stands.
bool IsFrontal(const ActorCall& c, Fp ahead) {
  const Fp dir = c.actor->DirFp();
  return (c.actor->PositionFp().x + ahead * dir - c.attacker->PositionFp().x) * dir < Fp::Zero ||
         c.hit->AttackFace * dir < Fp::Zero;
}

// After some hits it strikes back.
bool BlockAndCount(ActorCall& c) {
  const std::string effect = c.p.GetS("effect"), front = c.p.GetS("action"), back = c.p.GetS("actionBack");
  const Fp less = c.p.GetFp("damageReduction", 1), backLess = c.p.GetFp("backDamageReduction", Fp::Point5);
  const Fp ahead = c.p.GetFp("offsetX");
  const int patience = c.p.GetI("hitTime");
  // False comes back only at the very end, once a counterattack has replaced the action.
  if (!c.player || Pierces(c)) return true;
  const Spark spark(c, "fxOffsetX", "fxOffsetY");
  if (c.attacker->AsBullet()) RepelShaft(c.attacker, "");
  const bool isFrontal = IsFrontal(c, ahead);
  Block(c, isFrontal ? less : backLess);
  if (!effect.empty()) {
    const Fp most = Fp::Pi / 18;
    spark.Show(c, effect, spark.place, BattleUtils::RandomRange(-most, most));
  }
  if (patience > 0) {
    // Each blocked hit adds to the buff. With hitTime 3 the first two return here and the third
    // goes on to strike back; with hitTime 0 every hit does.
    const Ptr<Buff> count = AddBuff(c.actor, {"skill_times", 99});
    if (!count || count->Stack() < patience) return true;
  }
  // Cleared before the action is looked at, so the count starts again even if there is no action
  // for this side.
  RemoveBuff(c.actor, "skill_times");
  const std::string& action = isFrontal ? front : back;
  if (action.empty()) return true;
  c.actor->ActionMgr->ChangeAction(action);
  // Keeps the hit from putting its own reaction in place of the action just started.
  c.hit->DestPassiveActionEnable = false;
  return false;
}

// What it blocks becomes one more drone.
void BlockAndGather(ActorCall& c) {
  const std::string effect = c.p.GetS("effect"), bulletEffect = c.p.GetS("bulletEffect");
  const Fp less = c.p.GetFp("dmgReduce", 1);
  if (!c.player || Pierces(c)) return;
  const Spark struck(c, "hitOffsetX"), spark(c, "fxOffsetX", "fxOffsetY");
  const Fp2 center = HitCenter(c.actor);
  Block(c, less);
  if (!effect.empty()) {
    const Fp stray = BattleUtils::RandomRange(-15, 15);
    const Fp2 way = center - struck.place;
    struck.Show(c, effect, center, ActorUtil::DeltaPos2Angle(way.x, way.y) + stray - 45);
  }
  // Only bullets turn into drones; other attacks have been blocked by now and end here.
  if (!c.attacker->AsBullet()) return;
  RepelShaft(c.attacker, "Pierce");
  ActorJs_drillboss_morve3::GenerateCircleFollowBullet(c.actor, spark.place, {c.actor->DirFp(), 0}, "morve3_fly_drop", 0);
  spark.Show(c, bulletEffect, spark.place, 0);
}

// ---- Missiles that wait for each other

constexpr const char *waiting = "morve3_atk3_bt_warning", *launched = "morve3_atk3_bt";

// At a point, from so many degrees above the right.
Ptr<BulletObj> AimFrom(const ActorCall& c, Fp degrees, Fp2 aim, Fp distance, const std::string& action) {
  // The start lies on the line through the aim, and the missile flies back along it, so it heads
  // for the aim at any angle. With 90 degrees and a distance of 12 it starts 12 above and comes
  // straight down.
  const Fp2 way = ActorUtil::Angle2DeltaPos(degrees);
  const Ptr<BulletObj> missile = Shoot(c.actor, {drillObject, action, aim + way * Fp2{distance, distance}, -way});
  if (missile) missile->ChangeDir2(-way);
  return missile;
}

bool HoldMissile(ActorCall& c) {
  const Fp distance = c.p.GetFp("distance", 12), spreadX = c.p.GetFp("xRange", 8), spreadY = c.p.GetFp("yRange", 1);
  const bool isEven = c.p.GetB("nonRandom");
  const int total = c.p.GetI("totalCount", 15);
  if (!c.player) return false;
  ParamSet& params = ParamsOf(c.actor);
  const int index = params.GetI("index");
  const Ptr<PlayerObj> target = AsPlayer(c.actor->TargetMgr->GetDefaultTarget());
  // The height comes from RegisterGroundPos, which therefore has to run first. Without a target
  // the boss aims at its own x.
  Fp2 aim{Center(target ? Ptr<ActorBase>(target) : c.actor).x, params.GetFp("groundY")};
  Fp degrees;
  if (isEven) {
    aim = {params.GetFp("targetX", aim.x), aim.y + 1};
    // An even fan over half a circle: of 15 missiles, index 0 comes from 0 degrees, 7 from 90 and
    // 14 from 180. All share the stored targetX, even if the target has moved since.
    if (total > 1) degrees = Fp(index) / (total - 1) * 180;
  } else {
    degrees = BattleUtils::RandomRange(30, 150);
    const Fp x = BattleUtils::RandomRange(-spreadX, spreadX), y = BattleUtils::RandomRange(0, spreadY);
    aim += Fp2{x, y};
  }
  const Ptr<BulletObj> missile = AimFrom(c, degrees, aim, distance, waiting);
  if (!missile) return true;
  AddTag(missile, "missile");
  // Reached only if the missile was made, so a failed shot leaves its place in the fan to the next
  // call.
  ParamsOf(c.actor).Set("index", index + 1);
  return true;
}

bool Launch(ActorCall& c) {
  if (!c.player) return false;
  for (const auto& missile : OwnBullets(c.actor, {}, "missile")) {
    // Missiles launched earlier may still carry the tag; the test of the action keeps them from
    // being launched a second time.
    const bool isWaiting =
        missile->ActiveState == ActorActivity::Active && missile->ActionMgr->CurrentActionName() == waiting;
    if (isWaiting) missile->ActionMgr->ChangeAction(launched);
  }
  AddBuff(c.actor, {"skill_times", 99, 0, c.actor});
  ParamsOf(c.actor).Set("index", 0);
  return true;
}

// One by one around the target, until there are as many as the buff has layers.
bool Track(ActorCall& c) {
  const Fp distance = c.p.GetFp("distance", 12), step = c.p.GetFp("angleAdd", 15);
  constexpr const char* wish = "Morve3SummonMissile_Track";
  const Ptr<Buff> wanted = FindBuff(c.player, wish);
  if (!wanted || c.actor->ActionMgr->CurrentActionName() != "attack3_loop") return false;
  // The layers are read anew in each call, so the number can still change while the row is
  // running.
  const int count = ParamsOf(c.actor).GetI("bulletCount"), most = wanted->Stack();
  const Ptr<PlayerObj> target = AsPlayer(c.actor->TargetMgr->GetDefaultTarget());
  // Also ends the row early if the target is lost. Count and buff are cleared together, so the
  // next row starts from the first missile.
  if (count >= most || !target) {
    ParamsOf(c.actor).Set("bulletCount", 0);
    RemoveBuff(c.actor, wish);
    c.actor->ActionMgr->ChangeAction("attack3_end");
    return false;
  }
  const std::string action = count + 1 == most ? "morve3_atk3_bt_warning_track_final" : "morve3_atk3_bt_warning_track";
  const bool isLeft = ParamsOf(c.actor).GetI("left") == 1;
  // The two sides mirror each other: with a step of 15 the left goes 165, 150, 135 and the right
  // 15, 30, 45.
  const Fp degrees = isLeft ? Fp(165) - step * count : Fp(15) + step * count;
  if (const Ptr<BulletObj> missile = AimFrom(c, degrees, Center(target), distance, action)) AddTag(missile, "track_missile");
  // The earlier missiles change along with the new one, so the last call puts the whole group into
  // the final action.
  for (const auto& missile : OwnBullets(c.actor, {}, "track_missile")) missile->ActionMgr->ChangeAction(action);
  ParamsOf(c.actor).Set("bulletCount", count + 1);
  return true;
}

// ---- The player's bullets are wiped out

void WipeBullets(ActorCall& c) {
  const std::string effect = c.p.GetS("effect");
  Scan near{CornerBox(c.p)};
  near.filter.ReqPlTag = c.p.GetS("ScanTag");
  std::vector<Fp2> places;
  for (const auto& bullet : ScanBullets(c.actor, near)) {
    // The place is noted before the bullet is sent back or removed, as the effects are shown only
    // after the loop.
    places.push_back(Center(bullet));
    // Tried in this order: a boomerang is returned, a shaft repelled, and only what is neither
    // gets deactivated.
    if (!ReturnBoomerang(bullet) && !RepelShaft(bullet, "Pierce")) bullet->DeactivateOnDeadEnd();
  }
  if (!c.root) return;
  for (const Fp2 place : places) SceneEffect(effect, place);
}

}  // namespace

void AddGuestsDrillBarrages(ScriptKinds& k) {
  ActorFuncs& f = k["drillboss_morve3"].functions;
  f("BehitBlock", "buff skill_times") = BlockAndCount;
  f["BehitBlock_Cast"] = BlockAndGather;
  f["RegisterGroundPos"] = [](ActorCall& c) {
    if (!c.player) return;
    const Ptr<PlayerObj> target = AsPlayer(c.actor->TargetMgr->GetDefaultTarget());
    // The height above the ground is taken off, so a boss in the air still stores the ground: y 5
    // at height 3 gives 2.
    ParamsOf(c.actor).Set("groundY", c.actor->PositionFp().y - Height(c.actor));
    ParamsOf(c.actor).Set("targetX", (target ? Ptr<ActorBase>(target) : c.actor)->PositionFp().x);
  };
  f["Morve3SummonMissile"] = HoldMissile;
  f("FireHoldingMissile", "buff skill_times") = Launch;
  f["RandomLeft"] = [](ActorCall& c) {
    // Track reads this to choose its side; drawn once per row, it keeps all missiles of the row on
    // the same one.
    if (c.player) ParamsOf(c.actor).Set("left", BattleUtils::Random01() > Fp::Point5 ? 1 : 0);
    return static_cast<bool>(c.player);
  };
  f["Morve3SummonMissile_Track"] = Track;
  f["DistXToTargetSmallerThan"] = [](ActorCall& c) {
    const Fp distance = c.p.GetFp("distance", 1);
    const Ptr<ActorBase> target = c.player ? c.actor->TargetMgr->GetDefaultTarget() : nullptr;
    // False without a target, and also at exactly the given distance.
    return target && MathFp::abs(c.actor->PositionFp().x - target->PositionFp().x) < distance;
  };
  f["ScanBulletAndDeactivateMorve3"] = WipeBullets;
}

}  // namespace zarn
