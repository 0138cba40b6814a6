/*
 * Handles single passives: orbs, shields that swallow a hit, extra flasks and small rules about
 * hit points. Where a handler needs a passive, it looks it up with Trigger and does nothing
 * without it; the passive's numbered values then set chances, limits and amounts. Two handlers
 * work as a pair through the actor's params: the one at the start notes the kill streak, and the
 * one at the end pays for what was added since.
 */
#include "app/battle/core/played_here.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/player/player_combo.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/battle_utils_js.h"

namespace zarn {
namespace {

int KillStreak(const Ptr<PlayerObj>& player) { return player && player->ComboKill ? player->ComboKill->ComboKillNum : 0; }

// The weaker the hero, the likelier and larger.
void LeaveOrb(BuffCall& c) {
  const TriggerRef trigger = Trigger(c.player, 8209);
  if (!trigger || !HasTag(c.dead, "Stuff")) return;
  // Tenths of health lost, not rounded: at a health rate of 0.45 this is 5.5, so the chance is
  // v(1) plus 5.5 times v(2), and the amount grows likewise.
  const Fp tenths = (Fp::One - c.actor->Attr->HPR()) / Fp::Point1;
  const Fp chance = trigger.v(1) + trigger.v(2) * tenths, amount = trigger.v(3) + trigger.v(4) * tenths;
  if (Chance(chance)) HpBall(c.player, Center(c.dead), amount);
}

void SpendLayerForHit(BuffCall& c) {
  if (Hurts(c.hit) && c.Stack() > 0) {
    c.hit->DamageDetail->ElementDamage = c.hit->DamageDetail->PhsycalDamageTotal = 0;
    SetStack(c.buff, c.Stack() - 1);
    AddBuff(c.actor, {"2001", Fp::Point1, 1, c.actor});
    AddBuff(c.actor, {"2301", Fp::Point1, 9, c.actor});
    c.actor->PlayAudio("sfx_wall_impact");
  }
  // Stands outside the branch above, so a buff without layers ends even when the hit does no
  // damage.
  if (c.Stack() < 1) EndSoon(c.buff);
}

void BreakOnHit(BuffCall& c) {
  const TriggerRef trigger = Trigger(c.player, 8612);
  if (!trigger || !Hurts(c.hit)) return;
  const Fp dur = trigger.v(0);
  ScaleDamage(c.hit, 0);
  AddBuff(c.actor, {"2206", dur, 1, c.actor});
  c.actor->PlayAudio("sfx_strategy_shieldbreak");
  EndSoon(c.buff);
}

void EarnFlask(BuffCall& c) {
  const TriggerRef trigger = Trigger(c.player, 9007);
  if (!trigger) return;
  // The sign is dropped, so a step of -5 counts as 5.
  const int each = std::abs(trigger.n(4));
  AddBuff(c.actor, {c.buff->Idx(), 999, c.Str(), c.actor});
  if (!Every(c.Stack(), each)) return;
  c.actor->Attr->SetExtraHealthFlaskCount(c.actor->Attr->ExtraHealthFlask + 1);
  if (IsPlayedHere(*c.actor)) BLLScriptManager::Call({}, "ContractHealthFlaskTip", "");
}

}  // namespace

void AddTalentsFamilies(BuffFuncs& f) {
  f["Repeat_80291"] = [](BuffCall& c) {
    if (const TriggerRef trigger = Trigger(c.player, 8029))
      AddBuff(c.actor, {"80291_dam", Fp::Point5, trigger.v(0), c.actor});
  };
  f("Kill_82091", "effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = LeaveOrb;
  f("Behit_80351", "buff 2001, buff 2301") = SpendLayerForHit;
  f("Behit_86121", "buff 2206") = BreakOnHit;
  f["Start_83191"] = [](BuffCall& c) { ParamsOf(c.actor).Set("killNumBegin", Fp(KillStreak(c.player))); };
  // A streak of 4 at the start and 9 at the end gives 5 kills. If the streak was broken in
  // between, the difference can fall below zero.
  f["End_83191"] = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 8319);
    const Fp kills = Fp(KillStreak(c.player)) - ParamsOf(c.actor).GetFp("killNumBegin");
    if (trigger && kills >= trigger.v(2)) MpBall(c.player, Center(c.actor), c.Str());
  };
  f("End_83221", "buff 83221_dam") = [](BuffCall& c) {
    AddBuff(BattleUtilsJs::GetOtherPlayerObj(c.player), {"83221_dam", 999, Fp::One + c.Str(), c.actor});
  };
  f["Start_90051"] = [](BuffCall& c) {
    if (c.actor->Attr->GetMP(3) < c.actor->Attr->GetMPMax(3)) SpBall(c.player, c.actor->PositionFp(), 1);
  };
  f["Kill_90071"] = EarnFlask;
  f["Hit_90071"] = [](BuffCall& c) { ScaleDamage(c.hit, c.Str()); };
  f["Repeat_91021"] = [](BuffCall& c) {
    if (c.actor->Attr->HPR() > c.Str() + Fp::Point01)
      AddBuff(c.actor, {"91021_losehp", Fp::One - Fp::Point1, c.Str(), c.actor});
  };
  f["BeHit_91091"] = [](BuffCall& c) {  // one hit point is left, whatever the hit
    const Fp damage = c.hit ? c.hit->DamageTotal() : Fp::Zero;
    // At 50 hit points a hit of 200 is scaled by 49/200 and one of 10 by 49/10, so both take 49.
    // The test above also keeps zero out of the division.
    if (damage > Fp::Zero) ScaleDamage(c.hit, (c.actor->Attr->HP() - 1) / damage);
  };
}

}  // namespace zarn
