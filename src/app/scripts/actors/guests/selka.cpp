/*
 * Runs the hero "selka", above all her executions: an enemy carrying the executionMark buff can be
 * struck by an extra bullet. Parries and hits place marks; CreateExcutionBullet works out the
 * damage, strikes and uses the mark up. Functions called at different moments hand values on
 * through the actor's parameters, so UseCut has to run before CutHit, which spends what it stored.
 * The helpers outside the unnamed namespace are also used by the bullet's functions.
 */
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actors/guests/selka_tools.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// Leads from one action to another, and entries can chain: attack2 gives attack_combo_2i, which is
// itself a key and gives attack_combo_2ii. A name without an entry, such as attack_combo_1i, ends
// the chain.
const OrderedMap<std::string, std::string> ActorJs_selka::offsetInputI{
    {"attack1", "attack_combo_1i"},          {"attack2", "attack_combo_2i"},       {"attack3", "attack_combo_3i"},
    {"attack4", "attack_combo_4i"},          {"attack_i_1", "attack_i_2"},         {"attack_i_2", "attack_i_3"},
    {"attack_combo_2i", "attack_combo_2ii"}, {"attackAir_i_1", "attackAir_i_2"},   {"attackAir_i_2", "attackAir_i_3"},
    {"attackAir1", "attackAir_combo_1i"},    {"attackAir2", "attackAir_combo_2i"}, {"attackAir3", "attackAir_combo_3i"},
    {"attack_i_1Max", "attack_i_2Max"},      {"attack_i_2Max", "attack_i_3Max"},   {"attack_i_hold", "attack_i_2"},
    {"attack_i_holdUltra", "attack_i_2"}};
// The ground chain ends at attack5 and the air chain at attackAir4_start, as neither is a key.
const OrderedMap<std::string, std::string> ActorJs_selka::offsetInputJ{{"attack1", "attack2"},
                                                                       {"attack2", "attack3"},
                                                                       {"attack3", "attack4"},
                                                                       {"attack4", "attack5"},
                                                                       {"attackAir1", "attackAir2"},
                                                                       {"attackAir2", "attackAir3"},
                                                                       {"attackAir3", "attackAir4_start"}};

// Not a plain query: with the three triggers held, a call also grants the counting buff, so ask
// once per strike. A stack of 1 gives 1, a stack of 3 gives 1 + 0.2 * 2 = 1.4. Without the
// triggers or the buff it is 1.
Fp ExecutionDamage(const Ptr<PlayerObj>& hero) {
  if (!HasAll(hero, {6519, 6528, 6529})) return 1;
  const Ptr<Buff> count = AddBuff(hero, {executionCount, 3, 1, hero});
  return count ? Fp::One + Fp::Point2 * (count->Stack() - 1) : Fp::One;
}

Ptr<BulletObj> Execute(const Ptr<PlayerObj>& hero, const Ptr<PlayerObj>& target, Fp dir, Fp damage) {
  const Ptr<BulletObj> strike = Shoot(hero, {selkaBullet, "excution", Center(target), {dir, dir}, damage, LastSkill(hero)});
  // The sum is 1.75.
  if (strike && HasAll(hero, {6506, 6528, 6529})) strike->SetScale(Fp::One + Fp::Point5 + Fp::Point2 + Fp::Point05);
  return strike;
}

// The mark lingers for 0.2 instead of vanishing at once. During that time "used" tells
// HitForExecution not to strike for it again, so the flags must be set before the end is
// scheduled.
void UseUp(const Ptr<Buff>& mark) {
  if (!mark->ParamSet) mark->ParamSet = MakeRef<ParamSet>();
  mark->ParamSet->Set("endBySelka", 1);
  mark->ParamSet->Set("used", 1);
  EndSoon(mark, Fp::Point2);
}

// A mark is not required: without one the strike still comes, just without the bonus for a cut.
// False means that a player or target was missing; true does not promise that a bullet was made.
bool ActorJs_selka::CreateExcutionBullet(Ptr<PlayerObj> player, Ptr<PlayerObj> target) {
  if (!player || !target) return false;
  FSP_TRACK(3147, player->GroupID, player->LastBehitTimeStamp, player->LastHitResultInCurActionTimeStamp,
            player->MonsterScore, player->PvpCapacity, Ptr<ActorBase>(player));
  const Ref<Buff> mark(FindBuff(target, executionMark));
  Fp damage = ExecutionDamage(player);
  const bool isByCut = mark && mark->ParamSet && mark->ParamSet->GetI("endByCut") == 1;
  // Added to the factor, not multiplied: a stack of 3 finished by a cut gives 1.4 + 0.3 = 1.7.
  if (isByCut && HasAll(player, {6525, 6521, 6518})) damage += Fp::Point3;
  // CutHit reads this back to foresee whether the strike will kill.
  ParamsOf(player).Set("excutionDamScale", damage);
  Execute(player, target, player->DirFp(), damage);
  if (mark) UseUp(mark);
  return true;
}

