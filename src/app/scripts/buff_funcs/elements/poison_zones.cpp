/*
 * Lays poison zones, throws poison bullets and runs the deadly poison 33551. A full stack calls
 * for that poison unless the actor has it, its start shows a countdown, updates keep the countdown
 * in step, and its end either spreads the poison from the dead or strikes the living. The effect's
 * name and length are shared by these steps, so they must change together.
 */
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/vfx/vfx_effect_hub.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr const char* countdown = "Benediction/poison/benediction_poison_601a";
constexpr float countdownLength = 4;

void LayPoison(BuffCall& c) {
  if (!c.root) return;
  // Copied because the buff may be removed below, and the name is needed again if both passives
  // are there. In that case both zones are laid.
  const std::string own = c.buff->Idx();
  if (const TriggerRef zone = Trigger(c.root, 2311)) {
    RemoveBuff(c.root, own);
    ActorFuncUtils::CreatePoisonZone(c.root, c.root, 0, zone->Id());
  }
  if (const TriggerRef fog = Trigger(c.root, 2314)) {
    RemoveBuff(c.root, own);
    ActorFuncUtils::CreatePoisonFogLowerResist(c.root, c.root, 0, fog->Id());
  }
}

void ThrowThree(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 3331);
  if (!passive) return;
  const Fp2 place = Center(c.root);
  const Fp damage = passive.v(0);
  // One bullet without speed and one to each side, with the same damage each.
  for (const Fp2 speed : {Fp2{0, 0}, Fp2{6, 4}, Fp2{-6, 4}}) {
    ActorFuncUtils::CreateDuDan(c.root, place, damage, speed.x, speed.y, 0);
  }
}

// The countdown takes as long as the poison.
void FitCountdown(BuffCall& c) {
  const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
  const Ptr<VFXEffectHub> shown = effects ? effects->FindEffectByName(countdown) : nullptr;
  if (!shown) return;
  // The rest of the effect is spread over the rest of the poison: 3 left of the effect and 6 of
  // the poison give a speed of .5. The floors of .01 prevent a division by zero and a standstill.
  const float left = std::max(countdownLength - shown->LifetimeEllapsd(), 0.01f);
  shown->SetTimeScale(left / std::max(PvpDefine::GetFloatSafe(c.Left()), 0.01f));
}

// Whoever outlives the poison dies of it, but for bosses and players.
void SettlePoison(BuffCall& c) {
  if (!c.root) return;
  const TriggerRef again = Trigger(c.root, 3360);
  // Comes before the test for death, so it happens for the dead and the living alike. Other buffs
  // that end through here skip it.
  if (again && c.buff->Idx() == "33551") {
    ActorFuncUtils::KillPoisonAgain(c.root, Center(c.actor), c.Str() / 6, c.Str(), again.v(1), again.v(3), again.v(4),
                                    c.buff->TimeEllapsed);
  }
  // Somebody already dead needs no last blow: the countdown is stopped and the poison passes to
  // others.
  if (c.actor->Attr->IsHPZero()) {
    StopEffect(c.actor, countdown);
    return ActorFuncUtils::ApplyPoisonToOtherEnemies(c.buff, c.actor, 1);
  }
  if (const TriggerRef ball = Trigger(c.root, 3340)) {
    ActorFuncUtils::CreateDuDan(c.root, Center(c.actor), ball.v(0), 0, 0, 0);
  }
  // The remaining health plus 1000 is more than the victim has, while bosses and players take just
  // the strength: 500 health makes 1500.
  const Fp damage = HasTag(c.actor, "Boss", "PvpPlayer") ? c.Str() : c.actor->Attr->HP() + 1000;
  AddBuff(c.actor, {"33551_dam", 1, damage, c.root});
}

}  // namespace

void AddElementsPoisonZones(BuffFuncs& f) {
  f("Delay_23091", "bullet 800005, effect Common/buff_651") = LayPoison;
  f["Hit_33041"] = [](BuffCall& c) {
    const Ptr<Buff> count = FindBuff(c.actor, "33041_count");
    if (Fp(c.Stack()) >= c.Str()) EndSoon(c.buff);
    // The separate counter goes up with each hit, also with the one that ends this buff.
    if (count) SetStack(count, count->Stack() + 1);
  };
  for (const char* name : {"End_33041", "End2_33041", "End_34031"}) {
    f[name] = [](BuffCall& c) { AddTag(c.actor, "End"); };
  }
  f("End_33311", "buff 33221, bullet 800005") = ThrowThree;
  f("Start_33551", "effect Benediction/poison/benediction_poison_601a") = [](BuffCall& c) {
    const Fp2 place = At(c.actor, ActorBindPos::Top) + Fp2{0, .5_fp};
    const Ptr<VFXEffectHub> shown = PlayEffect(c.actor, countdown, {.at = place});
    // Stretches the effect over the whole duration: 4 over 8 plays it at half speed.
    if (shown) shown->SetTimeScale(countdownLength / PvpDefine::GetFloatSafe(c.Dur()));
  };
  f["Update_33551"] = FitCountdown;
  f("33551_Added", "buff 1126") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 3355);
    // Waits for the full stack, and doesn't start the deadly poison again on somebody who has it.
    if (!passive || !c.player || FindBuff(c.actor, "33551") || c.Stack() < c.buff->MaxStack()) return;
    ActorFuncUtils::AddBuffKillPoison(c.root, c.player, passive.v(0), passive.v(2), 0);
  };
  f("33551_End", "buff 33361, bullet 800005") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 3355);
    if (!passive || !c.player || HasTag(c.actor, "Stuff")) return;
    ActorFuncUtils::CreateDuWuNew(c.root, Center(c.actor), passive.v(0), passive.v(2), passive.v(1));
  };
  f("Delay_33581", "buff 2100") = [](BuffCall& c) {
    if (const TriggerRef passive = Trigger(c.root, 3358)) AddBuff(c.actor, {"2100", passive.v(0), 1, c.root});
  };
  f("End_33551", "buff 33221, buff 33551_dam, buff 33601, bullet 800005, effect Benediction/Poison/venom_poison_boom_002") =
      SettlePoison;
}

}  // namespace zarn
