/*
 * Runs ice buffs: chill that turns into a freeze, what happens when ice breaks or melts, and a
 * separate set of slowness and ice for one hero, plus a buff that turns steering around. Chill
 * stacks lead to Freeze, which puts 2101 on and clears the chill. When the ice is hit or runs out,
 * damage may follow as buff 1122. The hero's ice goes through a start buff, which settles how it
 * combines with ice already there before 2107 is added or replaced.
 */
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/player/player_input.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr const char* iceBreaks = "Common/buff_609_01";

void ShowBreak(const BuffCall& c) {
  SceneEffect(iceBreaks, c.actor->PositionFp());
  c.actor->PlayAudio("sfx_strategy_freezebreaki");
}

void Freeze(const BuffCall& c, Fp dur) {
  AddBuff(c.actor, {"2101", dur, 1, c.root});
  // The chill that led here is taken off, so its stacks have to be built up afresh after the
  // freeze.
  RemoveBuff(c.actor, "2102", "2104", "22051");
}

void BreakByHit(BuffCall& c) {
  if (SparesIce(c.hit)) return;
  ShowBreak(c);
  // The attacker is traced back to its root, so a hit by something a player owns uses that
  // player's passives.
  const Ptr<PlayerObj> attacker = AsPlayer(RootOf(c.attacker));
  const Fp damage = Bonus(attacker, 2235, 4) + Bonus(attacker, 2206), more = Bonus(attacker, 1144);
  // Both bonuses are added first and then raised together: .2 and .1 with 1144 at .5 give .45. At
  // zero, the ice breaks without the buff.
  const Fp str = damage * (Fp::One + more);
  if (str > Fp::Zero) AddBuff(c.actor, {"1122", 1, str, c.root});
}

void GrowSpikesBeside(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 2251);
  if (!c.player || !passive) return;
  // The height above ground is taken off, so the two spikes stand on the ground at equal distances
  // left and right even if the carrier is in the air.
  const Fp2 ground = c.actor->PositionFp() - Fp2{0, Height(c.actor)};
  const Fp2 aside{c.p.GetFp("dx"), 0};
  const Fp damage = passive.v(0);
  ActorFuncUtils::CreateBingzhui(c.root, ground + aside, damage, 1.5_fp, 2251);
  ActorFuncUtils::CreateBingzhui(c.root, ground - aside, damage, 1.5_fp, 2251);
}

void Thaw(BuffCall& c) {
  if (IsStruggling(c.actor)) PlayEffect(c.actor, iceBreaks);
  const TriggerRef passive = Trigger(c.root, 2235);
  if (!passive) return;
  ShowBreak(c);
  // Ice that runs out gives half of what the same passive adds when a hit breaks it: .4 becomes
  // .2.
  AddBuff(c.actor, {"1122", 1, passive.v(4) * .5_fp, c.root});
}

void Chill(BuffCall& c) {
  if (!c.root) return;
  const TriggerRef kills = Trigger(c.root, 2207);
  // Bosses are exempt from this, however low their health is.
  if (kills && !HasTag(c.actor, "Boss") && c.actor->Attr->HPR() < kills.v(0)) AddBuff(c.actor, {"1103", 1, 10, c.root});
  const TriggerRef freezes = Trigger(c.root, 2216);
  if (freezes && c.Stack() >= freezes.n(1)) Freeze(c, freezes.v(0));
}

// The statuses of the hero jn last longer with a passive.
Fp Prolonged(const Ptr<PlayerObj>& caster, Fp dur, int value) { return dur * (Fp::One + Bonus(caster, 5433, value)); }

void StartSlowness(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(RootOf(c.by));
  if (!c.player || !caster) return;
  AddBuff(c.actor, {"2102_jn", Prolonged(caster, c.Dur(), 1), c.Str(), caster});
  const TriggerRef ice = Trigger(caster, 5429);
  if (ice && Trigger(caster, 5430)) AddBuff(c.actor, {"2107_start", ice.v(3), 1, caster});
}

