/*
 * Collects handlers that have little in common: a trail of poison behind the hero, a swap of head
 * effects, traps that teleport, and a dash set off by being hit. AddGenericTrails enters them by
 * name. They keep no state of their own between calls and instead look at what is already in the
 * world, such as a running effect, a bullet close by or a tag.
 */
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_input.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

void LayPoison(BuffCall& c) {
  const Fp height = Height(c.actor);
  // The last test spaces the trail out: while a poisonsmall lies near, repeated calls add no
  // other.
  if (!c.player || height > stepHeight || LiesNear(c.actor, {.7_fp, stepHeight}, stepHeight, "poisonsmall")) return;
  const Fp dir = c.actor->DirFp(), strength = c.Str();
  // Half a unit behind the hero and lowered by its height. Facing right at x 10 with height 0.2,
  // the bullet starts at x 9.5 and 0.2 below the hero.
  const Fp2 place = c.actor->PositionFp() - Fp2{Fp::Point5 * dir, height};
  const Ptr<BulletObj> trail = Shoot(c.actor, {35440301, "poisonsmall", place, {dir, 0}, strength});
  AddTag(trail, "fireroad");
  AddBuff(trail, {"24411_end", 1, 0, c.actor});
  AddBuff(trail, {"3003_zudang", 2, 1, c.actor});
}

constexpr const char* oldHead = "Role/Grimhold/grimhold_test_01";
constexpr const char* newHead = "Role/Grimhold/grimhold_test_02";

void ShowHead(const BuffCall& c, const char* effect) {
  if (EffectRuns(c.actor, effect)) return;
  PlayEffect(c.actor, effect,
             {.at = At(c.actor, ActorBindPos::Origin), .layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidActor)});
}

// Each trap has a place to which it throws.
void LeaveTrap(BuffCall& c) {
  if (c.hit->DamageTotal() <= Fp::Zero) return;
  // If the attacker has a caster, the tag is looked for on that caster, otherwise on the attacker
  // itself.
  const Ptr<ActorBase> trap = c.attacker->Caster() ? c.attacker->Caster() : c.attacker;
  for (int i = 1; i <= 13; ++i) {
    // The number in the tag picks the destination: trap7 leads to TeleportPos7. With several such
    // tags the lowest number wins.
    if (!HasTag(trap, "trap" + std::to_string(i))) continue;
    BattleUtils::TeleportToTargetMorve(c.player, "TeleportPos" + std::to_string(i));
    return;
  }
}

void DashByItself(BuffCall& c) {
  // A hit without damage is not reported as a dodge, but the dash below happens all the same.
  if (c.hit->DamageTotal() > Fp::Zero) {
    c.hit->BeHitType = BattleActorBehitType::NotHit;
    c.player->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::SuccessDodge, "", c.obj, c.player);
  }
  const Ptr<PlayerInput> input = Cast<PlayerInput>(c.player->Input);
  // Press and release are sent as a pair, so the dash command is not left held down.
  for (const bool isPressed : {true, false}) input->OnInputCmdChange(input->PlayerId(), InputCmd::Dash, isPressed, {});
}

}  // namespace

void AddGenericTrails(BuffFuncs& f) {
  f("Repeat_SearchlightDPoison", "buff 24411_end, buff 3003_zudang, bullet 35440301") = LayPoison;
  f["MorveDelayTeleport"] = [](BuffCall& c) { c.actor->SetPositionFp(c.own ? c.own->GetFp2("pos") : Fp2{}); };
  f["Delay_grab_end_hit"] = [](BuffCall& c) {
    if (!FindBuff(c.actor, "weak_boss")) AddBuff(c.actor, {"3008_grab_end_time", 5, Fp::Point3, c.root});
  };
  f("Start_HeadReplace", "effect Role/Grimhold/grimhold_test_02") = [](BuffCall& c) {
    if (!c.player) return;
    if (EffectRuns(c.actor, oldHead)) StopEffect(c.actor, oldHead);
    ShowHead(c, newHead);
  };
  f("End_HeadReplace", "effect Role/Grimhold/grimhold_test_01, effect Role/Grimhold/grimhold_test_02") = [](BuffCall& c) {
    if (!c.player) return;
    ShowHead(c, newHead);
    ShowHead(c, oldHead);
  };
  f["Behit_morve_jumpking"] = LeaveTrap;
  f["Behit_AutoDash"] = DashByItself;
}

}  // namespace zarn
