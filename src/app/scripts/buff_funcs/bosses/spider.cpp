/*
 * Serves an elite that webs, bites and breeds. TearWeb counts a victim's struggles, with a rest
 * after each counted one, and ends the web buff at the needed number. Bite gives the elite two
 * buffs and may give the victim a third, with a strength that depends on the kind of victim.
 * ShedYoung adds up the damage the elite takes and has Hatch spawn young ones for it. The tries
 * and the damage are kept in c.own between calls.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/player/player_input.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// ---- Whoever hangs in the web gets free by struggling a few times

bool Struggles(const Ptr<PlayerInput>& input, Fp within) {
  for (const InputCmd cmd : {InputCmd::Jump, InputCmd::Dash, InputCmd::Attack, InputCmd::Skill}) {
    const Ptr<InputCmdState> state = input->GetCmdStatus(cmd);
    if (state && input->GetTimeEllaps(state->LastPressTimeStamp) < within) return true;
  }
  // A held direction counts as well as a fresh press, so it scores again after each rest.
  return MathFp::maxabscomponent(input->GetMoveDirSimple()) > .003_fp;
}

bool IsResting(ParamSet& web, Fp dt) {
  // The call that brings the timer to zero no longer rests and may count a try at once. With a
  // rest three times as long as dt, two calls rest and the third can count.
  if (web.GetI("triedEscapeRecently") != 1) return false;
  const Fp left = MathFp::max(web.GetFp("triedEscapeTimer") - dt, 0);
  web.Set("triedEscapeTimer", left);
  if (left > Fp::Zero) return true;
  web.Set("triedEscapeRecently", 0);
  return false;
}

void TearWeb(BuffCall& c) {
  const Fp rest = c.p.GetFp("resetEscapeTime", .02_fp), dt = c.p.GetFp("dt", .02_fp);
  const int needed = c.p.GetI("escapeTryCount", 3);
  if (!c.player) return;
  if (!IsIn(c.actor, "behit_middle")) c.actor->ActionMgr->ChangeAction("behit_middle");
  const Ptr<PlayerInput> input = Cast<PlayerInput>(c.actor->Input);
  // IsResting comes first because it also runs the timer, which has to go on even when there is no
  // input.
  if (IsResting(*c.own, dt) || !input || !Struggles(input, rest)) return;

  const Fp x = BattleUtils::RandomRange(-.25_fp, .25_fp);
  const Fp y = BattleUtils::RandomRange(-.25_fp, .25_fp);
  PlayEffect(c.actor, "Monster/Grimhold/zz_elite_web_strong_control_01",
             {.at = At(c.actor, ActorBindPos::Origin) + Fp2{x, y}});
  if (c.actor->ActorModel) c.actor->ActorModel->ShakeBody(0.05f, 0, 0.15f);
  const int tries = c.own->GetI("tryEscapeCount") + 1;
  if (tries >= needed) {
    c.actor->PlayAudio("sfx_zz_web_strong_control_end");
    EndSoon(c.buff);
    return;
  }
  c.own->Set("tryEscapeCount", tries);
  c.own->Set("triedEscapeRecently", 1);
  c.own->Set("triedEscapeTimer", rest);
}

// ---- A bite feeds the elite

void Bite(BuffCall& c) {
  const Ptr<PlayerObj> elite = AsPlayer(c.by);
  if (!c.player || !elite) return;
  const Fp share = c.Str();
  AddBuff(elite, {"80281", .02_fp, -share, elite});
  AddBuff(elite, {"1102", .02_fp, share, elite});
  // The main hero is spared the third buff, though the elite has already got its own two.
  if (c.player->PlayerObjType == PlayerObjType::MainHero) return;
  SceneEffect("Monster/Grimhold/zz_elite_grab_attack_success_01", Center(c.actor));
  const auto drain = [&](Fp strength) { AddBuff(c.actor, {"1103", .02_fp, strength, elite}); };
  const bool isBoss = HasTag(c.actor, "Boss"), isUnique = HasTag(c.actor, "NoCopy");
  if (c.player->PlayerObjType == PlayerObjType::Monster && !isBoss && !isUnique) {
    RemoveBuff(c.actor, "1108");
    drain(Fp::One + .05_fp);
  } else if (isBoss || isUnique) {
    // The boss tag comes before the unique one: with both, the strength is 0.05 and not 0.25.
    drain(isBoss ? .05_fp : .25_fp);
  }
}

// ---- It sheds young ones when it is hurt: one for each such share of its hit points

struct Brood {
  // Upper bounds for the random draws in Hatch, except for scale, which is the lower one: 0.5
  // gives sizes from 0.5 to 1.
  Fp radius, xSpeed, ySpeed, scale;
};

void Hatch(const Ptr<PlayerObj>& elite, Fp2 center, const Brood& brood) {
  const Fp x = BattleUtils::RandomRange(-brood.radius, brood.radius);
  const Fp y = BattleUtils::RandomRange(-brood.radius, brood.radius);
  const Fp face = BattleUtils::Random01() > Fp::Point5 ? 1 : -1;
  const Ptr<PlayerObj> young =
      BattleUtils::SpawnMonster(355102, center + Fp2{x, y}, face, 1, elite, nullptr, {}, "drop", "", true);
  if (!young) return;
  const Fp speed = BattleUtils::RandomRange(-brood.xSpeed, brood.xSpeed) * face;
  const Fp rise = BattleUtils::RandomRange(brood.ySpeed * Fp::Point5, brood.ySpeed);
  young->ActorPosition->ForceSetCurrentPhysicsVelocity({speed, rise});
  young->SetScale(BattleUtils::RandomRange(brood.scale, brood.scale * 2));
}

void ShedYoung(BuffCall& c) {
  const Fp threshold = c.p.GetFp("threshold", .1_fp);
  const Brood brood{c.p.GetFp("radius", Fp::Point5), c.p.GetFp("xSpeed", Fp::Point5), c.p.GetFp("ySpeed", Fp::Point5),
                    c.p.GetFp("scale", Fp::Point5)};
  Fp damage = c.own->GetFp("aggregatedDamage") + c.hit->DamageTotal() / c.actor->Attr->MaxHp();
  int count = 0;
  // With a threshold of 0.1, damage of 0.25 of the maximum sheds two young ones and leaves 0.05
  // for later. A sum equal to the threshold still waits. The cap of 10 holds for one hit and the
  // rest carries over; it also ends the loop if the threshold is zero.
  for (; damage > threshold && count < 10; ++count) damage -= threshold;
  c.own->Set("aggregatedDamage", damage);
  const Fp2 center = Center(c.actor);
  for (; count > 0; --count) Hatch(c.player, center, brood);
}

}  // namespace

void AddBossesSpider(BuffFuncs& f) {
  f("Update_SpiderWebStrongControl", "effect Monster/Grimhold/zz_elite_web_strong_control_01") = TearWeb;
  f("zz_elite_delay_bite_end", "effect Monster/Grimhold/zz_elite_grab_attack_success_01") = Bite;
  f("zz_elite_gen_zz_on_damage", "monster 355102") = ShedYoung;
  // This buff only carries values: it hands its duration, strength and layers to AddBuffFire_bl
  // and ends.
  f("Start_1116_bl_start", "buff 1116") = [](BuffCall& c) {
    ActorFuncUtils::AddBuffFire_bl(c.root, c.player, c.Dur(), c.Str(), c.Stack(), .2_fp + .05_fp);
    EndSoon(c.buff);
  };
}

}  // namespace zarn
