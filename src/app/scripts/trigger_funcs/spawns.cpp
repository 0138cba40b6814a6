/*
 * Fills the table of passives, by name, with functions that hand out other triggers, shoot
 * bullets, dash, or hurt somebody thrown against a wall or the ground. Each function gets a
 * TriggerCall with the player, the others involved and the numbers of the passive, which it reads
 * by index with v. The usual path is to test the conditions, find a target or place, shoot or give
 * a buff, and start a pause with Rest. Where Rest stands relative to the tests matters: it decides
 * whether a failed attempt costs the pause too.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/monster_env_trigger.h"
#include "app/input/game_input_manager.h"
#include "app/input/vibration/vibration_runner.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// ---- Other triggers

bool GiveMonstersTrigger(TriggerCall& c) {
  const auto trigger = MakeRef<MonsterEnvTrigger>(c.p.GetI("Id"), static_cast<int32_t>(c.p.GetFp("Lv")));
  // The black list is set before the manager receives the trigger, so it already holds when Add
  // runs.
  trigger->SetTagBlackList("Stuff,Trap");
  BattleBase::Cur->MonsterEnvTriggerMgr->Add(trigger);
  return true;
}

bool GiveTrigger(TriggerCall& c) {
  // A "Lv" of 0 stands for the level of the node that gives the trigger, rounded to a whole
  // number.
  const int id = c.p.GetI("Id"), level = c.p.GetI("Lv"), refresh = c.p.GetI("RefreshSkill");
  const PlayerTriggerNodeSource source = c.node->Source;
  const Ref<PlayerTriggerNode> node =
      PlayerTriggerMgr::NewTriggerNode(id, level != 0 ? level : static_cast<int32_t>(MathFp::round(c.node->Lvl())));
  if (node) {
    // The new node takes over the source of its giver before it is added, so the manager already
    // sees the right source.
    node->Source = source;
    c.player->TriggerMgr->AddTriggerNode(node);
  }
  // This comes after the node is added, so that skills which it brings are part of the refresh. It
  // also runs when no node could be made.
  if (refresh == 1) RefreshSkills(c.player);
  return true;
}

// ---- Bolts from above

bool StrikeWithBolt(const TriggerCall& c, const Ptr<ActorBase>& target) {
  // The result is a constant true, so that callers can put the shot into a chain of conditions.
  Shoot(c.player, {800002, "lei6", target->PositionFp(), {1, 0}, c.v(1)});
  return true;
}

// The parameter cd is the index of the value that holds the pause, not the pause itself. Only the
// nearest one is considered: if it is invincible, no other is tried, and without a strike there is
// no pause.
bool StrikeNearest(TriggerCall& c, const BattleTargetScanRange& range, const std::string& tag, int cd) {
  Scan scan{range, ActorTargetSort::Nearest};
  scan.filter.ReqBuffTag = tag;
  const Ptr<ActorBase> target = ScanOne(c.player, scan);
  if (!target || target->GetInvincipalLevel() > 0) return false;
  return StrikeWithBolt(c, target) && c.Rest(c.v(cd));
}

void AddBolts(TriggerFuncs& f) {
  f["tr1000"] = [](TriggerCall& c) {
    if (c.player->Attr->HPR() > Fp::Point5) return false;
    // The pause begins before the search, so it is spent even when nobody is in the box.
    // StrikeNearest does the opposite and rests only after a strike.
    c.Rest(c.v(2));
    const Ptr<ActorBase> target = ScanOne(c.player, {Box(4, 2), ActorTargetSort::Random});
    return target && StrikeWithBolt(c, target);
  };
  f["tr1066"] = [](TriggerCall& c) {
    if (c.player->Attr->ShieldR() <= c.v(0)) return false;
    c.Rest(c.v(2));
    // The bolt goes to whoever is at the root of the attack, not to the attacking object itself.
    const Ptr<ActorBase> attacker = c.attacker->RootCaster();
    return attacker && StrikeWithBolt(c, attacker);
  };
  f["tr1072"] = [](TriggerCall& c) { return StrikeNearest(c, Box(4, 2), "", 0); };
  f["tr1094"] = [](TriggerCall& c) { return StrikeNearest(c, Box(6, 3), "elec", 2); };
  f("tr1161", "bullet 10280102") = [](TriggerCall& c) {
    if (!c.foe || c.attacker->ActionMgr->CurrentActionName() == "D") return false;
    const Fp damage = c.v(0), chance = c.v(1), cd = c.v(2);
    // A failed draw returns true but neither shoots nor starts the pause.
    if (!Chance(chance)) return true;
    const Fp2 end = Center(c.foe);
    const Fp angle = BattleUtils::Random01() * Fp::PiTimes2;
    // The start lies on a circle of radius 5 around the centre of the foe, and end - start points
    // back to that centre. An angle of 0 gives a start 5 above it and the direction {0, -5}.
    const Fp2 start{end.x + MathFp::sin(angle) * 5, end.y + MathFp::cos(angle) * 5};
    Shoot(c.player, {10280102, "D", start, end - start, damage});
    return c.Rest(cd);
  };
}

// ---- Bursts of ice, poison and air

void AddBursts(TriggerFuncs& f) {
  f("tr1099", "bullet 800003") = [](TriggerCall& c) {
    const Fp2 place = Ahead(c.player, {1.5_fp, 0});
    // Where the ground 1.5 ahead is at a height of 0.5 or more, no ice appears and no pause
    // begins.
    if (BattleUtils::GroundHeight(place) >= Fp::Point5) return false;
    Shoot(c.player, {800003, "iceground", place});
    return c.Rest(c.v(2));
  };
  f("tr1105", "bullet 800003") = [](TriggerCall& c) {
    // The comma operator drops the result of Shoot, so the function returns true whenever the
    // chance comes up.
    return Chance(c.v(0)) && (Shoot(c.player, {800003, "break_iceboom", Center(c.player)}), true);
  };
  f("tr1113", "bullet 800004") = [](TriggerCall& c) { Shoot(c.player, {800004, "shockwave", {}, {}, c.v(0)}); };
  f("tr1104", "bullet 800003") = [](TriggerCall& c) {
    // The tag is tested first, so a chance is drawn only for those who died slowed.
    if (!HasBuffTag(c.dead, "slow") || !Chance(c.v(0))) return false;
    Shoot(c.player, {800003, "kill_iceboom", Center(c.dead), {}, c.v(2) + Bonus(c.player, 2208)});
    return ClearBody(c.dead);
  };
  f("tr1123", "bullet 800005") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "poison")) return false;
    // The place is read while the body is still there. ClearBody has to stay last, because the
    // effect and the bullet both take their positions from the body.
    const Fp2 place = c.dead->PositionFp();
    PlayEffect(c.player, "Common/buff_651", {Center(c.dead)});
    Shoot(c.player, {800005, "poisonfog", place});
    return ClearBody(c.dead);
  };
}

// ---- Marks, lasers, charges

bool MarkAndDrawMp(TriggerCall& c) {
  if (!c.foe) return true;
  // The player's own stack of this buff decides below whether a ball may still be sent.
  const Ptr<Buff> own = FindBuff(c.player, "11921");
  if (FindBuff(c.foe, "11921")) return true;
  // This is the highest stack at which a ball is still sent. With v0 = 2 and v2 = 10 it is 5: a
  // stack of 5 passes, a stack of 6 doesn't.
  const Fp amount = c.v(0), most = c.v(2) / amount;
  // The foe gets the mark even if the player is over the limit, and while it lasts the check above
  // ends further calls early.
  AddBuff(c.foe, {"11921", c.v(1), 1, c.player});
  if (!own || own->Stack() > most) return true;
  PlayEffectTowards(c.player, "Common/buff_643_1", {Center(c.foe)});
  const Ptr<BulletObj> ball = Shoot(c.player, {1006, "fly", Center(c.foe), {}, 0});
  if (!ball) return true;
  // The ball starts at the foe with no damage and has the player as its target. It carries the
  // buff, its duration and its strength as params.
  ball->TargetMgr->SetTarget(c.player);
  ParamSet& params = ParamsOf(ball);
  params.Set("buff", "1112");
  params.Set("dur", Fp::Point1);
  params.Set("str", amount);
  return true;
}

void AddMarks(TriggerFuncs& f) {
  f("tr1192", "buff 11221, bullet 1006, effect Common/buff_643_1") = MarkAndDrawMp;
  f("tr1206", "bullet 102502") = [](TriggerCall& c) {
    // One laser at a time: the tag added to it below is what this test looks for.
    if (!OwnBullets(c.player, "kkbulletlaser").empty()) return;
    const Ref<PlayerSkill> skill = c.player->SkillMgr->FindSkillByActionName("attack1");
    const Ptr<BulletObj> laser = Shoot(c.player, {102502, "jump", {}, {1, 0}, 1, skill ? skill->SkillActivate : nullptr});
    AddTag(laser, "kkbulletlaser");
    ParamsOf(laser).Set("NoStageClear", 1);
  };
  f["tr1320"] = [](TriggerCall& c) {
    Scan scan{Box(99, 99)};
    scan.filter.ReqBuffTag = "ice_jn";
    const int frozen = ScanAll(c.player, scan).Count();
    // The same scan is used again with another tag, so somebody who has both tags counts in both
    // numbers. With 3 frozen, 2 slow, v4 = 2 and v5 = 1 the amount is 8.
    scan.filter.ReqBuffTag = "slow_jn";
    const int slow = ScanAll(c.player, scan).Count();
    const Fp amount = c.v(4) * frozen + c.v(5) * slow;
    if (amount > Fp::Zero) AddBuff(c.player, {"1112_chain3", Fp::Point1, amount, c.player});
  };
}

// Moves the player behind a target close by, as long as the buff "11781_skill" is there. The buff
// is removed only after a dash, so it pays for one dash and stays for a later call when no target
// is found. A dash returns false, the early exits return true.
bool DashBehind(TriggerCall& c) {
  if (!FindBuff(c.player, "11781_skill")) return true;
  const Ptr<ActorBase> target = ScanOne(c.player, {{BattleTargetScanShape::Rect, 2, 0, 2, 1.5_fp}});
  if (!target) return true;
  c.player->TargetMgr->SetTarget(target);
  // In the target's own space negative x lies behind it. A collision width of 1 gives -0.5 - 0.5 =
  // -1, half a unit clear of its back.
  const Fp2 behind = target->TransformPointToGlobal({-Fp::Point5 * target->SceneCollideSize.x - Fp::Point5, 0});
  const Fp2 way = behind - c.player->PositionFp();
  // Multiplying by the facing turns the way into one along the facing: for a player who faces
  // left, -3 becomes 3. The player may be turned only afterwards, or the sign would be wrong.
  StartMotion(c.player, {AddMotionType::Linear, {way.x * c.player->DirFp(), way.y}, Fp::Point1, false, false});
  // The player ends up facing the target: to the left of it the sign is -1, so the direction
  // becomes 1.
  c.player->SetDirFp(-MathFp::sign(behind.x - target->PositionFp().x));
  c.player->ActionMgr->ChangeAction("b3");
  c.Rest(c.v(0));
  RemoveBuff(c.player, "11781_skill");
  return false;
}

// ---- Who was thrown hits a wall or the ground

void Vibrate(const Ptr<PlayerObj>& player) {
  const auto input = GameInputManager::Instance();
  // Nothing vibrates without a manager or a runner, or where the PvP rules turn it off for this
  // player.
  if (!input || !input->MobileVibrationRunner || !PvpDefine::EnableVibration(player)) return;
  input->MobileVibrationRunner->Execute(player->Input ? player->Input->PlayerId() : 0, IVibrationRunner::Channel::Hit,
                                        "3_mid_short", 1);
}

void ShowImpact(const Ptr<PlayerObj>& thrown, Fp2 at, Fp size, Fp rotation) {
  SceneEffect("Hit/mhcr2_attack2_01a", at, {size, size}, rotation);
  thrown->PlayAudio("sfx_wall_impact");
}

bool HitWall(TriggerCall& c) {
  constexpr Fp least = ActorDefine::ActorHitWallMinSpeed, most = 15;
  if (!c.dead || c.dead->Faction == c.player->Faction) return false;
  const Fp strength = c.v(0), more = Bonus(c.player, 1127);
  const Fp velocity = c.dead->ActorPosition->m_gravitySpeed.x;
  const Fp side = MathFp::sign(velocity), speed = MathFp::abs(velocity);
  if (speed < least) return true;
  // The share runs from 0 at the least speed to 1 at the cap, which faster throws can't exceed.
  // The return above keeps it from being negative.
  const Fp share = (MathFp::min(speed, most) - least) / (most - least);
  // Damage starts at a fifth of the strength and grows with the square of the share. A strength of
  // 100, a share of 0.5 and no bonus give 100 * (0.2 + 0.8 * 0.25) = 40.
  const Fp damage = strength * (Fp::Point2 + (Fp::One - Fp::Point2) * share * share) * (Fp::One + more);
  if (speed >= 12 && speed < most) Vibrate(c.player);
  // The effect sits half a unit from the centre, on the side the body flies to. Its size lies
  // between 0.35 and 0.7, and its rotation is 0 for a flight to the left and 180 for one to the
  // right.
  ShowImpact(c.dead, Center(c.dead) + Fp2{Fp::Point5 * side, 0}, (Fp::Point5 + Fp::Point2) * MathFp::max(share, Fp::Point5),
             (side + 1) * 90);
  BattleUtils::ForceHit(c.player, c.dead, "passive_hit_wall", 10481, "hitwall", damage, "");
  return true;
}

bool HitGround(TriggerCall& c) {
  if (!c.dead) return false;
  const Fp pause = FindBuff(c.dead, "bl_grab_change") ? Fp::Zero : Fp::Point1;
  // A negative result means that the last hit was too recent, and the impact doesn't count. With
  // "bl_grab_change" there is no such pause.
  const Fp since = c.dead->Time - c.dead->LastBehitTimeStamp - pause;
  if (since < Fp::Zero || c.dead->Faction == c.player->Faction) return false;
  // The ramp grows to its full value over 0.2 after the pause: a time of 0.1 gives a half.
  const Fp strength = c.v(0), ramp = MathFp::min(since / Fp::Point2, Fp::One);
  const Ptr<Buff> wind = FindBuff(c.dead, "wind_hit_tag");
  const Fp factor = wind ? wind->Strength() : Fp::One;
  // The sign tells the surface, negative for the ceiling, and the absolute value tells how hard
  // the impact was.
  const Fp fall = c.dead->LastFallGroundDamageRate, rate = MathFp::abs(fall);
  const bool isCeiling = fall < Fp::Zero;
  ShowImpact(c.dead, c.dead->PositionFp() + Fp2{0, isCeiling ? 1 : 0}, MathFp::max(rate / 7, Fp::Point5),
             isCeiling ? 270 : 90);
  // The hit itself has a damage of 0. The loss comes from the buff that is given at the end.
  BattleUtils::ForceHit(c.player, c.dead, "passive_hit_ground", 11661, "hitground", 0, "");
  // A boss loses a fixed 0.02, however hard the fall. For others, a strength of 0.02, a rate of 5,
  // a ramp of 0.5 and no wind give 0.05.
  const Fp loss = HasTag(c.dead, "Boss") ? Fp::Point02 : strength * rate * ramp * factor;
  return Give(c.dead, {"1103", Fp::Point2, loss, c.player});
}

}  // namespace

void AddSpawns(TriggerFuncs& f) {
  f["MonsterAutoTrigger"] = GiveMonstersTrigger;
  f["AddTrigger"] = GiveTrigger;
  AddBolts(f);
  AddBursts(f);
  AddMarks(f);
  f["tr1178"] = DashBehind;
  f("tr1048", "effect Hit/mhcr2_attack2_01a") = HitWall;
  f("tr1166", "effect Hit/mhcr2_attack2_01a") = HitGround;
}

}  // namespace zarn
