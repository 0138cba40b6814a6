/*
 * Gives one hero its wind, lightning and bat attacks, and turns spent MP into SP balls. Most
 * callbacks run on a buff's repeat and keep what they must remember between calls in the actor's
 * or hero's ParamSet, or in named countdowns. Lightning works in two steps: a hit puts a repeating
 * buff on the target, and that buff then strikes through LightningMark. The strikes all go through
 * Strike, which uses the same number as the wind bullet.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

void Strike(const Ptr<ActorBase>& attacker, const Ptr<ActorBase>& target, const char* hit, const char* action, Fp scale) {
  BattleUtils::ForceHit(attacker, target, hit, 10040101, action, scale, "");
}

// A direction and the button for summoning send out wind.
void SendWind(BuffCall& c) {
  ActorCountDown& pauses = *c.actor->ActionCountDown;
  // No wind while the last one's pause runs, nor while the actor is in a passive state.
  if (pauses.GetCountDown("CreateWind") > Fp::Zero || ActorDefine::IsPassiveState(c.actor->ActionMgr->CurrentActionType()))
    return;
  const Fp2 way = c.player->Input->GetMoveDirSimple();
  if (MathFp::maxabscomponent(way) <= Fp::Zero) return;
  const Ptr<InputCmdState> button = c.player->Input->GetCmdStatus(InputCmd::Summon);
  // A press counts for 0.1 after it was made. The pause set below is 0.2, longer than that, so one
  // press can't send two winds.
  if (!button || c.player->Input->GetTimeEllaps(button->LastPressTimeStamp) > Fp::Point1) return;
  // Exactly the price is enough. MP slot 3 is read here and written back after the shot, less the
  // price.
  const Fp price = 25 - Bonus(c.player, 6440, 1), sp = c.player->Attr->GetMP(3);
  if (sp >= price) {
    Shoot(c.player, {10040101, "wind", {}, way, 0});
    pauses.SetCountDown("CreateWind", Fp::Point2);
    c.player->Attr->SetMP(sp - price, 3);
  } else if (pauses.GetCountDown("SPEffCD") <= Fp::Zero) {
    SceneEffect("Scene/text_603a", At(c.player, ActorBindPos::Top));
    // Keeps the notice about missing SP from showing more than once in 2 while the button is
    // pressed again and again.
    pauses.SetCountDown("SPEffCD", 2);
  }
}

void SpendForSp(BuffCall& c) {
  ParamSet& params = ParamsOf(c.actor);
  // Compares MP slot 2 with what the last call saw, or with 100 on the first. A fall from 80 to 50
  // at strength 2 gives a ball of 30 * 2 / 100 = 0.6.
  const Fp before = params.GetFp("mp_old", 100), now = c.actor->Attr->GetMP(2);
  const bool isFighting = BattleBase::Cur && BattleBase::Cur->BattleState == BattleState::Run;
  if (now < before && isFighting && !FindBuff(c.actor, "tag_ultra")) {
    SpBall(c.player, Center(c.actor), (before - now) * c.Str() / 100);
  }
  // Stored on every call, also outside a fight or under "tag_ultra", so that MP spent then isn't
  // paid out later.
  ParamsOf(c.actor).Set("mp_old", now);
}

void LightningMark(BuffCall& c) {
  if (!c.root) return;
  const bool isStrong = static_cast<bool>(Trigger(c.root, 6407));
  // Taken before the strike, so the effect shows where the victim stood when it was hit.
  const Fp2 place = c.actor->PositionFp();
  Strike(c.root, c.actor, isStrong ? "rc_64361EX" : "rc_64361", isStrong ? "lightningEX_buff" : "lightning_buff", c.Str());
  PlayEffect(c.actor, isStrong ? "Role/Rc/rc_hit_003" : "Role/Rc/rc_hit_002", {.at = place});
}

void BatBites(BuffCall& c) {
  const Fp interval = c.p.GetFp("interval"), ratio = c.p.GetFp("ratio");
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  const Ptr<PlayerObj> hero = c.owner;
  // A bite needs the target's hit centre to be less than 1 away on both axes.
  if (!hero || !target || MathFp::maxabscomponent(c.actor->PositionFp() - HitCenter(target)) >= Fp::One) return;
  // Both counters lie on the hero, so all bats of one hero add to the same count.
  const int hits = ParamsOf(hero).GetI("hittimes"), rewarded = ParamsOf(hero).GetI("hittimes_old");
  Strike(c.actor, target, "rc_bats_stay", "bats_stay", 1);
  // Starting from zero with an interval of 5, the sixth bite pays ratio * 5 and leaves both
  // counters at 6; the next payout comes with the twelfth.
  if (Fp(hits - rewarded) >= interval) {
    AddBuff(hero, {"1100", Fp::Point5, ratio * (hits - rewarded), hero});
    ParamsOf(hero).Set("hittimes_old", hits + 1);
  }
  if (hero->ActionCountDown->GetCountDown("batshit_audio") <= Fp::Zero)
    hero->ActionCountDown->SetCountDown("batshit_audio", Fp::Point1);
  ParamsOf(hero).Set("hittimes", hits + 1);
}

}  // namespace

void AddHeroesRc(BuffFuncs& f) {
  f["Start_arboss_down_addbuff"] = [](BuffCall& c) {
    if (BattleBase::Cur) ParamsOf(c.actor).Set("save_pos_y", c.actor->PositionFp().y);
  };
  f("Repeat_arboss_down_addbuff", "buff 3010") = [](BuffCall& c) {
    // Negative once the actor has sunk below the height that the start callback stored. With off_y
    // at -3 and a start at 5, the buff comes as soon as the actor is below 2.
    const Fp fall = c.actor->PositionFp().y - ParamsOf(c.actor).GetFp("save_pos_y");
    if (!BattleBase::Cur || fall >= c.p.GetFp("off_y")) return;
    AddBuff(c.actor, {"3010", 9999, 1, c.actor});
    EndSoon(c.buff);
  };
  f["Hit_head"] = [](BuffCall&) {};  // tables name it
  f("RcCreateWindUpdate", "bullet 10040101, effect Scene/text_603a") = SendWind;
  f["Repeat_MPtoSP"] = SpendForSp;
  f("Repeat_rc_64131_repeathit", "effect Role/Rc/rc_hit_003") = [](BuffCall& c) {
    if (!c.root) return;
    const Fp2 place = c.actor->PositionFp();
    Strike(c.root, c.actor, "rc_64131", "ThunderStorm_buff", 1);
    PlayEffect(c.actor, "Role/Rc/rc_hit_003", {.at = place});
  };
  f("Hit_rc_64361", "buff $buff") = [](BuffCall& c) {
    AddBuff(c.target, {"rc_64361_repeathit", c.p.GetFp("time"), c.Str(), RootOf(c.actor)});
  };
  f("Repeat_rc_64361_repeathit", "effect Role/Rc/rc_hit_002, effect Role/Rc/rc_hit_003") = LightningMark;
  f["Repeat_rc_bat_repeathit"] = BatBites;
}

}  // namespace zarn