namespace {

// ---- The cut, stronger the fuller its gauge was. One that kills comes again.

void UseCut(ActorCall& c) {
  // Read before the next line empties it. A gauge of 100 is stored as 100 * 0.009 = 0.9, which
  // CutHit turns into 1.9 times the damage.
  const Fp gauge = c.actor->Attr->GetMP(2);
  // A repeated cut is free: while the buff lasts the gauge stays as it is.
  if (!FindBuff(c.actor, "selka_cut_again")) c.actor->Attr->SetMP(0, 2);
  ParamsOf(c.actor).Set("damScale", gauge * (Fp::Point01 - Fp::Point001));
}

void CutHit(ActorCall& c) {
  ParamSet& params = ParamsOf(c.actor);
  Fp factor = params.GetFp("damScale");
  if (Hurts(c.hit)) {
    // The repeated cut takes the factor saved by the killing one, not one from the present gauge.
    if (FindBuff(c.actor, "selka_cut_again")) factor = params.GetFp("preCutDamScale");
    ScaleDamage(c.hit, factor + 1);
    // Both factors are spent by the first hit that hurts, so they do not carry over to a later
    // cut.
    params.Set("damScale", Fp::Zero);
    params.Set("preCutDamScale", Fp::Zero);
  }
  if (!c.foe || !HasAll(c.root, {6525, 6521})) return;
  if (const Ptr<Buff> mark = FindBuff(c.foe, executionMark)) {
    if (!mark->ParamSet) mark->ParamSet = MakeRef<ParamSet>();
    // Must be set before the call below, which looks for it to add its 0.3.
    mark->ParamSet->Set("endByCut", 1);
    ActorJs_selka::CreateExcutionBullet(c.player, c.foe);
  }
  const Fp strike = ParamsOf(c.actor).GetFp("excutionDamScale", 1) * c.actor->Attr->m_attackBaseCached;
  // Foresees the death, as neither damage needs to have been taken yet. With 1000 HP, a hit of 700
  // and a strike of 260 make 960 and end here; a strike of 320 makes 1020 and earns the repeat.
  // Exactly 1000 does not.
  if (c.hit->DamageTotal() + strike <= c.foe->Attr->HP()) return;
  AddBuff(c.actor, {"selka_cut_again", 1, 1, c.actor});
  // The local copy is needed, since "damScale" may have been cleared above.
  ParamsOf(c.actor).Set("preCutDamScale", factor);
}

// ---- What it does with its points

void UseSp(ActorCall& c) {
  const Fp sp = c.actor->Attr->GetMP(3);
  // The points are spent even when no talent in the range is found.
  c.actor->Attr->SetMP(0, 3);
  const TriggerRef talent = c.root->TriggerMgr->FindTriggerByIdxRange(65011, 65055, true, false);
  if (!talent) return;
  // With 100 points and a talent value of 0.02 the strength is 100 / 5 * 0.02 = 0.4.
  const Fp strength = sp / 5 * talent.v(0);
  if (sp >= 100) AddBuff(c.actor, {"2206_replace2", 2, 1, c.actor});
  AddBuff(c.actor, {"selka_sp_damAdd", 2, strength, c.actor});
}

void RaiseSelkaShield(ActorCall& c) {
  int factor = Trigger(c.root, 6530) ? 5 : 4;
  // Sets a bit that is clear in both 4 and 5, so it adds 2. As this set includes 6530, the factor
  // goes from 5 to 7 and the strength from 250 to 350; without 6530 it is 200.
  if (HasAll(c.root, {6530, 6523, 6502})) factor |= 2;
  AddBuff(c.actor, {"selka_shield", HasAll(c.root, {6530, 6512}) ? 9999 : 10, 50 * factor, c.actor});
}

void Parry(ActorCall& c) {
  if (!c.player || FindBuff(c.attacker, "3006")) return;
  // Asked before BlockHit works on the hit. A hit that would not hurt is still blocked, but earns
  // nothing.
  const bool hurts = Hurts(c.hit);
  BlockHit(c.hit, 0);
  if (!hurts) return;
  ScaleDamage(c.hit, 0);
  if (const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr()) {
    effects->StartEffectSimple("Role/Selka/selka_atk_skill3_I_02", At(c.actor, ActorBindPos::Origin),
                               ActorHitEffectCheck::All);
  }
  c.hit->TargetHitTurnFace = -c.hit->AttackFace;
  GainMp(c.player, Trigger(c.player, 6522) ? 2 : 1);
  AddBuff(c.actor, {"2206", 2, 9, c.actor});
  c.actor->PlayAudio("sfx_selka_GP_hit");
  if (HasAll(c.player, {6520, 6521, 6527})) AddBuff(c.actor, {"skill_times2", Fp::Point5, 1, c.actor});
  if (HasAll(c.player, {6526, 6524})) AddBuff(c.attacker, {executionMark, 5, 1, c.actor});
}

// ---- Executions: marked enemies are struck at once, from wherever the hero stands

Ptr<PlayerObj> FindMarked(const ActorCall& c, Fp reach) {
  // Sorted by distance, so the first marked enemy met is the nearest. Null if none is marked
  // within reach.
  for (const auto& enemy : ScanAll(c.actor, {Box(reach, reach), ActorTargetSort::Nearest})) {
    if (FindBuff(AsPlayer(enemy), executionMark)) return AsPlayer(enemy);
  }
  return {};
}

void DashBehind(const ActorCall& c, const Ptr<PlayerObj>& enemy) {
  // A point 1.5 behind the enemy's back: one at x 10 facing right gives 8.5. The hero then takes
  // the enemy's direction and so faces that back.
  const Fp2 goal = At(enemy, ActorBindPos::Origin) - Fp2{enemy->DirFp() * (Fp::One + Fp::Point5), 0};
  // Gravity and platforms are off for 0.1, longer than the motion of 0.01, so neither disturbs it.
  AddBuff(c.actor, {"nogravity", Fp::Point1, 1, c.actor});
  AddBuff(c.actor, {"noplatformcollision", Fp::Point1, 1, c.actor});
  StartMotion(c.actor, {AddMotionType::Linear, goal - At(c.actor, ActorBindPos::Origin), Fp::Point01, true, false});
  c.actor->SetDirFp(enemy->DirFp());
}

// True means nobody was marked within 10 and nothing was done; false means the execution has
// begun.
bool ExecuteMarked(ActorCall& c) {
  const Ptr<PlayerObj> enemy = FindMarked(c, 10);
  if (!enemy) return true;
  // Shown before the dash, so it stays where the hero set out.
  SceneEffect("Role/Selka/selka_execute_02", At(c.actor, ActorBindPos::Origin));
  c.actor->SetDirFp(enemy->DirFp());
  DashBehind(c, enemy);
  if (Trigger(c.root, 6521)) AddBuff(c.actor, {"selka_offset", 1, 1, c.actor});
  ActorJs_selka::CreateExcutionBullet(c.player, enemy);
  c.actor->ActionMgr->ChangeAction("excution_air");
  return false;
}

void CutMarked(ActorCall& c) {
  const Ptr<PlayerObj> enemy = FindMarked(c, 100);
  // The nearest marked enemy alone is considered. If its GroundHeight is 0.5 or more the dash is
  // dropped, even when another marked one is in reach.
  if (!enemy || BattleUtils::GroundHeight(At(enemy, ActorBindPos::Origin)) >= Fp::Point5) return;
  DashBehind(c, enemy);
  AddBuff(c.actor, {"skill_times5", 2, 1, c.actor});
}

void MarkSomebody(ActorCall& c) {
  // The chance of one in ten is drawn only when the trigger is held.
  if (!Trigger(c.root, 6518) || !ChanceOrEqual(Fp::Point1)) return;
  AddBuff(ScanOne(c.actor, {Box(16, 8), ActorTargetSort::Random}), {"selka_excution_ok_pre", 1, 1, c.actor});
}

bool BeReadyToExecute(ActorJs_base& script) { return Give(script.Actor, {"selka_excution_self", 99999, 1, script.Actor}); }

}  // namespace

