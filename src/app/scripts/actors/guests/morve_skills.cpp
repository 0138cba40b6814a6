/*
 * Registers what the "morve" kind can do: a blade that is thrown and called back, a flash of
 * light, a shield, and the weapon effects and icons that go with them. The blade is kept in two
 * places that must change together: a pair of buffs on the hero tells whether it is in the hand or
 * away, and tagged bullets are the blades themselves. ThrowBlade and CallBladeBack swap the buffs
 * and act on the bullets, and EndBlade clears both. The effect and icon functions share nothing
 * with the blade.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/played_here.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/scripts/actors/guests/morve_tools.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"

namespace zarn {
namespace {

// ---- A blade in the hand, thrown, and called back

constexpr const char* bullets = "morvebullet";

// So long as it holds, it costs MP.
void Hold(const Ptr<PlayerObj>& hero, const char* held, const char* other) {
  // The opposite state goes first, so the two are not held side by side. A duration of 9999 leaves
  // the end to the next swap or to EndBlade.
  RemoveBuff(hero, other);
  AddBuff(hero, {held, 9999, Fp::Point03, hero});
}

Ptr<BulletObj> Throw(const ActorCall& c, const char* kind) {
  const Fp2 place = Ahead(c.root, {-Fp::Point5, Fp::One + Fp::Point5 + Fp::Point3});
  const Ptr<BulletObj> thrown = Shoot(c.actor, {morveBullet, kind, place, {c.root->DirFp(), 0}, 1, LastSkill(c.root)});
  if (!thrown) return {};
  // Later lookups through OwnBullets use this same word, so the tag must match the name of the
  // starting action.
  AddTag(thrown, kind);
  ParamsOf(thrown).Set("NoStageClear", 1);
  return thrown;
}

bool ThrowBlade(ActorCall& c) {
  Hold(c.root, "morve_change_mp_ot", "morve_SkillAInHand");
  Throw(c, "SkillA_blade");
  const Fp price = 35;
  const bool hasFalcon = !OwnBullets(c.actor, bullets, "SkillA_falcon").empty();
  // The blade is already out here; what follows decides on the falcon alone. It needs both
  // triggers, no falcon still flying and at least 35 in MP slot 2: 35 is enough and leaves 0, 34
  // is not.
  if (hasFalcon || !HasAll(c.root, {6829, 6805}) || c.root->Attr->GetMP(2) < price) return false;
  // The price is taken after the shot has succeeded, so a failed one costs nothing and leaves no
  // buff.
  if (!Throw(c, "SkillA_falcon")) return false;
  AddBuff(c.root, {"morve_falcon", 9999, 1, c.root});
  c.root->Attr->ChangeMPBy(-price, 2);
  return false;
}

// The blade is not destroyed here but sent into its returning action, and the hero counts as
// holding it from this moment.
bool CallBladeBack(ActorCall& c) {
  Hold(c.root, "morve_SkillAInHand", "morve_change_mp_ot");
  for (const auto& blade : OwnBullets(c.actor, bullets, "SkillA_blade"))
    blade->ActionMgr->ChangeAction("SkillA_blade_backend");
  return false;
}

// Works from either state, since both buffs are removed whichever is there. A falcon and its buff
// are left alone.
void EndBlade(ActorCall& c) {
  RemoveBuff(c.root, "morve_SkillAInHand", "morve_change_mp_ot", "morve_skillA_killnum");
  for (const auto& blade : OwnBullets(c.actor, bullets, "SkillA_blade")) blade->OnActionChangeToDestroy();
}

// ---- What is seen

// Of the weapon in hand: only one of them at a time.
constexpr const char* weaponEffects[] = {
    "Red_basics_01",  "Red_N_01",       "Perple_basics_01", "Perple_N_01",     "Green_basics_01", "Green_N_01",
    "Red_A_cj_01",    "Red_A_lxps_01",  "Red_A_qgps_01",    "Green_A_dj_01",   "Green_A_hwp_01",  "Green_A_zjp_01",
    "grenade_01",     "flask_01",       "skill_ygxf_01",    "skill_ygsc_01",   "skill_sxng_01",   "Red_B_pdg_01",
    "Red_B_szps_01",  "Red_B_gzps_01",  "Green_B_dccq_01",  "Green_B_cqps_01", "Green_B_bqps_01", "Perple_B_pbps_01",
    "skill_ygxbf_01", "skill_scjdzt_01"};

// Stops the listed effects other than the wanted one, then starts that one unless it already runs,
// so a repeated call does not restart it. An empty name just stops them all. The parameter must be
// the full path, prefix included, or it matches no entry.
void ShowWeapon(ActorCall& c) {
  const std::string wanted = c.p.GetS("effect");
  for (const char* name : weaponEffects) {
    const std::string effect = std::string("Role/Grimhold/morve_w_") + name;
    if (effect != wanted) StopEffect(c.actor, effect);
  }
  const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
  if (effects && !wanted.empty() && !EffectRuns(c.actor, wanted)) {
    effects->StartEffectSimple(wanted, c.actor->PositionFp(), ActorHitEffectCheck::All);
  }
}

void ChangeIcons(ActorCall& c) {
  const int style = c.p.GetI("style");
  if (!c.player || !BattleBase::Cur) return;
  // Stored before the refresh below, so the new style is in place when the script runs.
  ParamsOf(c.actor).Set("InputButtonStyle", style);
  if (IsPlayedHere(*c.player)) BLLScriptManager::CallWithPlayer("RefreshSkillIconStyle", c.player, {}, "");
}

}  // namespace

void FlashOfMorve(ActorCall& c) {
  const Fp2 offset{c.p.GetFp("pos_x"), c.p.GetFp("pos_y")};
  const Fp scale = c.p.GetFp("scale", 1), damage = c.p.GetFp("dam", 1), time = c.p.GetFp("blinding_time", 1);
  if (!c.root) return;
  // The sideways offset is mirrored by facing: a pos_x of 2 with a direction of -1 lands 2 to the
  // left.
  const Fp2 place = c.root->PositionFp() + Fp2{offset.x * c.actor->DirFp(), offset.y};
  if (Trigger(c.root, 3555)) {
    ActorFuncUtils::CreateShanGuang(c.root, place, damage, time, 0, {}, 35551);
    return;
  }
  const Ptr<BulletObj> flash = Shoot(c.root, {800004, "shanguang_dash", place, {c.actor->DirFp(), 0}, damage});
  if (!flash) return;
  flash->SetScale(scale);
  // The time is not part of the shot, so it travels in the bullet's own parameters.
  ParamsOf(flash).Set("blinding_time", time);
}

void AddGuestsMorveSkills(ScriptKinds& k) {
  ActorFuncs& f = k["morve"].functions;
  // The answer is turned round: true means the prewarm was not carried out.
  f["Skill0Start"] = [](ActorCall& c) { return !c.actor->ActionMgr->ForceExecuteActionPrewarm("skill0"); };
  f("CreateShanGuang_morve", "buff 3023_11, buff 35261_end, bullet 800004") = FlashOfMorve;
  f["SkillA_to_Hold"] = CallBladeBack;
  f("Hold_to_SkillA", "buff morve_falcon, bullet 10380101") = ThrowBlade;
  f["SkillA_to_End"] = EndBlade;
  f("AddShield", "buff 1106_morve") = [](ActorCall& c) {
    const Fp share = c.p.GetFp("convert_str");
    if (!c.root) return;
    const ActorAttrMgr& attr = *c.root->Attr;
    // Grows with lost health and with max health gained over the base. A share of 0.5 at an _HPR
    // of 0.4, with a maximum 1.5 times the base, gives 0.5 * 0.6 * 1.5 = 0.45; an _HPR of 1 gives
    // 0.
    const Fp strength = share * (Fp::One - attr._HPR) * (attr._maxHp / attr.MaxHpBaseOri());
    AddBuff(c.root, {"1106_morve", 30, strength, c.root});
  };
  f["FillAllHealableHealth"] = [](ActorCall& c) {
    if (c.player) c.player->Attr->ChangeHealableHpBy(c.player->Attr->MaxHp() - c.player->Attr->HP(), true);
  };
  f["RecordPosition"] = [](ActorCall& c) {
    if (const std::string key = c.p.GetS("key"); !key.empty()) ParamsOf(c.actor).Set(key, c.actor->PositionFp());
  };
  f["PlayEffectAndStopOthers"] = ShowWeapon;
  f["ChangeSkillIconStyle"] = ChangeIcons;
}

}  // namespace zarn