// A longer status takes over from a shorter one, and goes on at the same time.
void StartIce(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(RootOf(c.by));
  if (!c.player || !caster) return;
  const Fp dur = Prolonged(caster, c.Dur(), 2);
  const Ptr<Buff> old = c.actor->BuffMgr->FindByTagMask(Buff::TagMaskByTagName("ice_jn"));
  if (!old) {
    AddBuff(c.actor, {"2107", dur, 1, caster});
    AddBuff(c.actor, {"3008_ice_jn_times", 60, PvpDefine::IsPVPGameMode() ? .5_fp : .8_fp, caster});
  } else if (dur > old->Duration()) {
    const Fp elapsed = old->TimeEllapsed;
    RemoveBuff(c.actor, old->Idx());
    if (const Ptr<Buff> longer = AddBuff(c.actor, {"2107", dur, 1, caster})) longer->TimeEllapsed = elapsed;
  }
}

bool CanBeLifted(const Ptr<ActorBase>& actor) {
  if (actor->Attr->GetResistance(ActorAttrResistance::FixPosition) || actor->BuffMgr->BuffAttr.NoGravity) return false;
  const Ptr<GameActionLogic> action = actor->ActionMgr->CurrentAction;
  // No current action counts as liftable; two kinds of actions without gravity don't.
  return !action || (action->Flyin != FlyinType::NoGNoDropEnd && action->Flyin != FlyinType::NoGWithDropEnd);
}

void LiftALittle(BuffCall& c) {
  if (!CanBeLifted(c.actor)) return;
  // A victim marked NoCombo isn't lifted, and the effect of the hit is switched off too.
  if (c.hit->HitData && c.hit->HitData->Victim && c.hit->HitData->Victim->NoCombo) {
    c.hit->HitEffEnable = false;
  } else if (!FindBuff(c.actor, "13191")) {
    c.actor->ActorPosition->AddMove({0, .5_fp});
  }
}

void ShowIceEnd(BuffCall& c) {
  std::string effect = c.Dur() < .5_fp ? "Role/Jn/jn_ice_02a" : "Role/Jn/jn_ice_02";
  const Ptr<ActorEffectMgr> effects = c.root ? c.root->EffectMgr() : nullptr;
  // No result is taken from this call, so a replacement reaches the line below through the string
  // itself.
  if (effects) effects->TryEffectReplace(effect);
  PlayEffect(c.actor, effect, {.at = HitCenter(c.actor)});
}

}  // namespace

void AddElementsFrost(BuffFuncs& f) {
  f("Behit2101", "effect Common/buff_609_01") = BreakByHit;
  f("Start_2101", "bullet 800003") = GrowSpikesBeside;
  f("End2101", "buff 1103, effect Common/buff_609_01") = Thaw;
  f["End_2101_delay"] = [](BuffCall& c) {
    // The ice comes back for v(1) once this delay is over, provided the root has 2210.
    if (const TriggerRef passive = Trigger(c.root, 2210)) Freeze(c, passive.v(1));
  };
  f("Reapet_2102", "buff 1103, buff 2101") = Chill;
  f["Start_2102_jn_start"] = StartSlowness;
  f("Behit_2102_kk", "buff 2102_kk_ot") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 5831);
    if (!passive || !IsHit(c.hit, "fire_boom", "a3upboom", "a3upboomEX", "a3Fboom")) return;
    AddBuff(c.actor, {"2102_kk_ot", passive.v(0), passive.v(1), c.root});
    // A matching hit uses the buff up: it ends a tenth of a second later.
    EndSoon(c.buff, .1_fp);
  };
  f("Start_2107_start", "buff 2107") = StartIce;
  f["Behit_2107"] = LiftALittle;
  f["End_2107"] = ShowIceEnd;
  f["Repeat_2108"] = [](BuffCall& c) {
    const Ptr<PlayerInput> input = c.owner ? Cast<PlayerInput>(c.owner->Input.Get()) : nullptr;
    if (!input) return;
    const Fp2 way = input->GetMoveDirFromPureInputCache();
    // Left and right are swapped and the vertical part is kept. The raw input is read, not the
    // forced direction, as otherwise each call would undo the last one. The end handler sets an
    // empty direction.
    input->ForceSetMoveDir({-way.x, way.y});
  };
  f["End_2108"] = [](BuffCall& c) {
    if (c.owner && c.owner->Input) c.owner->Input->ForceSetMoveDir({});
  };
}

}  // namespace zarn
