/*
 * Runs fire buffs that shoot or lay something again and again: a ring of circling fireballs, balls
 * thrown at turning angles and patches of burning road. The repeat handlers hold no state of their
 * own; they work out what to do from the buff's elapsed time, the bullets the player still has and
 * the roads already nearby. Passives looked up with `Trigger` set damage, numbers and angles, and
 * some handlers do nothing without theirs.
 */
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"

namespace zarn {
namespace {

constexpr const char* circling = "huanraohuodan";
constexpr Fp turn = 3;

void Launch(const Ptr<BulletObj>& ball, const Ptr<ActorBase>& enemy) {
  // The ball is turned before its action changes, so the flight begins facing the enemy.
  ActorUtilJs::TurnToTarget(ball, enemy, true);
  ball->ActionMgr->ChangeAction("huodanfashe");
  ball->TagMgr->SetTag("");
  ball->TargetMgr->SetTarget(enemy);
}

// One of a ring around the player; the phase is its part of a turn.
void AddToRing(const Ptr<PlayerObj>& player, Fp damage, Fp phase) {
  const Ptr<BulletObj> ball = Shoot(player, {800001, circling, {}, {}, damage});
  if (!ball) return;
  ball->SetScale(1);
  // The action starts part of the way through, to match the ball's place on the circle. With three
  // balls the phases are 0, 1/3 and 2/3, which start the action at 0, 1 and 2 and the circle at
  // .75, 1.75 and 2.75.
  ball->ActionMgr->ChangeActionByParams({circling, {}, turn * phase});
  StartCircle(ball, turn, turn * phase + .75_fp, {2, .2_fp});
  AddTag(ball, circling);
  ParamsOf(ball).Set("NoStageClear", 1);
}

// A ring of fireballs, from which one after the other flies at somebody.
void KeepRing(BuffCall& c) {
  if (!c.player) return;
  const auto ring = OwnBullets(c.player, "firebullet", circling);
  TargetScanParamRarelyUsed filter;
  Fp damage = 1;
  int size = 1;
  if (const TriggerRef passive = Trigger(c.player, 2412)) {
    damage = passive.v(1);
    size = passive.n(2);
  }
  if (const TriggerRef burning = Trigger(c.player, 2417)) {
    damage += burning.v(0);
    // With 2417 the balls hit harder but wait for an enemy that carries a buff tagged as fire.
    filter.ReqBuffTag = "fire";
  }
  // While balls are left, a call sends off at most one and adds none. A new ring is made once the
  // old one is used up.
  if (!ring.empty()) {
    if (const auto enemy = ScanOne(c.player, {.range = Box(16, 8), .filter = filter})) Launch(ring.front(), enemy);
    return;
  }
  for (int i = 0; i < size; ++i) AddToRing(c.player, damage, Fp(i) / size);
}

void ThrowFireballs(BuffCall& c) {
  const Fp time = c.buff->TimeEllapsed - Fp::One;
  if (!c.owner || time < Fp::Zero) return;
  // Counting starts after the first second and turns by 45 degrees per .05 seconds, so 1.1 seconds
  // gives 90. Passive 2423 replaces this by a random angle: v(0) = 60 spreads it from -30 to 30.
  Fp angle = time / .05_fp * 45;
  if (const TriggerRef spread = Trigger(c.owner, 2423)) angle = (BattleUtils::Random01() - .5_fp) * spread.v(0);
  const Fp2 way = ActorUtil::Angle2DeltaPos(angle);
  ActorFuncUtils::CreateHuoDan(c.owner, c.actor->PositionFp(), {way.x * c.actor->DirFp(), way.y}, c.Str(), {}, 24191);
}

void LayRoad(BuffCall& c) {
  const Fp height = Height(c.actor);
  // Roads are laid near the ground and not beside an existing one, so standing still doesn't stack
  // them. The height is then subtracted: at y = 1.2 and .2 above ground, the road lies at 1.
  if (!c.player || height > stepHeight) return;
  if (LiesNear(c.actor, {.7_fp, stepHeight}, 2.5_fp, "fire_road", "fire_road_s")) return;
  ActorFuncUtils::CreateFireRoad(c.player, c.actor->PositionFp() - Fp2{0, height}, c.Str());
}

}  // namespace

void AddElementsFireRoads(BuffFuncs& f) {
  f("Repeat_24011", "buff 1116") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.player, 2401);
    if (!passive) return;
    const Fp dur = passive.v(0), str = passive.v(1);
    for (const auto& enemy : ScanAll(c.player, {.range = Box(2, 2), .filter = FilterOf(c)})) {
      ActorFuncUtils::AddBuffFire(c.player, AsPlayer(enemy), dur, str, 1);
    }
  };
  f("Repeat_24111", "bullet 800001, bullet 800003") = [](BuffCall& c) {
    // The direction turns by 30 degrees per .05 seconds, so after .2 seconds the ball flies at
    // 120.
    const Fp2 way = ActorUtil::Angle2DeltaPos(c.buff->TimeEllapsed / .05_fp * 30);
    Shoot(c.actor, {800001, "huoqiu", HitCenter(c.actor), way, c.Str()});
  };
  f("Repeat_24121", "bullet 800001") = KeepRing;
  f("Repeat_24191", "bullet 800001, bullet 800003") = ThrowFireballs;
  f["Delay_24321"] = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.owner, 2432);
    // One more than n(1) is allowed: with n(1) = 2, three stacks stay and the fourth removes the
    // actor.
    if (passive && passive.n(1) + 1 < c.Stack()) c.actor->DeactivateOnDeadEnd();
  };
  f("Repeat_24411", "buff 24411_end, buff 3003_zudang, bullet 800001, bullet 800003") = LayRoad;
  f["End_24411"] = [](BuffCall& c) {
    if (c.player) c.player->ActionMgr->ChangeAction("fire_road_end");
  };
  f("End2_24411", "buff 24411") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 2441);
    // The passive holds the strength first and the duration second. LayRoad later passes this
    // strength on to the roads.
    if (passive) AddBuff(c.root, {"24411", passive.v(1), passive.v(0), c.root});
  };
  f("Hit_24421", "buff 1116") = [](BuffCall&) {};
}

}  // namespace zarn