void ActorJs_selka::Renew() {
  // Whatever was recorded before, six empty histories remain, so indices 0 to 5 stay valid.
  MInputCmdHistories.assign(6, {});
  m_Skill2Targets.clear();
}

void AddGuestsSelka(ScriptKinds& k) {
  ScriptKind& kind = k["selka"];
  // Replaces the whole kind, so it has to come before the functions are filled in; those added
  // earlier would be lost.
  kind = {.trace = {.map = 3148, .born = 3141, .ready = 3142, .gone = 3143},
          .born = {HeroBirth, BeReadyToExecute},
          .gone = {ClearToKept}};
  ActorFuncs& f = kind.functions;
  f["SelkaUseCut"] = UseCut;
  f("SelkaCutHit", "buff selka_cut_again") = CutHit;
  f("SelkaUseSp", "buff 2206_replace2, buff selka_sp_damAdd") = UseSp;
  f("SelkaMpBlade", "buff selka_mp_blade") = [](ActorCall& c) {
    if (Hurts(c.hit)) AddBuff(c.actor, {"selka_mp_blade", 10, Graded(c.root, 5, 7 + Fp::Point5, 10), c.actor});
  };
  f("SelkaGP", "buff 2206, buff selka_excution_ok, effect Role/Selka/selka_atk_skill3_I_02") = Parry;
  f("SelkaHitCauseExcution", "buff selka_excution_ok") = [](ActorCall& c) {
    if (HasAll(c.root, {6508, 6518})) AddBuff(c.target, {executionMark, 3, 1, c.target});
  };
  f("SelkaCheckExcution", "buff selka_offset") = ExecuteMarked;
  f("ExcutionSuccess", "buff selka_excution_ok_pre") = MarkSomebody;
  f("SelkaCutExcution", "buff skill_times5") = CutMarked;
  f("SelkaGetShield", "buff selka_shield") = RaiseSelkaShield;
}

}  // namespace zarn
