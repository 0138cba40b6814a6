/*
 * Holds the battle callbacks behind skills that one hero lends another, and binds them to buff
 * event names at the end. The two counters both go through BlockWithHero, and only a blocked hit
 * lets them pay out and end their buff. The falling skills poll until the actor touches ground,
 * then shoot a bullet sized by the fall or by the buff's strength. The rest react to single hits
 * or sweep up thrown objects nearby. Most of them drop their buff with EndSoon once they have done
 * their work, so an early return usually means the buff stays and waits.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/state_items.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "config/xlsx_fixed_point/skill_activate.h"

namespace zarn {
namespace {

// ---- Blocking a hit, and striking back

// Grabs can't be blocked.
bool BlockWithHero(const BuffCall& c) {
  // A false return leaves the hit untouched and makes both counters quit with their buff still in
  // place, ready for the next hit.
  if (!c.owner || FindBuff(c.attacker, "grab_attacker")) return false;
  const Fp2 place = c.actor->PositionFp();
  // True when the blocker stands to the right of the attacker. The effect then sits half a unit to
  // the left, between the two, and is turned by 180 degrees.
  const bool isFromLeft = place.x > c.attacker->PositionFp().x;
  BlockHit(c.hit);
  const Fp2 offset{isFromLeft ? -Fp::Point5 : Fp::Point5, .3_fp + .5_fp}, size{.5_fp + .2_fp, .5_fp + .2_fp};
  SceneEffect("Hit/mhcr2_attack2_01a", place + offset, size, isFromLeft ? 180 : 0);
  return true;
}

void CounterWithThunder(BuffCall& c) {
  if (!BlockWithHero(c)) return;
  // The action name is read first and handed back to ChangeAction below, so the owner enters the
  // action it is already in and not another one.
  const std::string action = ActionOf(c.owner);
  const Ref<PlayerSkill> skill(c.owner->LastSkill());
  AddBuff(c.owner, {"2207", Fp::One + .2_fp, 9, c.actor});
  AddBuff(c.owner, {"addlooptime", .5_fp + .1_fp + .05_fp, 1, c.actor});
  c.owner->ActionMgr->ChangeAction(action);
  const char* thunder = Height(c.owner) > Fp::Point5 ? "thunder_air" : "thunder_ground";
  const Ptr<BulletObj> bullet = Shoot(c.actor, {100011, thunder, {}, {}, 1, skill ? skill->SkillActivate : nullptr});
  // The bullet's buff lasts as long as the skill's first value, but no less than 1: a value of 3
  // gives 3, a value of 0.4 gives 1, and so does a missing skill.
  AddBuff(bullet, {"teacherSkill_time", skill ? MathFp::max(skill->AttrValue(0), 1) : Fp::One, 1, c.owner});
  EndSoon(c.buff);
}

void CounterWithMp(BuffCall& c) {
  if (!BlockWithHero(c)) return;
  for (const char* buff : {"2306", "3021"}) AddBuff(c.owner, {buff, c.Str(), 1, c.owner});
  c.owner->Attr->ChangeMPBy(100, LastSkill(c.owner)->Group());
  EndSoon(c.buff);
}

// ---- Falling down on somebody

// What an action does as it begins, without entering it.
void BeginWithoutEntering(PlayerObj& hero, const std::string& name) {
  // Does by hand what the action's data asks for at its first moment: countdowns, script calls,
  // added buffs, removed buffs, in that order. The hero's current action goes on, and an unknown
  // name does nothing.
  const Ref<GameActionLogic> action(hero.ActionMgr->ActionGroup()->FindAction(name));
  if (!action) return;
  ActionLogicRunner& runner = hero.ActionMgr->ActionRunner;
  for (const auto& item : action->CDList) hero.ActionCountDown->SetCountDown(item->ID, item->Duration);
  for (const auto& item : action->ScriptCalls) {
    const ActionLogicTimeConfig& time = *item->TimeConfig;
    // Timed calls count as starting ones below 0.001. Calls without a time count only if their
    // event flags include Start.
    const bool isAtEvent =
        time.StartType == ActionLogicTimeType::Other && Has(time.NonTimeType, ActionLogicStartEndType::Start);
    const bool isAtStart = time.StartType == ActionLogicTimeType::ByTime ? time.Start < .001_fp : isAtEvent;
    if (!isAtStart || !runner.Check(item->ConditionGroup).Passed) continue;
    // A script that returns 0 stops the remaining script calls, but the buffs below are still
    // handled.
    if (hero.ScriptMgr->CallWithParams(item->Call.Function, item->Call.Params, {}) == 0) break;
  }
  for (const auto& item : action->AddBuff) {
    // The limit here is 0.01, wider than the one for script calls, so a buff set at 0.005 is added
    // although a script at that time would be skipped.
    if (item->Time > Fp::Point01 || !runner.Check(item->ConditionGroup).Passed) continue;
    BuffStartParam start(item->Buff);
    start.Caster = &hero;
    start.Ssss = SkillStartSrcState::CreateFromPlayer(&hero, LastSkill(&hero));
    hero.BuffMgr->AddBuff(start);
  }
  for (const auto& item : action->RemoveBuff) hero.BuffMgr->Remove(item->BuffName);
}

// Start half of a pair with LandAfterFall. On the ground it strikes at once and ends the buff. In
// the air it only runs the beginning of "stand" and leaves the buff on, so that the repeat
// callback can strike on landing.
void LandAtStart(BuffCall& c) {
  if (!c.owner) return;
  if (c.owner->ActorPosition->IsOffGround) return BeginWithoutEntering(*c.owner, "stand");
  Shoot(c.owner, {100034, "fallmdownend", {}, {}, 1, LastSkill(c.owner)});
  EndSoon(c.buff);
}

// The longer the fall, the harder the blow.
void LandAfterFall(BuffCall& c) {
  if (!c.player || c.actor->ActorPosition->IsOffGround) return;
  // The fall counts for at most 10. With a strength of 0.2 and a fall of 3, the blow has strength
  // 1 + 3 * 0.2 = 1.6 and scale 1.3; the scale can't pass 2.
  const Fp time = MathFp::min(c.buff->TimeEllapsed, 10);
  const Ptr<BulletObj> blow =
      Shoot(c.actor, {100034, "fallmdownend", {}, {}, Fp::One + time * c.Str(), LastSkill(c.player)});
  if (blow) blow->SetScale(Fp::One + time * .1_fp);
  if (ActionOf(c.actor).starts_with("dropend")) c.actor->ActionMgr->ChangeAction("dropend4");
  EndSoon(c.buff);
}

void LandWithBlast(BuffCall& c) {
  if (!c.player || c.actor->ActorPosition->IsOffGround) return;
  const Fp size = c.Str();
  // Picks the sound by size: 1.8 and more gives level 5, above 1.3 gives 3, and exactly 1.3 still
  // gives 1.
  const int level = size >= Fp::One + .5_fp + .3_fp ? 5 : size > Fp::One + .3_fp ? 3 : 1;
  if (const Ptr<BulletObj> blast = Shoot(c.actor, {100022, "dropBoom", {}, {}, 1, LastSkill(c.player)})) {
    blast->SetScale(size);
    c.actor->PlayAudio("sfx_bl_teacherskill_dropBoom_lv" + std::to_string(level));
  }
  EndSoon(c.buff);
}

// Whoever is knocked away so fast bursts.
void BurstThrown(BuffCall& c) {
  if (!c.player || c.actor->ActionCountDown->GetCountDown("hitFlyBoom") > Fp::Zero) return;
  if (!c.hit || c.hit->DamageTotal() <= Fp::One || !c.hit->HitData) return;
  const Fp2 speed = c.hit->HitData->Victim->Speed;
  if (speed.x + MathFp::abs(speed.y) <= 15 || c.hit->DestActionName != "push_back") return;
  Shoot(c.actor, {100022, "hitFlyBoom", Center(c.target), {}, 1, LastSkill(c.player)});
  // The first test of this callback reads this countdown, so one actor sets off at most one burst
  // in 0.2, however many victims a blow throws.
  c.actor->ActionCountDown->SetCountDown("hitFlyBoom", .2_fp);
}

// Only hits of skill group 0 lose their push, speed and freeze; their damage is left as it is. A
// hit of another group goes through unchanged and ends the buff.
void ShrugOff(BuffCall& c) {
  if (c.hit->SkillGroup() != 0) {
    EndSoon(c.buff);
    return;
  }
  c.hit->DestActionName.clear();
  c.hit->TargetSpeed = {};
  c.hit->HitFreeze->Clear();
}

// ---- Turning round what enemies throw

void TurnThrownRound(BuffCall& c) {
  const bool sendsStones = static_cast<bool>(Trigger(c.owner, 6715)), gainsSp = static_cast<bool>(Trigger(c.owner, 6724));
  for (const auto& thrown : ThrownNear(c)) {
    const Fp2 place = thrown->PositionFp();
    const Fp dir = thrown->DirFp();
    BattleUtils::Random01();  // counts, although nothing hangs on it
    PlayEffect(c.actor, "Role/Bl/bl_hit_04", {.at = place});
    if (sendsStones) {
      Shoot(c.actor, {10220101, "stone", place, {-dir, 0}, 1, LastSkill(c.owner)});
      // A boomerang that could be sent back stays alive, so it skips the SP ball, the buffs and
      // the removal below. The stone has been shot by then in either case.
      if (ReturnBoomerang(thrown)) continue;
    }
    if (gainsSp) SpBall(c.owner, place, .1_fp + .05_fp);
    AddBuff(c.owner, {"2001", 1, 1, c.owner});
    AddBuff(c.owner, {"2301", 1, 9, c.owner});
    thrown->DeactivateOnDeadEnd();
  }
}

}  // namespace

void AddHeroesLentSkills(BuffFuncs& f) {
  f("BeHit_teacherSkill_ha", "buff 3008_addhp, buff teacherSkill_time, effect Hit/mhcr2_attack2_01a") = CounterWithThunder;
  f("Behit_teacherSkill_morve", "effect Hit/mhcr2_attack2_01a") = CounterWithMp;
  f("Start_teacherSkill_es", "bullet 100034") = LandAtStart;
  f("Repeat_teacherSkill_es", "bullet 100034") = LandAfterFall;
  f("Repeat_teacherSkill_bl_1", "bullet 100022") = LandWithBlast;
  f("Hit_teacherSkill_bl_2", "bullet 100022") = BurstThrown;
  f["Behit_bl_missile"] = ShrugOff;
  f("Repeat_bl_rebound_bullet", "bullet 10220101, effect Role/Bl/bl_hit_04") = TurnThrownRound;
}

}  // namespace zarn
