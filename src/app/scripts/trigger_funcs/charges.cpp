/*
 * Fills a trigger table with callbacks, keyed by names such as tr5034, that pay out charges, fire
 * bullets and link passives to one another. AddCharges registers three groups; a callback reads
 * its tuning values through c.v and c.n and acts on c.player. Progress between calls is kept on
 * the player: in MP slot 0, in the stack of the rc_bat_stack buff and in the pump_stack parameter.
 * Bullets already in the air are found again by their tags, so the tag set after a shot and the
 * one searched for before the next must stay the same.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {
namespace {

// Yields null when the player has no attack chain or the chain has no first skill. Callers hand
// the result straight to Shoot, so a bullet may be fired without a skill activation.
Ref<SkillActivateFixedPointWrap> AttackSkill(const Ptr<PlayerObj>& player) {
  const Ptr<PlayerSkillChain> chain = (*player->SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Attack)];
  const Ref<PlayerSkill> skill = chain ? chain->FirstSkill() : nullptr;
  return skill ? skill->SkillActivate : nullptr;
}

// ---- Firings fill a slot; when it is full, a buff is ready

struct Charge {
  const char* ready;
  // The order matters to the brace lists below: highlight stands before cd here, while Rest takes
  // cd first.
  Fp dur, strength, highlight, cd;
};

// MP slot 0 is the gauge. While the ready buff is on the player the gauge is left alone. With
// isFilled false nothing is added, yet the threshold is still tested, so a gauge that is already
// full pays out even on a hit that does not count.
bool FillCharge(const TriggerCall& c, const Charge& charge, bool isFilled = true) {
  if (FindBuff(c.player, charge.ready)) return true;
  if (isFilled) c.player->Attr->ChangeMPBy(c.v(0), 0);
  // From an empty slot and with 25 a firing, the fourth firing reaches 100 and goes on to the
  // buff.
  if (c.player->Attr->GetMP(0) < 100) return false;
  // The rest begins only if the buff was really given; a refused buff leaves the trigger free to
  // try again.
  return Give(c.player, {charge.ready, charge.dur, charge.strength, c.player}) && c.Rest(charge.cd, charge.highlight);
}

void AddCharged(TriggerFuncs& f) {
  f("tr5034old", "buff 50341") = [](TriggerCall& c) {
    return FillCharge(c, {"50341", 999, 7, 999, Fp::Point1}, Counts(c.hit));
  };
  f("tr5036old", "buff 50361") = [](TriggerCall& c) { return FillCharge(c, {"50361", 999, 7, 999, Fp::Point1}); };
  f("tr5038old", "buff 50381") = [](TriggerCall& c) {
    // Strength is one plus a bonus, so c.v(2) = 0.2 gives 1.2. The highlight lasts as long as the
    // buff, since both take c.v(1).
    return FillCharge(c, {"50381", c.v(1), Fp::One + c.v(2), c.v(1), c.v(3)});
  };
  f("tr5034", "buff 2301_ha, buff 2306, buff 3021, buff 50341_pre, effect Common/Shield_behit") = [](TriggerCall& c) {
    return Counts(c.hit) && Give(c.player, {"50341_pre", c.v(0), c.v(1), c.player}) && c.Rest(1);
  };
  f("tr5036", "buff 50361") = [](TriggerCall& c) { return Give(c.player, {"50361", c.v(0), 7, c.player}); };
}

// ---- Bullets

bool SendBat(TriggerCall& c) {
  // The player named rc fires its own bullet; others get the teacher variant. The choice has to
  // agree in three places: the type searched for, the bullet id and the action name.
  const bool isOwn = c.player->ActorName() == "rc";
  if (ActorDefine::IsAttackState(c.player->ActionMgr->CurrentActionType())) return false;
  // One bat at a time: this finds the teacher_bat tag that is put on the bullet after a successful
  // shot.
  if (!OwnBullets(c.player, isOwn ? "rcbullet" : "teacher_rcbullet", "teacher_bat").empty()) return false;
  const int enough = c.n(1), life = c.n(2);
  const Ptr<Buff> layers = AddBuff(c.player, {"rc_bat_stack", 9999, 1, c.player});
  if (!layers) return false;
  // The effect restarts at exactly 20 and 40 layers, not at the counts between.
  if (layers->Stack() == 20 || layers->Stack() == 40) layers->ForceRestartEffect();
  if (layers->Stack() < enough) return false;
  // The scan comes after the count, so with nobody in the box the layers stay and a later call can
  // fire as soon as a target appears.
  const Ptr<ActorBase> target = ScanOne(c.player, {Box(10, 8)});
  if (!target) return false;
  // The layers are spent before the shot, so they are gone even if Shoot returns nothing.
  EndSoon(layers);
  // A target at x = 1 and a player at x = 3 give -1, to the left; equal positions count as right.
  const Fp side = target->PositionFp().x < c.player->PositionFp().x ? -1 : 1;
  const Ptr<BulletObj> bat = Shoot(c.player, {isOwn ? 10040101 : 100004,
                                              isOwn ? "bat_talent" : "bat",
                                              Center(c.player),
                                              {side, Fp::Point5},
                                              1,
                                              AttackSkill(c.player)});
  if (!bat) return false;
  AddBuff(bat, {"skill_bullet_time", life, 1, c.player});
  AddTag(bat, "teacher_bat");
  PlayEffect(bat, "Role/Rc/rc_bat_001");
  // The highlight takes the same value as the bat's lifetime buff, so change the two together.
  return c.Rest(0, life);
}

// Pumps float in an arc above their hero.
void ArrangePumps(const List<Ptr<BulletObj>>& pumps) {
  // One motion record serves the whole loop; only the two offsets are rewritten for each pump.
  AddMotionData motion;
  motion.MotionType = AddMotionType::TrackTarget;
  motion.DurationEx = motion.TrackInitSpeedEx = motion.MaxSpeedEx = motion.TrackAccelerateEx = motion.TrackDurEx = 999;
  motion.DeltaY = 1.2_fp;
  motion.CanInterrupt = motion.NoTargetEndAction = motion.EndMotionOnTrackArrived = false;
  motion.TrackTargetBindPos = ActorBindPos::BehitBoxCenter;
  motion.Tag = "6434";
  for (int i = 0; i < pumps.Count(); ++i) {
    // Places are centred on zero. Three pumps get -1, 0 and 1, hence x offsets of -0.4, 0 and 0.4
    // and heights of 1.1, 1.2 and 1.1; a lone pump hangs at 0 and 1.2.
    const Fp place = Fp(i) - Fp(pumps.Count() - 1) * Fp::Point5;
    motion.TrackTargetOffsetX = place * .4_fp;
    motion.TrackTargetOffsetY = 1.2_fp - place * place * Fp::Point1;
    ActorMotionMgr& motions = *pumps[i]->MotionMgr;
    // The search string must equal motion.Tag. A pump that already has this motion gets new
    // parameters instead of a second motion pulling at it.
    const auto& running = motions.FindByTag("6434");
    if (running.empty()) motions.CreateMotion(&motion);
    else running[0]->InitWithParams(&motions, &motion);
  }
}

bool GatherPumps(TriggerCall& c) {
  if (!ActorDefine::IsIdleState(c.player->ActionMgr->CurrentActionType())) return false;
  ParamSet& params = ParamsOf(c.player);
  const int count = params.GetI("pump_stack");
  // The count is tested before it is raised. With c.n(1) = 3 the calls see 0, 1, 2 and 3, so the
  // fourth one fires and sets the count back to 0.
  const bool isEnough = count >= c.n(1);
  params.Set("pump_stack", isEnough ? 0 : count + 1);
  // The count has been reset by now, so a full turn that meets five pumps is used up without a new
  // one.
  if (!isEnough || OwnBullets(c.player, "rcbulletF", "6434").Count() >= 5) return true;
  const Ref<PlayerSkill> skill = c.player->SkillMgr->FindSkillByActionName("attack1");
  const Fp dir = c.player->DirFp();
  const Ptr<BulletObj> pump = Shoot(c.player, {10040102,
                                               "pump0",
                                               c.player->TransformPointToGlobal({0, 2}),
                                               {dir, dir},
                                               1,
                                               skill ? skill->SkillActivate : nullptr,
                                               MakeParams({{"target", Ptr<Object>(c.player)}})});
  if (pump) {
    // Tag 6434 is what the limit of five and the rearranging below search for; it must be set
    // before ArrangePumps runs.
    for (const char* tag : {"6434", "rc_pump", "Throw"}) AddTag(pump, tag);
    AddBuff(pump, {"skill_bullet_time", 30, 1, c.player});
    ParamsOf(pump).Set("NoStageClear", 1);
  }
  // Places depend on the number of pumps, so the older ones have to move as well when one is
  // added.
  ArrangePumps(OwnBullets(c.player, "rcbulletF", "6434"));
  return true;
}

bool CallArrowsBack(TriggerCall& c) {
  if (!c.target) return true;
  Fp strength = c.v(1);
  int arrows = 0;
  const List<Ptr<BulletObj>> bullets = OwnBullets(c.player, "morvebullet", "arrow");
  for (const auto& arrow : bullets) {
    // The default target is read before ClearAll wipes it; arrows aimed at somebody else stay as
    // they are.
    if (arrow->TargetMgr->GetDefaultTarget() != c.target) continue;
    arrow->ActionMgr->ChangeAction("ArrowBack1");
    arrow->TargetMgr->ClearAll();
    ++arrows;
  }
  // The bonus counts per arrow, because the sum is multiplied below: 0.5 + 0.1 with three arrows
  // makes 1.8.
  if (HasAll(c.player, {6822, 6824})) strength += c.v(2);
  if (arrows > 0) {
    BattleUtils::ForceHit(c.player, c.target, "morve_ripper", 10380101, "morve_ripper", strength * arrows,
                          c.player->ActionMgr->CurrentActionName());
  }
  // The wound goes even when no arrow was found and no hit was dealt.
  return RemoveBuff(c.target, "morve_arrowwound");
}

void AddBullets(TriggerFuncs& f) {
  f("tr4101", "bullet 800004") = [](TriggerCall& c) {
    const Ptr<ActorBase> at = ObjectIn<ActorBase>(c.obj);
    Shoot(c.player, {800004, "shockwave", at->PositionFp(), {}, c.v(0)});
  };
  f("tr5041", "bullet $bullet_id") = [](TriggerCall& c) {
    const Ptr<BulletObj> bullet = Shoot(c.player, {c.player->ActorName() == "es" ? 10340101 : 100034,
                                                   "talentBullet",
                                                   Center(c.player),
                                                   {},
                                                   c.v(0),
                                                   AttackSkill(c.player)});
    // The scale comes to 1.35. The shared rest that follows starts whether or not a bullet was
    // made.
    if (bullet) bullet->SetScale(Fp::One + Fp::Point1 + .25_fp);
    return RestShared(c, c.v(1));
  };
  f("tr5045", "buff 50451_lifetime, buff 50451_pvp, bullet $bullet_id") = [](TriggerCall& c) {
    const int id = c.player->ActorName() == "jn" ? 10020101 : 100002;
    // The lifetime buff depends on the shot, the rest does not.
    if (Shoot(c.player, {id, "JN_Time", Center(c.player), {}, 0}))
      AddBuff(c.player, {"50451_lifetime", c.v(0), 1, c.player});
    return RestShared(c, c.v(1));
  };
  f("tr5043", "buff rc_bat_stack, effect Role/Rc/rc_bat_001, bullet $bullet_id") = SendBat;
  f("tr6434", "buff skill_bullet_time, bullet 10040102") = GatherPumps;
  f["tr6823"] = CallArrowsBack;
}

// ---- Passives that work on others

// What the display shows beside another passive: the slot that pays for it, and how much.
bool ShowPrice(const TriggerRef& of, const Any& price) {
  // Writes into the parameters of the other trigger, which must not be null. tr6438 tests the
  // pointer first, and tr6728 asks HasAll.
  of->ParamSet->Set("costslot", 3);
  of->ParamSet->Set("cost", price);
  return true;
}

void AddLinks(TriggerFuncs& f) {
  f["tr5800"] = [](TriggerCall& c) {
    if (!HasAll(c.player, {5808, 5826})) return false;
    AddTrigger(c.player, 58281, 1);
    // Refresh after the trigger is added, so that the skills are rebuilt with it in place.
    RefreshSkills(c.player);
    return true;
  };
  for (const char* name : {"tr6518", "tr6520"}) {
    f[name] = [](TriggerCall& c) {
      // Both names share this callback and both passives are required, so either may come first;
      // the test for 6591 keeps the other from adding it again.
      if (!Trigger(c.player, 6591) && HasAll(c.player, {6520, 6518})) {
        AddTrigger(c.player, 65911, static_cast<int32_t>(MathFp::round(c.node->Lvl())));
      }
    };
  }
  f["tr6438"] = [](TriggerCall& c) {
    const Fp price = c.v(1) - Bonus(c.player, 6440, 1);
    const TriggerRef shown = Trigger(c.player, 6438);
    return !shown || ShowPrice(shown, price);
  };
  f["tr6728"] = [](TriggerCall& c) { return !HasAll(c.player, {6726, 6727}) || ShowPrice(Trigger(c.player, 6726), 15); };
  f("tr6439", "buff rc_3024_sp") = [](TriggerCall& c) {
    return HasAll(c.player, {6439, 6440}) && Give(c.player, {"rc_3024_sp", 9999, 1, c.player});
  };
  f["tr6721"] = [](TriggerCall& c) {
    // The pair is looked up once and used twice: both present adds c.v(1) to the ball, and
    // whichever is present has its cooldown set to 0.1.
    const TriggerRef linked[] = {Trigger(c.player, 6721), Trigger(c.player, 6726)};
    SpBall(c.player, Center(c.player), linked[0] && linked[1] ? c.v(0) + c.v(1) : c.v(0));
    for (const TriggerRef& trigger : linked) {
      if (trigger) trigger->SetCD(0, Fp::Point1);
    }
    return true;
  };
  f["tr6523"] = [](TriggerCall& c) {
    const Ptr<Buff> shield = FindBuff(c.player, "selka_shield");
    if (!shield) return true;
    // Everything is read from the shield before it is removed, since the new grant needs its
    // duration, strength and stack.
    const BuffGrant again{shield->Idx(), shield->Duration(), shield->Strength(), c.player, shield->Stack()};
    return RemoveBuff(c.player, again.id) && Give(c.player, again);
  };
  f["tr6821"] = [](TriggerCall& c) {
    const Fp cd = c.p.GetFp("v1", 5);
    // Works on the health that is missing: 40 of 100 left and c.v(0) = 0.1 make 6.
    c.player->Attr->ChangeHealableHpBy((c.player->Attr->MaxHp() - c.player->Attr->HP()) * c.v(0), true);
    return RestShared(c, cd);
  };
}

}  // namespace

// The three groups use different names, so their order does not matter.
void AddCharges(TriggerFuncs& f) {
  AddCharged(f);
  AddBullets(f);
  AddLinks(f);
}

}  // namespace zarn
