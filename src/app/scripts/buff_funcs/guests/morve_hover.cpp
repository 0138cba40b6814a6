/*
 * Controls the guest hero's hovering and its attacks from the air. StartHover finds or creates a
 * height module on the actor, SteerHover changes its height by the stick, and morve_hover_End
 * stops it. The buff morve_hover_imp marks that the hero hovers, and Rise and Land switch it
 * together with the module's Enable flag. Two passives decide between free steering and fixed
 * levels. Repeat_morve_hover takes MP for as long as there is enough, and AttackBelow strikes only
 * while the hero is off the ground.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/modules/hang_modules.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// The guest hero hovers: near the ground or high above it, or wherever it wants once it has learned that.

using Hover = ActorBattleModule_HoverAtHeight;

// Steering asks for this buff, not for the Enable flag, to learn whether the hero hovers. Changing
// one without the other would break that.
constexpr const char* hovering = "morve_hover_imp";
constexpr Fp low = Fp::Point5;

// Gives null until StartHover has added the module, so callers must test the result.
Ref<Hover> HoverOf(const Ptr<ActorBase>& hero) {
  return Ref<Hover>(Cast<Hover>(hero->BattleModuleManager->FindModuleByName("ActorBattleModule_HoverAtHeight")));
}

bool HoversFreely(const Ptr<PlayerObj>& hero) { return HasAll(hero, {6808, 6829}); }

void StartHover(BuffCall& c) {
  Ref<Hover> hover = HoverOf(c.actor);
  if (!hover) {
    hover = MakeRef<Hover>();
    c.actor->BattleModuleManager->RefModule(hover);
  }
  hover->Start();
  hover->UseGroundHeight = !HoversFreely(c.player);
  // The flag changes what the height means. Above ground it is simply 0.5; in free hovering it is
  // a position, so a hero at y 4 gets 4.5.
  hover->HoverHeight = hover->UseGroundHeight ? low : c.actor->PositionFp().y + low;
  AddBuff(c.actor, {hovering, 999, 1, c.actor});
}

void Rise(const BuffCall& c, Hover& hover) {
  AddBuff(c.actor, {hovering, c.Dur(), 1, c.by});
  hover.Enable = true;
}

void Land(const BuffCall& c, Hover& hover) {
  hover.Enable = false;
  RemoveBuff(c.actor, hovering);
}

void SteerFreely(const BuffCall& c, Hover& hover, Fp up, Fp factor) {
  // With a factor of 1, each call moves the height by 0.3.
  const Fp step = .05_fp * 6 * factor;
  hover.UseGroundHeight = false;
  if (up < -Fp::Point5) {
    hover.HoverHeight -= step;
    // Landing depends on the hero's real height, here below 0.6, and not on the height it is
    // steering towards.
    if (Height(c.actor) < low + .1_fp) Land(c, hover);
  } else if (up > Fp::Point5) {
    if (FindBuff(c.actor, hovering)) {
      hover.HoverHeight += step;
    } else {
      Rise(c, hover);
      // The old hover height is out of date after a landing, so it starts afresh from where the
      // hero is now.
      hover.HoverHeight = c.actor->PositionFp().y + low;
    }
  }
}

void SteerBetweenLevels(const BuffCall& c, Hover& hover, Fp up) {
  constexpr const char* pause = "hoverkey";
  // Without this pause, holding the stick down would go from the high level to the low one and
  // then land within two calls.
  if (c.actor->ActionCountDown->GetCountDown(pause) > Fp::Zero) return;
  hover.UseGroundHeight = true;
  if (up < -Fp::Point5) {
    // The levels are 0.5 and 3, compared with a margin. From 3, one push down leads to 0.5, and
    // from there the next one lands.
    if (hover.HoverHeight > Fp(3) - .1_fp) hover.HoverHeight = low;
    else if (hover.HoverHeight < Fp::One) Land(c, hover);
  } else if (up > Fp::Point5) {
    // The first push up only begins to hover, at the height already set; another is needed to
    // reach the upper level.
    if (!FindBuff(c.actor, hovering)) Rise(c, hover);
    else if (hover.HoverHeight < Fp::One) hover.HoverHeight = 3;
  }
  c.actor->ActionCountDown->SetCountDown(pause, .2_fp);
}

void SteerHover(BuffCall& c) {
  const Ptr<IInput> input = c.actor->Input;
  const Ref<Hover> hover = HoverOf(c.actor);
  const Fp up = input ? input->GetMoveDirSimple().y : Fp::Zero;
  if (up == Fp::Zero || !hover) return;
  const Fp factor = ActorJs_morve::CheckHoverControlEnable(c.player);
  if (factor <= Fp::Zero) return;
  const Ptr<InputCmdState> jump = input->GetCmdStatus(InputCmd::Jump);
  // Down together with Jump lands at once in both modes, so it is handled before the pause can
  // hold it back.
  if (up < -Fp::Point5 && jump && jump->Pressing) {
    hover->HoverHeight = low;
    return Land(c, *hover);
  }
  if (HoversFreely(c.player)) SteerFreely(c, *hover, up, factor);
  else SteerBetweenLevels(c, *hover, up);
}

// ---- Attacks from above

// Each hit charges a pulse, which every tenth layer sets free.
void ChargePulse(const Ptr<PlayerObj>& hero, const Ptr<ActorBase>& enemy, Fp damage) {
  AddBuff(hero, {"morve_hover_maichong", 999, damage, hero, 2});
  const Ptr<Buff> charge = FindBuff(hero, "morve_hover_maichong");
  // The stack is read after this hit's layer was added. Layers 10, 20 and 30 release a pulse,
  // while 9 and 11 do not.
  if (!charge || charge->Stack() <= 9 || charge->Stack() % 10 != 0) return;
  ActorFuncUtils::CreateMaiChong(hero, hero->PositionFp() - Fp2{0, 2}, charge->Strength(), enemy, 0, 0, "morve_maichong");
}

void AttackBelow(BuffCall& c) {
  const Fp pulse = c.p.GetFp("maichong_dam");
  const Ptr<PlayerObj> hero = c.owner;
  if (!hero->ActorPosition->IsOffGround) return;
  BattleTargetScanRange below;
  // The box reaches 6 to each side and 6 down but not above the hero, so an enemy overhead does
  // not set off the attack.
  below.SetMinMax(-6, -6, 6, 0);
  const Ptr<ActorBase> enemy = ScanOne(hero, {.range = below, .sort = ActorTargetSort::Nearest, .filter = Vulnerable()});
  if (!enemy) return;
  const Ref<PlayerSkill> skill = hero->SkillMgr->FindSkillByActionName("skill_UA");
  const auto send = [&](const char* action, Fp2 from) {
    const Ptr<BulletObj> bullet = Shoot(hero, {10380101, action, from, {}, c.Str(), skill ? skill->SkillActivate : nullptr});
    // The bullet's target is the hero, not the enemy. The enemy found above decides whether
    // anything is sent, and is handed to the pulse.
    if (bullet) bullet->TargetMgr->SetTarget(hero);
  };
  send("SkillUA_elec", hero->PositionFp());
  if (HasAll(hero, {6810, 6829})) ChargePulse(hero, enemy, pulse);
  if (!HasAll(hero, {6809, 6829})) return;
  const Fp x = BattleUtils::RandomRange(-1, 1);
  // Lowering by the hero's height starts the wind at the ground, at most one unit to either side.
  send("SkillUA_wind", hero->PositionFp() + Fp2{x, -Height(hero)});
}

}  // namespace

void AddGuestsMorveHover(BuffFuncs& f) {
  f("morve_hover_Start", "buff morve_hover_imp") = StartHover;
  f["morve_hover_Update"] = SteerHover;
  f["morve_hover_End"] = [](BuffCall& c) {
    if (const Ref<Hover> hover = HoverOf(c.actor)) hover->Stop();
    RemoveBuff(c.actor, hovering);
  };
  f["Repeat_morve_hover"] = [](BuffCall& c) {
    // Each repeat costs 1 MP from slot 2. With less than 1 left nothing is taken and the buff
    // ends.
    if (c.owner->Attr->GetMP(2) >= Fp::One) c.owner->Attr->ChangeMPBy(-1, 2);
    else EndSoon(c.buff);
  };
  f("Repeat_morve_hover_atk", "buff morve_hover_maichong, bullet 10380101, bullet 800002") = AttackBelow;
}

}  // namespace zarn
