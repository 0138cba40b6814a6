/*
 * Carries out the special rules that affixes put on heroes and monsters: draining hit points, a
 * last stand near death, rushes, retaliation and blasts. Several rules take two steps, where one
 * callback checks and stores and then adds a buff whose own callback acts. Buffs that belong to a
 * trigger are marked with its id as their source through AddFromTrigger. One-time rules end their
 * buff as soon as they have fired.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/player/player_combo.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"

namespace zarn {
namespace {

bool IsMoving(const Ptr<ActorBase>& actor) { return ActorDefine::IsMoveState(actor->ActionMgr->CurrentActionType()); }

// The buff, and what it adds, go with the trigger.
Ptr<Buff> AddFromTrigger(const Ptr<ActorBase>& to, const TriggerRef& trigger, const BuffGrant& grant) {
  const std::string source = trigger->IdStringCached;
  const Ptr<Buff> added = AddBuff(to, grant);
  // Adding can yield no buff, and then there is nothing to mark.
  if (added) added->Source = source;
  return added;
}

// ---- Hit points run out, but not wholly

void Drain(BuffCall& c) {
  const bool isAlways = c.player && c.player->TriggerMgr->FindTrigger(91191, false);
  // Drains only while the share of hit points is above the strength plus 0.01: at a strength of
  // 0.05 it stops at 0.06. Trigger 91191 lifts this limit.
  if (isAlways || c.actor->Attr->HPR() > c.Str() + Fp::Point01) {
    AddBuff(c.actor, {"80011_losehp", Fp::One - Fp::Point1, c.Str(), c.actor});
  }
}

void DrainByTrigger(BuffCall& c) {
  const TriggerRef trigger = Trigger(c.root, 8064);
  if (!trigger) return;
  c.buff->Source = trigger->IdStringCached;
  // The same margin as in Drain, but without an exception, and both the actor and the root must be
  // alive.
  if (c.actor->Attr->IsHPZero() || c.root->Attr->IsHPZero() || c.actor->Attr->HPR() <= c.Str() + Fp::Point01) return;
  AddFromTrigger(c.actor, trigger, {"80641_losehp", Fp::One - Fp::Point1, c.Str(), c.actor});
}

// ---- Hardly alive, and untouchable for a moment

bool StandFast(const BuffCall& c, Fp left) {
  // True means the last stand was given, and the caller decides whether the buff is used up.
  // Anything above 1.1 hit points is still too healthy.
  if (left > Fp::One + Fp::Point1) return false;
  AddBuff(c.actor, {"80041_hp", 2, c.Str(), c.actor});
  AddBuff(c.actor, {"2209", Fp::One + Fp::Point5 + Fp::Point1, 9, c.actor});
  AddBuff(c.actor, {"3018_stopAI_always", 2, 1, c.actor});
  return true;
}

// ---- Monsters rush to where somebody stood

void AimRush(BuffCall& c) {
  // First of two steps. It notes where c.by stands now, halts the monster and puts on
  // "80201_movecd", whose delay callback is Rush. While that buff is on, no new spot is taken.
  if (!HasTag(c.actor, "Monster") || FindBuff(c.actor, "80201_movecd") || FindBuff(c.actor, "80201_move_cd")) return;
  const Fp2 place = c.by->PositionFp();
  // Only monsters on the move and more than 5 away take aim.
  if (!IsMoving(c.actor) || MathFp::length(c.actor->PositionFp() - place) <= 5) return;
  ParamsOf(c.actor).Set("move_posx", place.x);
  ParamsOf(c.actor).Set("move_posy", place.y);
  c.actor->ActionMgr->ChangeAction("stand");
  AddBuff(c.actor, {"1204", Fp::Point5, -2, c.by});
  AddBuff(c.actor, {"80201_movecd", c.Str(), 1, c.by});
}

void Rush(BuffCall& c) {
  const Fp speed = c.p.GetFp("Speed");
  // The speed is a divisor below, so zero must be turned away.
  if (speed <= Fp::Zero) return;
  ParamSet& params = ParamsOf(c.actor);
  const Fp2 way = Fp2{params.GetFp("move_posx"), params.GetFp("move_posy")} - c.actor->PositionFp();
  // A spot 10 away at a speed of 20 takes 0.5, and the buff added below lasts just as long as the
  // motion.
  const Fp time = MathFp::length(way) / speed;
  StartMotion(c.actor, {AddMotionType::Linear, way, time, true, false});
  AddBuff(c.actor, {"chongdong_2_monster", time, 1, c.actor});
}

// ---- Who is hit strikes back, once

void AddRetaliation(BuffFuncs& f) {
  // Ends the buff as well as showing the effect, which is why only the first harmful hit is
  // answered. The callbacks hold it by value because they run after this function has returned.
  const auto show = [](const BuffCall& c) {
    const Vector2 at = c.hit->HitEff.HitPos;
    PlayEffect(c.actor, "Common/hit_606_common", {.at = {Fp(at.x), Fp(at.y)}});
    EndSoon(c.buff);
  };
  f("BeHit_80471", "effect Common/hit_606_common") = [show](BuffCall& c) {
    if (Hurts(c.hit)) {
      AddBuff(c.actor, {"1103", Fp::Point1, c.Str(), c.attacker});
      show(c);
    }
  };
  f("BeHit_80521", "effect Common/hit_606_common") = [show](BuffCall& c) {
    if (!Hurts(c.hit)) return;
    BattleUtils::ActorDirectDamage(c.attacker, c.actor, c.Str(), EAttrElementType::Chaos);
    show(c);
  };
}

void ShowAnew(BuffCall& c) {
  // Shown only for this client's own player.
  if (!BattleBase::Cur || c.actor != BattleBase::Cur->PlayerSelf) return;
  const std::string effect = c.p.GetS("effect");
  // Stopped first, so that a renewed buff doesn't leave two copies of the effect.
  StopEffect(c.actor, effect, true);
  PlayEffect(c.actor, effect, {.at = Center(c.actor), .scale = {c.Str(), c.Str()}});
}

}  // namespace

void AddTalentsAffixes(BuffFuncs& f) {
  f["Repeat_80011"] = Drain;
  f["Repeat_80641"] = DrainByTrigger;
  f("End_80641", "buff 80641_dam") = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.root, 8064);
    if (!trigger) return;
    const Fp strength = c.Str();
    c.buff->Source = trigger->IdStringCached;
    // Both the player and the root get the buff, each marked with the trigger's id.
    for (const auto& hero : {c.player, c.root}) AddFromTrigger(hero, trigger, {"80641_dam", 999, strength, c.root});
  };
  f["Repeat_80061"] = [](BuffCall& c) {
    if (IsMoving(c.actor)) AddBuff(c.actor, {"80061_run", .25_fp, c.Str() / 2, c.actor});
  };
  f("Behit_80041", "buff 3018_stopAI_always, buff 80041_hp") = [](BuffCall& c) {
    // Judges by what would be left after this blow: 50 hit points and 49 damage leave 1, so the
    // last stand begins before the damage lands.
    if (!StandFast(c, c.actor->Attr->HP() - c.hit->DamageTotal())) return;
    c.hit->BeHitType = BattleActorBehitType::NormalHit;
    EndSoon(c.buff);
  };
  f("Repeat_80041", "buff 3018_stopAI_always, buff 80041_hp, effect Common/buff_652") = [](BuffCall& c) {
    if (StandFast(c, c.actor->Attr->HP())) EndSoon(c.buff);
  };
  // The result is ignored here, so the buff stays and can give the last stand again.
  f("Repeat_80041_selka", "buff 3018_stopAI_always, buff 80041_hp") = [](BuffCall& c) { StandFast(c, c.actor->Attr->HP()); };
  f("Start_80131", "effect $effect") = ShowAnew;
  for (const char* name : {"End_80131_pvp", "End_80671_ChangeStage"}) {
    f[name] = [](BuffCall& c) { c.actor->OnActionChangeToDestroy(); };
  }
  f["Repeat_80201_move"] = AimRush;
  f("Delay_80201_movecd", "buff chongdong_2_monster") = Rush;
  f("Start_80381", "buff 80381_maxhp") = [](BuffCall& c) {
    if (ChanceOrEqual(Fp::Point3)) AddBuff(c.actor, {"80381_maxhp", 9999, c.Str(), c.actor});
  };
  f["End_80391"] = [](BuffCall& c) {
    const List<Ptr<BulletObj>> bullets = OwnBullets(c.actor);
    for (const auto& bullet : bullets) {
      if (HasTag(bullet, "Destroy")) bullet->OnActionChangeToDestroy();
    }
  };
  AddRetaliation(f);
  f("End_80621", "bullet 800000") = [](BuffCall& c) {
    // A buff that ends while the player still lives makes no blast.
    if (c.player->Attr->HP() > Fp::Zero) return;
    const Ptr<BulletObj> blast = Shoot(c.actor, {800000, "dead_boom", {}, {1, 0}, c.Str()});
    // Turned over to the monsters' side after the shot, since it comes from the actor.
    if (blast) blast->ChangeFaction(static_cast<int32_t>(ActorFaction::Monster));
  };
  f["Delay_80671"] = [](BuffCall& c) { AddBuff(c.actor, {"80671_effect", c.Dur(), 1, c.root}); };
  f["End_80671"] = [](BuffCall& c) {
    if (c.actor->ActionMgr) c.actor->ActionMgr->ChangeAction("countdownBombBoom");
  };
  f["Start_80541_remove"] = [](BuffCall& c) { RemoveBuff(c.actor, "80541"); };
  f["Kill_80571"] = [](BuffCall& c) {
    const TriggerRef trigger = Trigger(c.player, 8057);
    const int kills = c.player && c.player->ComboKill ? c.player->ComboKill->ComboKillNum : 0;
    // If the trigger's number is 5, four counted kills are enough. Without a combo counter the
    // count is 0.
    if (trigger && kills >= trigger.n(1) - 1) EndSoon(c.buff);
  };
}

}  // namespace zarn
