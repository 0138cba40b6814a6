/*
 * Gives the "tk" kind its lift on air hits, its snap to a wall, the end of its grab and its
 * summoned copies, and gives the teacher kind a copy and a rolling ball. What must last between
 * calls is kept on the actors as buffs and countdowns: the air combo is counted in a buff's
 * stacks, and a short countdown spaces the lifts. Triggers decide which extras a move brings.
 * AddHeroesTk binds the functions to the names scripts call, and some of them answer with a bool
 * that tells whether they acted.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// ---- Moves

// Its stacks live on under another name.
void PassOnStacks(const ActorCall& c, const std::string& from, const std::string& to, Fp dur) {
  const Ptr<Buff> buff = FindBuff(c.actor, from);
  if (!buff) return;
  // Strength and stacks are copied before the old buff is removed, since they are read from it.
  // Only the duration starts afresh.
  const BuffGrant next{to, dur, buff->Strength(), {}, buff->Stack()};
  RemoveBuff(c.actor, from);
  AddBuff(c.actor, next);
}

// Hits in the air lift the hero, and the more of them in a row, the more it gets.
void RiseAfterHit(ActorCall& c) {
  if (!c.player || c.actor->ActionCountDown->GetCountDown("DAA") > Fp::Zero) return;
  // For the next 0.15 s further hits do nothing, so a blow that lands on several foes at once
  // lifts the hero only once.
  c.actor->ActionCountDown->SetCountDown("DAA", Fp::Point1 + Fp::Point05);
  const auto give = [&](const char* buff, Fp dur, Fp str) { return AddBuff(c.actor, {buff, dur, str, c.actor}); };
  if (Trigger(c.player, 6314)) give("dodge_tk", Fp::Point2, 1);
  Fp lift = Fp::One + Fp::Point5;
  // Without 6306 there is no combo count and none of the steps below. With all three triggers and
  // 7 stacks, 2301 and 1202_replace are given and the lift is 1.5 + 0.2 = 1.7; tk_attackair_dam
  // waits for 9 stacks.
  if (Trigger(c.player, 6306)) {
    const Ptr<Buff> combo = give("tk_attackair_times", 2, 1);
    const int count = combo ? combo->Stack() : 0;
    const bool isFirm = static_cast<bool>(Trigger(c.player, 6312)), isHigh = static_cast<bool>(Trigger(c.player, 6313));
    if (isFirm && count >= 3) give("2301", 2, 7);
    if (isHigh && count >= 6) {
      give("1202_replace", 2, .3_fp);
      lift += Fp::Point2;
    }
    if (isFirm && isHigh && count >= 9) give("tk_attackair_dam", 2, .2_fp);
  }
  // Motion and nogravity share this 0.25 s, so that gravity stays off for as long as the lift
  // runs.
  const Fp dur = Fp::Point2 + Fp::Point05;
  StartMotion(c.actor, {AddMotionType::Ease, {0, lift}, dur});
  give("nogravity", dur, 1);
}

// Moves the actor only when it returns true; with no sideways input or no fitting wall within
// reach, position and facing stay as they were.
bool SnapToWall(ActorCall& c) {
  const Fp side = c.actor->Input->GetMoveDirSimple().x;
  if (side == Fp::Zero) return false;
  const int32_t walls = ActorDefine::CollisionFilterToLayerMask(CollisionFilter::Solid | CollisionFilter::AirWall);
  const RaycastHit2DWarp wall = c.actor->ActorPosition->CheckCollideWithNoMove({side, 0}, .5_fp, walls, false);
  // An upright wall has a normal with almost no y. This turns away floors, ceilings and slopes.
  if (!wall || MathFp::abs(wall.normal.y) >= Fp::Point05) return false;
  // Stops short of the wall by the controller's margin, so that the actor does not end up touching
  // or inside it.
  c.actor->SetPositionFp(c.actor->PositionFp() +
                         Fp2{side * (wall.distance - ActorDefine::ActorCharactorControllerGenericMargin), 0});
  c.actor->SetDirFp(side);
  return true;
}

// The longer it has held, the harder it throws.
void EndGrab(ActorCall& c) {
  // Counts thirtieths of a second beyond the first 0.72 s: a hold of 0.92 s gives 6, and one of
  // 1.12 s gives 12, capped at 8 below. It is read before ChangeSkill because the time belongs to
  // the action still running.
  const Fp frames = (c.actor->ActionMgr->Time - Fp::Point5 - Fp::Point2 - Fp::Point02) * 30;
  ActorFuncUtils::ChangeSkill(c.player, Trigger(c.player, 6339) ? "grab_flyendyes" : "grab_flyend");
  if (frames > Fp::Zero && Trigger(c.player, 6319)) {
    AddBuff(c.actor, {"tk_grab_dam", 5, MathFp::min(frames, 8), c.actor});
  }
}

// ---- Copies

void SummonBaby(ActorCall& c) {
  BattleUtilsJs::SummonMonsterParams monster;
  monster.ParseJsonObj(c.p.json);
  const Ptr<PlayerObj> baby = SummonAsTold(c, monster);
  // The copy takes over the strength of the root's 1311 buff as it is at this moment; without that
  // buff it still appears, only with no bonus.
  if (const Ptr<Buff> buff = FindBuff(c.root, "1311"); baby && buff) {
    AddBuff(baby, {"tk_fenshendam", 9999, buff->Strength(), c.root});
  }
}

void SummonLentBaby(ActorCall& c) {
  BattleUtilsJs::SummonMonsterParams monster;
  monster.ParseJsonObj(c.p.json);
  // Set after parsing so that it wins over a skin named in the parameters.
  monster.skinOverride = "02";
  const Ptr<PlayerObj> baby = SummonAsTold(c, monster);
  if (const Ptr<PlayerSkill> skill = LentSkill(c.root, 1005011); baby && skill) {
    // The buff holds only the part above 1: a multiplier of 1.5 becomes a strength of 0.5.
    AddBuff(baby, {"1301", 99, skill->AttrTeacherDamageMul() - Fp::One});
  }
}

struct BabyStrike {
  const char* action;
  Fp2 offset;
};

void StrikeAsBaby(ActorCall& c) {
  static const BabyStrike strikes[] = {{"baby_atk1", {.5_fp, 1.5_fp}}, {"baby_atk2", {0, 2}},
                                       {"baby_atk3", {-2, 2}},         {"baby_atk32", {-2, 2}},
                                       {"baby_atk7", {2, -2}},         {"baby_atk8", {0, -2}},
                                       {"baby_atk9", {-1.5_fp, -2}},   {"baby_atk92", {-1.5_fp, -.5_fp}}};
  // A "test" value from 0 to 7 forces that strike; the default 999 lies outside the table and
  // leaves the choice to chance.
  const int count = std::size(strikes), wanted = c.p.GetI("test", 999);
  if (!Trigger(c.root, 6332)) return;
  const Fp2 center = HitCenter(c.hit->Target);
  int index = BattleUtils::RandomRangeInt(0, count);
  if (wanted >= 0 && wanted < count) index = wanted;
  // Only the last strike follows the target's facing. For a target facing -1, its offset (-1.5,
  // -0.5) becomes (1.5, -0.5) and it flies along -1, so it comes from behind; the others keep
  // their fixed sides.
  const Fp2 side{index == count - 1 ? c.target->DirFp() : Fp::One, 1};
  const Ptr<BulletObj> strike = Shoot(c.root, {10050101, strikes[index].action, center + strikes[index].offset * side,
                                               Fp2{side.x, 0}, 1, SkillOf(c.root, "attack1")});
  strike->TargetMgr->SetTarget(c.target);
}

// ---- Its lent skill

void RollLentBall(ActorCall& c) {
  const Ptr<BulletObj> ball = Shoot(c.actor, {100005, "rolla", {}, {}, 1, LastSkill(c.root)});
  if (!ball) return;
  const Fp value = LentValue(c, 0);
  // The stacks are cut to a whole number but the duration below is not: a value of 2.5 gives 2
  // stacks and 1.5 s of tk_rebound_bullet.
  const int stack = static_cast<int32_t>(value);
  AddBuff(ball, {"1204tkbullet2", 99, 1, c.root, stack});
  AddBuff(c.root, {"tk_rebound_bullet", Fp::One + value * .2_fp, 1, c.root, stack});
}

}  // namespace

void AddHeroesTk(ScriptKinds& k) {
  k["tk"] = {.trace = {.map = 3294, .born = 3292, .gone = 3293}, .born = {HeroBirth}, .gone = {ClearToKept}};
  ActorFuncs& f = k["tk"].functions;
  f["FastStandByLastAction"] = [](ActorCall& c) {
    const Ptr<GameActionLogic> last = c.actor->ActionMgr->LastAction;
    // Gives true when the last action is a different one. On a match the comma discards
    // ChangeAction's result and gives false; no last action counts as an empty name.
    return (last ? last->Name : "") != c.p.GetS("last_action") || (c.actor->ActionMgr->ChangeAction("stand"), false);
  };
  // Wraps the shared function of the same name, so that tk_ActionReplace is gone before the shared
  // part runs.
  f["TeacherSkill"] = [](ActorCall& c) {
    const ActorFuncJs* shared = ActorFuncsJs::AllFuncs().Find("TeacherSkill");
    if (!shared) return true;
    RemoveBuff(c.actor, "tk_ActionReplace");
    return (*shared)(c.script, c.p.json, c.obj);
  };
  f["DownAddDodge"] = [](ActorCall& c) {
    RemoveBuff(c.actor, "dodge_tk_suc");
    AddBuff(c.actor, {"dodge_tk", Fp::Point2, 1, c.actor});
    if (Trigger(c.player, 6307)) AddBuff(c.actor, {"3006_ResIgnoreDash", Fp::Point2, 1, c.actor});
  };
  f["SetCD_atkdashD"] = [](ActorCall& c) { c.actor->ActionCountDown->SetCountDown("atkdashD", Fp::Point2 + Fp::Point5); };
  // Forms a pair with ReAddBuff1204: the stacks wait up to 1.5 s under the second name and come
  // back with a duration of 1.
  f["SaveBuff1204"] = [](ActorCall& c) { PassOnStacks(c, "1204tk_10stack", "1204tk_10stack_save", Fp::One + Fp::Point5); };
  f["ReAddBuff1204"] = [](ActorCall& c) { PassOnStacks(c, "1204tk_10stack_save", "1204tk_10stack", 1); };
  f("HitAddMotion", "buff 2301, buff nogravity, buff tk_attackair_times") = RiseAfterHit;
  f["SummonSkill_tk"] = SnapToWall;
  f["Grab"] = [](ActorCall& c) {
    EndGrab(c);
    return false;
  };
  f("SummonTkBaby", "buff 2209") = SummonBaby;
  f("TkBabyHitEvent", "bullet 10050101") = StrikeAsBaby;

  k["teacher_tkbullet"] = {.trace = {.map = 3288}};
  k["teacher_tkbullet"].functions("SummonNpcTk", "buff 2209") = SummonLentBaby;
  k["teacher_tkbullet"].functions("CreateBulletAndAddBuff_Tk_Teacher", "buff 1204tkbullet2, bullet 100005") = RollLentBall;
}

}  // namespace zarn
