/*
 * Speeds up poison from two passives and handles shields, fire seeds and slowness that builds up.
 * The two that quicken each leave their share as the strength of a tag buff and add the other's
 * share, so whichever ticks last applies the sum and not just its own part.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// A missing buff counts as zero, which lets the callers add shares without asking who is there.
Fp StrengthOf(const Ptr<ActorBase>& actor, const std::string& id) {
  const Ptr<Buff> buff = FindBuff(actor, id);
  return buff ? buff->Strength() : Fp::Zero;
}

void QuickenOwn(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 2316);
  if (!passive || !HasBuffTag(c.actor, "poisondown")) return;
  const Fp by = passive.v(0);
  // The tag lasts only .5, so this share drops out of the other sum soon after the ticks stop.
  // With .2 here and .3 from the other tag, the poison quickens by .5.
  AddBuff(c.actor, {"23161_tag", .5_fp, by, c.root});
  QuickenPoison(c.buff, by + StrengthOf(c.actor, "29041_tag"));
}

void QuickenOfTouched(BuffCall& c) {
  if (!c.player) return;
  for (const auto& touched : ScanAll(c.player, {Box(.2_fp, .2_fp)})) {
    const Ptr<PlayerObj> enemy = AsPlayer(touched);
    const Ptr<Buff> poison = FindBuff(enemy, "1119");
    const TriggerRef passive = Trigger(c.player, 2904);
    if (poison && passive) {
      const Fp by = passive.v(0);
      // Lasts as long as the poison itself, so that QuickenOwn can count this share after the
      // touch is over.
      AddBuff(enemy, {"29041_tag", poison->TimeRemain(), by, c.player});
      QuickenPoison(poison, by + StrengthOf(enemy, "23121_tag") + StrengthOf(enemy, "23161_tag"));
    }
    const TriggerRef dark = Trigger(c.player, 2905);
    // Doesn't depend on the poison: whoever is touched gets it.
    if (dark) ActorFuncUtils::AddBuffDark(c.player, enemy, dark.v(0), dark.v(1));
  }
}

// The longer somebody was slow, the more it sticks.
void GatherSlowness(BuffCall& c) {
  const bool isSlow = static_cast<bool>(FindBuff(c.actor, "2102_jn"));
  // Every slowed tick adds .5, and time without slowness doesn't take it back. The limits look at
  // the sum before this tick, so 10.5, reached with the 21st slowed tick, counts on the next.
  const Fp time = c.own->GetFp("slow_dur");
  if (time > 10) AddBuff(c.actor, {"3008_slow_jn_dur", 999, .5_fp, c.actor});
  if (time > 20) AddBuff(c.actor, {"3008_slow_jn", 999, 1, c.actor});
  c.own->Set("slow_dur", isSlow ? time + .5_fp : time);
}

}  // namespace

void AddElementsPoisonPower(BuffFuncs& f) {
  f["Start_27011"] = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.player, 2705);
    if (!passive) return;
    const Fp dur = c.Dur(), str = passive.v(0);
    AddBuff(c.actor, {"5103", dur, 1, c.actor});
    AddBuff(c.actor, {"27051", dur, str, c.actor});
  };
  f("BeHit_27011", "effect $effect") = [](BuffCall& c) {
    if (c.root && CountsForCombo(c.hit)) ShowShieldHit(c, EffectPlace(c));
  };
  f("End_24811", "buff 24271, bullet 800001") = [](BuffCall& c) {
    if (!c.player) return;
    const TriggerRef passive = c.player->TriggerMgr->FindTriggerByIdxRange(24811, 24855, true, false);
    // Twice the stack, held between 2 and 6: a stack of 1 gives 2, 2 gives 4, and 3 or more gives
    // 6.
    if (passive) ActorFuncUtils::CreateHuoZhong(c.player, passive.v(0), std::clamp(2 * c.Stack(), 2, 6), passive.v(1));
  };
  f["End_27011"] = [](BuffCall& c) {
    if (!c.player) return;
    if (const TriggerRef passive = Trigger(c.player, 2701)) passive->SetCD(0, passive.v(0));
    c.actor->PlayAudio("sfx_strategy_shieldbreak");
  };
  f["Reapet_1119"] = QuickenOwn;
  f("Reapet_29041", "buff 1124") = QuickenOfTouched;
  f("Repeat_3008", "buff 3008_slow_jn") = GatherSlowness;
  f["Delay_3008_ice_jn_times"] = [](BuffCall& c) {
    // Each stack multiplies what is left: strength .9 with 2 stacks gives 1 - .81 = .19.
    AddBuff(c.actor, {"3008_ice_jn_dur", c.Dur(), Fp::One - MathFp::pow(c.Str(), c.Stack()), c.by});
  };
}

}  // namespace zarn
