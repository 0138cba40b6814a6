/*
 * Implements most of the guest hero's own buffs: rewards for kills and combos, wounds that spread
 * among enemies, teleports, a companion that uses up MP, a shield and the state near death.
 * AddGuestsMorve ties the handlers to their names, and numbered passives, read through Trigger and
 * HasAll, switch extra effects on. What must outlast a call is kept in the actor's params, in the
 * buff's own params or in action countdowns. Some handlers depend on another having run:
 * TeleportBack_Start has to store a place before TeleportBack_CheckKeyPress can return to it.
 */
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_input.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/motions.h"
#include "config/xlsx_fixed_point/skill_damage.h"

namespace zarn {
namespace {

constexpr int32_t ownBullet = 10380101;

// Lost hit points come back while they still can.
void Heal(const Ptr<ActorBase>& actor, Fp amount) { actor->Attr->ChangeHealableHpBy(amount, true); }
Fp WholeHp(const Ptr<ActorBase>& actor) { return actor->Attr->MaxHpBaseOri(); }

// ---- Kills, combos and colours

void SpeedUp(BuffCall& c) {
  const int kills = c.p.GetI("threshold_KillNum"), hits = c.p.GetI("threshold_ComboNum");
  const Fp speed = c.p.GetFp("speed_str"), heal = c.p.GetFp("ratioPerSec");
  // A player without a running combo has no object here, which counts as zero.
  const int killed = c.player->ComboKill ? c.player->ComboKill->ComboKillNum : 0;
  const int struck = c.player->Combo ? c.player->Combo->ComboNum : 0;
  const bool isFast = static_cast<bool>(FindBuff(c.actor, "80061_morve"));
  // Both thresholds must be met. Falling below either one takes the speed away again.
  if (killed < kills || struck < hits) {
    if (isFast) RemoveBuff(c.actor, "80061_morve");
    return;
  }
  // The duration is so long that in practice the buff ends by the removal above. It is added only
  // if missing, so repeated calls do not pile it up.
  if (!isFast) AddBuff(c.actor, {"80061_morve", 99999, speed});
  // Each call gives a twentieth of the ratio: 0.1 heals 0.5 percent of whole HP, which makes the
  // full ratio after twenty calls.
  if (Trigger(c.player, 6820)) Heal(c.actor, WholeHp(c.actor) * heal * .05_fp);
}

void ChangeColor(BuffCall& c) {
  const int color = c.p.GetI("color");
  const TriggerRef passive = Trigger(c.owner, 6826);
  if (!passive) return;
  // Only a real change of colour is rewarded; setting the same colour again gives neither buff nor
  // healing.
  if (ParamsOf(c.owner).GetI("weapon_color") != color) {
    // The passive carries the numbers: value 0 is the duration, value 1 the strength, and value 2
    // the healing below.
    AddBuff(c.owner, {"morve_weapon_color_dam", passive.v(0), passive.v(1), c.owner});
    if (HasAll(c.owner, {6825, 6827})) Heal(c.owner, passive.v(2));
  }
  ParamsOf(c.owner).Set("weapon_color", color);
}

// ---- Wounds by arrows: all who have them suffer together

void HitWounded(BuffCall& c) {
  const Fp share = c.p.GetFp("dmg_others", 1), damage = c.hit->DamageTotal();
  // These are the names of the hits that strike deals below. Without this return each of them
  // would call the handler again on its victim, and the damage would spread without end.
  if (IsHit(c.hit, "morve_arrowwound", "morve_arrowwound1", "morve_ripper1")) return;
  const bool isRipper = IsHit(c.hit, "morve_ripper"), hurtsAgain = static_cast<bool>(Trigger(c.root, 6822));
  const TriggerRef ripper = Trigger(c.root, 6823);
  const int layers = c.Stack();
  const auto strike = [&](const Ptr<ActorBase>& victim, const char* hit, Fp scale, const std::string& skill = {}) {
    BattleUtils::ForceHit(c.root, victim, hit, ownBullet, hit, scale, skill);
  };
  if (Trigger(c.root, 6824) && share > Fp::Zero) {
    const std::string wound = c.buff->Idx();
    // The scan starts from the wounded actor, so ally means its own side. ReqBuff narrows it to
    // those who carry this same wound.
    Scan others{Box(99, 99), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
    others.filter.InvincipalMax = 10;
    others.filter.ReqBuff = wound;
    for (const auto& other : ScanAll(c.actor, others)) {
      if (other == c.target) continue;
      const int own = BuffStack(other, wound);
      // For a ripper, one over share cancels one of the two factors of share below. With damage
      // 100, share 0.5 and 2 layers on the other, a ripper deals 100 x 2 x 0.25 x 2 = 100. An
      // arrow with 3 layers here deals 100 x 3 x 0.25 x 2 = 150. The division is possible because
      // share was tested above zero.
      const Fp spread = isRipper ? Fp::One / share : Fp(layers);
      // With both passives the scale comes from the passive's values and the other's layers, and
      // the damage of this hit plays no part.
      if (isRipper && hurtsAgain && ripper)
        strike(other, "morve_ripper1", (ripper.v(1) + ripper.v(2)) * own, ActionOf(c.root));
      else strike(other, "morve_arrowwound1", damage * spread * share * share * own);
    }
  }
  // The actor that was hit suffers again too, with its number of layers as the scale.
  if (hurtsAgain) strike(c.actor, "morve_arrowwound", layers);
}

// ---- Back to where it was, by a short tap of the skill key

bool HasTapped(IInput& input) {
  const Ptr<InputCmdState> skill = input.GetCmdStatus(InputCmd::Skill);
  if (!skill) return false;
  const Fp released = input.GetTimeEllaps(skill->LastUnpressTimeStamp);
  // The difference of the two times is how long the key was down. Pressed 0.35 ago and let go 0.05
  // ago gives 0.3, which passes; the release itself must be less than 0.1 old.
  return released < .1_fp && input.GetTimeEllaps(skill->LastPressTimeStamp) - released > .2_fp;
}

void TeleportBack(BuffCall& c) {
  const std::string before = c.p.GetS("effectBeforeTp"), after = c.p.GetS("effectAfterTp"), sound = c.p.GetS("sound");
  // A negative index means that no place was ever stored, so there is nowhere to return to.
  if (!c.player || !c.actor->Input || ParamsOf(c.actor).FindIndexByKey("TpBackPos") < 0) return;
  if (!HasAll(c.player, {6809, 6829}) || !HasTapped(*c.actor->Input)) return;
  // Both places are read before the move, since the line of bullets and the comparison need the
  // old one as well.
  const Fp2 from = c.actor->PositionFp(), to = ParamsOf(c.actor).GetFp2("TpBackPos");
  if (from == to) return;
  if (Cast<ActorJs_morve>(c.actor->ScriptMgr->BindingObjectCs()) && Trigger(c.player, 6808)) {
    ActorJs_morve::GenerateMorveBulletAcrossTwoPositions(c.player, from, to, "TpLineBullet", "skill_UB");
  }
  // The order matters: this effect belongs to the place being left, and the one after
  // SetPositionFp to the place of arrival.
  PlayEffect(c.actor, before);
  c.actor->SetPositionFp(to);
  EndSoon(c.buff);
  PlayEffect(c.actor, after);
  if (!sound.empty()) c.actor->PlayAudio(sound);
}

void FollowSpear(BuffCall& c) {
  const List<Ptr<BulletObj>> spears = OwnBullets(c.actor, "morvebullet", "Spear");
  if (spears.empty() || !HasTag(spears.back(), "SpearTrans")) return;
  const Fp2 spear = spears.back()->PositionFp();
  // The hero arrives half a unit from the spear, on the side it comes from: from x 4 to a spear at
  // x 10 it lands at 9.5.
  const Fp x = spear.x + (c.owner->PositionFp().x > spear.x ? Fp::Point5 : -Fp::Point5);
  // The ground is measured at the shifted x, because it may differ from the ground under the
  // spear.
  const Fp y = spear.y - BattleUtils::GroundHeight({x, spear.y});
  if (Trigger(c.owner, 6802)) {
    const Ptr<PlayerInput> input = Cast<PlayerInput>(c.owner->Input);
    const Ptr<InputCmdState> attack = input ? input->GetCmdStatus(InputCmd::Attack) : nullptr;
    // With this passive the jump waits until Attack is let go. The buff stays, so a later repeat
    // can still make the jump.
    if (!attack || attack->Pressing) return;
  }
  c.owner->SetPositionFp({x, y});
  c.owner->PlayAudio("sfx_morve_attack_GB_52u_shunyi");
  Later(c.owner, .2_fp, "StopEffect", {{"effect", "Role/Grimhold/morve_Atk_GreenB_1_up_02"}});
  EndSoon(c.buff);
}

// ---- Its companion that drinks MP

void CallMpBullet(BuffCall& c) {
  const Fp x = c.p.GetFp("x", -1), y = c.p.GetFp("y");
  if (!c.player) return;
  const char* action = c.actor->ActorPosition->IsOffGround ? "MpFollowAir" : "MpFollowGround";
  // The x offset is turned by the facing, so the default of -1 puts the bullet behind the hero.
  const Ptr<BulletObj> bullet = Shoot(c.actor, {ownBullet, action, Center(c.actor) + Fp2{x * c.actor->DirFp(), y}});
  if (!bullet) return;
  // End_MorveMpBullet finds the companion by this tag, so the two spellings must stay the same.
  AddTag(bullet, "morveMpBullet");
  bullet->TargetMgr->SetTarget(c.actor);
  AddMotionData follow;
  follow.MotionType = AddMotionType::FollowTarget;
  follow.FollowPositionDampEx = .1_fp;
  follow.TrackTargetOffsetX = x;
  follow.TrackTargetOffsetY = y;
  follow.MaxSpeedEx = 25;
  follow.DurationEx = 999;
  follow.TrackTargetBindPos = ActorBindPos::Center;
  // Arriving does not end the motion, so the bullet keeps following when the hero moves on.
  follow.EndMotionOnTrackArrived = follow.CanInterrupt = false;
  StartMotion(bullet, follow);
}

void DrinkMp(BuffCall& c) {
  const Fp dt = c.p.GetFp("dt", .02_fp);
  if (!c.player) return;
  const int least = c.own->GetI("mpThreshold");
  // Strength is the cost per unit of time: 5 with a dt of 0.02 takes 0.1 MP per call. The
  // threshold is a floor, and reaching it ends the buff.
  c.actor->Attr->ChangeMPWithLowerBound(-c.Str() * dt, 2, least);
  if (c.actor->Attr->GetMP(2) <= least) EndSoon(c.buff);
}

void DropDown(BuffCall& c) {
  if (!c.player) return;
  const std::string action = ActionOf(c.actor);
  const auto stop = [&] { c.actor->MotionMgr->StopByTag("mo_drop_down"); };
  // A jump or dash cancels the falling motion, but the buff lives on until the actor is back on
  // the ground.
  if (action.starts_with("jump") || action.starts_with("dash")) stop();
  if (c.actor->ActorPosition->IsOffGround) return;
  if (Height(c.actor) <= .3_fp) {
    // The bullet carries the last skill along with this buff's strength. It is fired only from a
    // height of 0.3 or less.
    Shoot(c.actor, {ownBullet, "dropend4_bullet", {}, {}, c.Str(), LastSkill(c.player)});
    stop();
  }
  EndSoon(c.buff);
}

void KeepShield(BuffCall& c) {
  const Fp dt = c.p.GetFp("dt", .02_fp), attack = c.p.GetFp("atkAddRatio", .1_fp),
           heal = c.p.GetFp("grayHpHealRatio", .1_fp);
  if (!c.player) return;
  if (c.actor->Attr->Shield() <= Fp::Zero) {
    EndSoon(c.buff);
    return;
  }
  // The buff lasts 0.2 longer than one step, so it does not lapse between two calls. Once the
  // shield is gone it is no longer renewed and runs out by itself.
  if (Trigger(c.player, 6812)) AddBuff(c.actor, {"morve_atk_behit_ratio_increase", dt + .2_fp, attack});
  // Scaled by dt: a ratio of 0.1 with a dt of 0.02 heals 0.2 percent of whole HP per call.
  if (Trigger(c.player, 6813)) Heal(c.actor, WholeHp(c.actor) * heal * dt);
}

// ---- Near death each hit is a critical one, and the next blow the last

void ShowCritical(const BuffCall& c, const std::string& cue) {
  // HitCritically has switched the hit's usual effect and sounds off by now. This plays the
  // variants in their place, named by adding b to the effect and 3 to the cue. A hit without
  // effect data gets neither.
  const Ref<EffectObjectData> effect = c.hit->HitEff.HitEffConf;
  if (!effect) return;
  const std::string name = effect->NameEx.Evaluate();
  if (!name.empty()) PlayEffect(c.target, name + "b", {.at = HitCenter(c.target), .scale = effect->Scale});
  if (!cue.empty()) c.actor->PlayAudio(cue + "3");
}

void HitCritically(BuffCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(RootOf(c.attacker));
  if (!Hurts(c.hit) || !HasTag(c.target, "Boss", "Monster")) return;
  const bool isPriced = c.hit->SkillDamageConf && !c.hit->SkillDamageConf->DamageModConf().empty();
  const bool isShot = ActionOf(hero).find("attack_RN_") != std::string::npos;
  // Attacks with attack_RN_ in their action name qualify without the passives; others need all
  // four.
  if (!isPriced || (!isShot && !HasAll(hero, {6829, 6830, 6828, 6832}))) return;
  // The cue must be saved before the list is cleared, because ShowCritical builds the new sound
  // from it.
  const std::string cue = c.hit->HitAudios.empty() ? "" : c.hit->HitAudios[0]->Cue;
  c.hit->HitEffEnable = false;
  c.hit->HitAudios.clear();
  c.hit->DamageType = ActorCriticalDamageType::Critical;
  c.hit->DamageDetail->ScriptAddSpecialDamR = 1;
  ScaleDamage(c.hit, c.Str());
  ShowCritical(c, cue);
  // The countdown limits the reward: many hits landing within 0.1 of each other give MP and
  // healing once.
  if (!HasAll(hero, {6819, 6820, 6821}) || hero->ActionCountDown->GetCountDown("BLCD") > Fp::Zero) return;
  hero->Attr->ChangeMPBy(.1_fp, 2);
  Heal(hero, 1);
  hero->ActionCountDown->SetCountDown("BLCD", .1_fp);
}

void HealByOwnHp(BuffCall& c) {
  if (!c.player) return;
  const PlayerObjType type = c.player->PlayerObjType;
  const bool isTroop = Has(type, PlayerObjType::Monster) || Has(type, PlayerObjType::Summoned);
  const Fp heal = (isTroop ? c.actor->Attr->MaxHp() : WholeHp(c.actor)) * c.Str();
  // Layers multiply the healing for troops, but not for a boss. With 200 max HP, strength 0.1 and
  // 3 layers, a summoned troop gains 60 and a boss monster 20.
  c.actor->Attr->ChangeHPBy(isTroop && !HasTag(c.actor, "Boss") ? heal * c.Stack() : heal);
}

// ---- Whoever turns the stick in circles gets a special skill

int SignOfHalf(Fp value) { return value > Fp::Point5 ? 1 : value < -Fp::Point5 ? -1 : 0; }

void RecordTurns(BuffCall& c) {
  if (!c.player || !c.actor->Input) return;
  const Fp2 dir = c.actor->Input->GetMoveDirSimple();
  // Multiplying by the facing makes r mean forward and l backward, whichever way the hero looks.
  const int x = SignOfHalf(dir.x * c.actor->DirFp()), y = SignOfHalf(dir.y);
  std::string turns = c.own->GetS("his");
  // A letter is added only when the direction changes, so holding the stick adds nothing. Up is
  // not recorded, which is why a full circle reads as three letters.
  if (x != c.own->GetI("ix") && x != 0) turns += x > 0 ? "r" : "l";
  if (y != c.own->GetI("iy") && y < 0) turns += "d";
  c.own->Set("his", turns);
  c.own->Set("ix", x);
  c.own->Set("iy", y);
  const Ptr<InputCmdState> skill = c.actor->Input->GetCmdStatus(InputCmd::Skill);
  // Three circles are needed, in either sense of turning.
  const bool hasCircled = turns.find("ldrldrldr") != turns.npos || turns.find("rdlrdlrdl") != turns.npos;
  // Kept as a flag, so the skill key need not still be down when the 1.5 of waiting below is over.
  if (skill && skill->Pressing && hasCircled) c.own->Set("inp_ok", 1);
  if (c.own->GetI("inp_ok") != 1 || c.buff->TimeEllapsed <= 1.5_fp) return;
  ActorFuncUtils::ChangeSkill(c.player, "Ultra_ng");
  RemoveBuff(c.actor, c.buff->Idx());
}

}  // namespace

void AddGuestsMorve(BuffFuncs& f) {
  f("Kill_morve_summon_killnum", "buff morve_summon_upgrade") = [](BuffCall& c) {
    const int most = c.p.GetI("threshold_KillNum");
    const Fp kills = c.own->GetFp("KillNum") + 1;
    // The count must exceed the threshold: with 5, the sixth kill brings the upgrade.
    c.own->Set("KillNum", kills);
    if (kills > most) AddBuff(c.actor, {"morve_summon_upgrade", 99999});
  };
  f("Repeat_morve_speeduprule", "buff 80061_morve") = SpeedUp;
  f["Behit_morve_arrowwound"] = HitWounded;
  f("Start_change_weapon_color", "buff morve_weapon_color_dam") = ChangeColor;
  f["BehitChangeAction"] = [](BuffCall& c) {
    const std::string action = c.p.GetS("action");
    if (!c.hit) return;
    c.actor->ActionMgr->ChangeAction(action.empty() ? "behit_up" : action);
    EndSoon(c.buff);
  };
  f["HealHealableHp"] = [](BuffCall& c) { Heal(c.actor, WholeHp(c.actor) * c.Str() * .02_fp); };
  f["HealMaxHp_PlayerOriHp"] = HealByOwnHp;
  f["TeleportBack_Start"] = [](BuffCall& c) { ParamsOf(c.actor).Set("TpBackPos", c.actor->PositionFp()); };
  f["TeleportBack_CheckKeyPress"] = TeleportBack;
  f("Start_MorveMpBullet", "bullet 10380101") = CallMpBullet;
  f["Update_MorveMpBullet"] = DrinkMp;
  f["End_MorveMpBullet"] = [](BuffCall& c) {
    const List<Ptr<BulletObj>> bullets = c.player ? OwnBullets(c.player, "", "morveMpBullet") : List<Ptr<BulletObj>>();
    for (const auto& bullet : bullets) bullet->OnActionChangeToDestroy();
  };
  f["Repeat_morve_drop_down"] = DropDown;
  f("Update_MorveShield", "buff morve_atk_behit_ratio_increase") = KeepShield;
  f["Hit_morve_dead_buff"] = HitCritically;
  f["Behit_morve_dead_buff"] = [](BuffCall& c) {
    if (!Hurts(c.hit)) return;
    // The buffs are removed first, so they are no longer on the actor when the deadly damage
    // arrives.
    RemoveBuff(c.actor, "11361", "11362");
    c.actor->DealDamageSimple(c.attacker, -9999999, EAttrElementType::None);
  };
  f("Repeat_morve_setPosByBullet", "effect Role/Grimhold/morve_Atk_GreenB_1_up_02") = FollowSpear;
  f["RecordKeyInputBl"] = RecordTurns;
}

}  // namespace zarn
