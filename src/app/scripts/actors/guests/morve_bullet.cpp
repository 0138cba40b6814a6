/*
 * Supplies the script functions of the morvebullet kind: sticking in a victim, circling the root
 * actor, flying at a target, catching or merging nearby bullets, and hanging on a chain. Lasting
 * behaviour lives in modules on the bullet: one call creates the module, and later calls start,
 * adjust or drop it, so they look it up first. Arrows stuck in a player are counted in that
 * player's params, under the same key that the slow status of the hero's hits reads. The
 * registration at the end puts the functions into the kind's table.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/modules/follow_modules.h"
#include "app/battle/actor/modules/hang_modules.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/guests/morve_tools.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/modules.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

using Snap = ActorBattleModule_BulletKeepSnapToModel;
using Circle = ActorBattleModule_SineWaveCircleFollow;
using Chain = ActorBattleModule_DynamicChainToCaster;

// ---- Arrows stick in whom they hit, and are counted there

constexpr const char* arrowCount = "morve_arrow_count";

// The arrow tag marks a bullet as counted, so a second call for the same bullet changes nothing.
// The victim comes from the bullet's default target, which must therefore still be the player it
// stuck in. The count never goes below zero here.
void Uncount(const Ptr<ActorBase>& bullet) {
  if (!HasTag(bullet, "arrow")) return;
  bullet->TagMgr->RemoveTag("arrow");
  const Ptr<PlayerObj> victim = AsPlayer(bullet->TargetMgr->GetDefaultTarget());
  const int count = victim ? ParamsOf(victim).GetI(arrowCount) : 0;
  if (count > 0) ParamsOf(victim).Set(arrowCount, count - 1);
}

void StickToVictim(ActorCall& c) {
  const bool isArrow = c.p.GetB("isArrow", true);
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  const Ptr<PlayerObj> victim = AsPlayer(c.actor->TargetMgr->GetLastHit());
  if (!bullet || !victim) return;
  // Must come before SetTarget, because Uncount finds the old victim through the bullet's target.
  // An arrow that passes from one player to another takes one off the first and adds one to the
  // second.
  Uncount(bullet);  // where it stuck until now
  bullet->TargetMgr->SetTarget(victim);
  GetModule<Snap>(bullet)->StartWithCurrentStatus(victim);
  // Other bullets stick too, but get neither the tag nor a place in the count.
  if (!isArrow) return;
  AddTag(bullet, "arrow");
  ParamsOf(victim).Set(arrowCount, ParamsOf(victim).GetI(arrowCount) + 1);
}

void FallOff(ActorCall& c) {
  DropModule<Snap>(c.actor);
  Uncount(c.actor);
}

// ---- Around the hero, then at somebody

void BeginCircle(ActorCall& c) {
  const Fp turn = c.p.GetFp("circleMoveDur", 8), wave = c.p.GetFp("sineMoveDur", 1);
  const Fp coefficient = c.p.GetFp("coefficient", 1), radius = c.p.GetFp("radius", Fp::Point5);
  AddTag(c.actor, "CircleFollow");
  // The place on the circle is only read here, not advanced, so bullets that begin under the same
  // circleFollowCount get the same place.
  const int place = ParamsOf(RootOf(c.actor)).GetI("circleFollowCount");
  GetModule<Circle>(c.actor)->Init(place, turn, wave, coefficient, radius);
}

void FlyAtTarget(ActorCall& c) {
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  // Without a target, the bullet's own targetPos param gives the point to fly to.
  const Fp2 aim = target ? Center(target) : ParamsOf(c.actor).GetFp2("targetPos");
  const Fp speed = BattleUtils::RandomRange(30, 40);
  c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity(MathFp::normalizesafe(aim - Center(c.actor)) * Fp2{speed, speed});
}

void HastenByAction(ActorCall& c) {
  struct Haste {
    const char* action;
    Fp strength;
  };
  // The strength rises by a quarter per loop: loop2 gives 0.25, loop4 gives 0.5 + 0.2 + 0.05 =
  // 0.75, loop5 gives 1. During other actions the buff is still granted, with strength zero.
  const Haste rows[] = {{"skill_B_loop2", Fp::Point2 + Fp::Point05},
                        {"skill_B_loop3", Fp::Point5},
                        {"skill_B_loop4", Fp::Point5 + Fp::Point2 + Fp::Point05},
                        {"skill_B_loop5", 1}};
  const Ptr<ActorBase> hero = RootOf(c.actor);
  const auto row = std::ranges::find(rows, hero->ActionMgr->CurrentActionName(), &Haste::action);
  AddBuff(c.actor, {"1204", 999, row != std::end(rows) ? row->strength : Fp::Zero, hero});
}

// ---- Others nearby

BuffGrant Reward(const ActorCall& c) { return {c.p.GetS("buff"), c.p.GetFp("dur", 1), c.p.GetFp("str", 1), c.root}; }

void CatchThrown(ActorCall& c) {
  const BuffGrant reward = Reward(c);
  Scan near{CornerBox(c.p, {0, 1, 0, 1})};
  near.filter.ReqPlTag = "Throw";
  const List<Ptr<BulletObj>> thrown = ScanBullets(c.actor, near);
  if (thrown.empty()) return;
  // However many bullets are caught, the reward is granted once.
  for (const auto& bullet : thrown) bullet->DeactivateOnDeadEnd();
  AddBuff(c.actor, reward);
}

// Those of one kind join into the oldest.
void Merge(ActorCall& c) {
  const BuffGrant reward = Reward(c);
  const Fp growth = c.p.GetFp("addscale"), largest = c.p.GetFp("maxscale", 1);
  Scan near{CornerBox(c.p, {0, 1, 0, 1}), ActorTargetSort::Default, ActorTargetFactionFilter::allExceptSelf};
  near.filter.ReqPlTag = c.p.GetS("bullet_tag");
  const auto grow = [&](const Ptr<ActorBase>& bullet) {
    AddBuff(bullet, reward);
    // The limit is tested before growing, so the last step may pass it: with maxscale 1 and
    // addscale 0.3, a scale of 0.9 becomes 1.2 and then stays.
    if (bullet->Scale() < largest) bullet->SetScale(bullet->Scale() + growth);
  };
  // The bullet with the greater Time survives, and on a tie the running one does. When the running
  // one loses it is gone, so the loop ends at once; otherwise it goes on and takes in the next,
  // with one reward for each bullet absorbed.
  for (const auto& other : ScanBullets(c.actor, near)) {
    const bool isOlder = other->Time > c.actor->Time;
    (isOlder ? c.actor : Ptr<ActorBase>(other))->DeactivateOnDeadEnd();
    grow(isOlder ? Ptr<ActorBase>(other) : c.actor);
    if (isOlder) return;
  }
}

// ---- A chain to the hero that is only seen

void AddChain(ActorFuncs& f) {
  const auto offset = [](const ActorCall& c) { return static_cast<float>(c.p.Get("HangOffset").ToDouble(-0.1)); };
  f["DynChainStart"] = [offset](ActorCall& c) {
    // A repeated start leaves the existing chain as it is; DynChainReStretch is the way to change
    // its offset.
    if (FindModule<Chain>(c.actor)) return;
    const Ref<Chain> chain = GetModule<Chain>(c.actor);
    chain->HangOffsetOffsetParam = offset(c);
    chain->Start(RootOf(c.actor), "Role/Grimhold/morve_Atk_PurpleB_1_down_01", 0, 0.6f, 0, 1);
  };
  f["DynChainEnd"] = [](ActorCall& c) { DropModule<Chain>(c.actor); };
  f["DynChainReStretch"] = [offset](ActorCall& c) {
    const Ref<Chain> chain = FindModule<Chain>(c.actor);
    if (!chain) return;
    chain->HangOffsetOffsetParam = offset(c);
    chain->ReStretch();
  };
}

}  // namespace

void AddGuestsMorveBullet(ScriptKinds& k) {
  ScriptKind& kind = k["morvebullet"];
  // This assignment replaces the whole entry, so it has to come before functions are added to it.
  kind = {.trace = {.map = 3051}, .next = "morve", .unknown = true};
  ActorFuncs& f = kind.functions;
  f("AddMotion", "buff nogravity") = [](ActorCall& c) {
    const Fp dur = c.p.GetFp("Duration"), distance = c.p.GetFp("Distance");
    if (c.actor->AsBullet()) StartKeyedMotion(c, dur, distance);
  };
  f["HitSetTargetAndSnap"] = StickToVictim;
  f["StopSnap"] = FallOff;
  // Answers true while there is a target. Otherwise it switches to the fallback action and answers
  // false.
  f["LostTargetAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("action", "ArrowBack1");
    if (c.actor->TargetMgr->GetDefaultTarget()) return true;
    c.actor->ActionMgr->ChangeAction(action);
    return false;
  };
  f["RegisterAtkFollow"] = BeginCircle;
  // Works only after RegisterAtkFollow has created the module; false tells the script that there
  // is none.
  f["StartAtkFollow"] = [](ActorCall& c) {
    const Ref<Circle> circle = FindModule<Circle>(c.actor);
    if (circle) circle->StartFollow();
    return static_cast<bool>(circle);
  };
  f["UnRegisterAtkFollow"] = [](ActorCall& c) { DropModule<Circle>(c.actor); };
  f["ActivateFollowTargetMotion"] = FlyAtTarget;
  f("ChangeBuffByCasterAct", "buff 1204") = HastenByAction;
  f["DeletBulletAndAddBuff"] = CatchThrown;
  f["MergeBullet"] = Merge;
  AddChain(f);
}

}  // namespace zarn
