/*
 * Handles the hero's gains of HP and MP, the muting of skill groups during a quick change, and a
 * chain effect between two actors. TalentFactor scales the MP given by hits and by the aurora's
 * talent. The quick change keeps its times and starting action in the buff's own parameters, which
 * its end reads again, and SpFromGain keeps the last MP on the hero to measure the next gain.
 */
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/effect/effect_links.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/xlsx_fixed_point/skill_activate.h"

namespace zarn {
namespace {

// With more of its talents, all that gives MP gives more.
Fp TalentFactor(const Ptr<PlayerObj>& hero) {
  // All three are needed before 6621 matters: 6621 alone gives 1, the three give 1.5, and all four
  // give 2.
  if (!HasAll(hero, {6609, 6611, 6620})) return 1;
  return Trigger(hero, 6621) ? 2 : 1.5_fp;
}

void BathInAurora(BuffCall& c) {
  if (!c.root) return;
  Ptr<Buff> aurora = FindBuff(c.root, "hz_HP_Aurora");
  if (!aurora) aurora = FindBuff(c.root, "hz_HP_Aurora2");
  if (!aurora) return;
  const Fp strength = aurora->Strength();
  AddBuff(c.root, {"hz_HP_Aurora_Self_hp", Fp::Point5, strength, c.root});
  const TriggerRef talent = Trigger(c.root, 6620);
  // The talent's value takes the place of the aurora's strength for MP. Without the talent, the
  // hero 101401 gets HP only.
  if (talent) AddBuff(c.root, {"hz_HP_Aurora_Self_mp", Fp::Point5, talent.v(1) * TalentFactor(c.root), c.root});
  else if (c.root->BaseID() != 101401) AddBuff(c.root, {"hz_HP_Aurora_Self_mp", Fp::Point5, strength, c.root});
}

// The buff's own parameters tell for how long each group of skills is mute: "1", "2" …
template <class Act> void ForEachMuted(const BuffCall& c, const Act& act) {
  if (!c.root || !c.own) return;
  // Groups start at 1 and stop before Count(). One without a positive time is passed over.
  for (int group = 1; group < c.root->SkillMgr->Count(); ++group) {
    if (const Fp time = c.own->GetFp(std::to_string(group)); time > Fp::Zero) act(group, time);
  }
}

void ShowChange(const BuffCall& c, int group) {
  const Ptr<PlayerSkill> skill = c.root->LastSkill();
  // The effect is shown just for the group of the last skill, and not if that skill's action is
  // the one the change began with.
  if (!skill || skill->SkillType() != group || skill->SkillActivate->Action() == c.own->GetS("start_act")) return;
  Later(c.root, Fp::Point02, "PlayEffect", {{"effect", "Role/Hzm/hzm_stand_02"}, {"bindpos", "BehitBoxCenter"}});
}

void BindDoubleChain(BuffCall& c) {
  if (!c.root) return;
  std::string name = "Role/Hzm/hz_SPCounterAtk_01";
  // The name may be replaced through the root's effects, so the search on the actor must use the
  // name as it stands afterwards.
  if (const Ptr<ActorEffectMgr> effects = c.root->EffectMgr()) effects->TryEffectReplace(name);
  const Ptr<ActorEffectMgr> own = c.actor->EffectMgr();
  const Ptr<VFXEffectHub> effect = own ? own->FindEffectByName(name) : nullptr;
  const Ptr<VFXSpecialHzDoubleChain> chain = effect ? effect->GetComponent<VFXSpecialHzDoubleChain>() : nullptr;
  if (chain) chain->InitWithPlayer(c.actor, c.root);
}

void SpFromGain(BuffCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(c.by);
  const Fp now = hero->Attr->GetMP(2);
  // Takes natural recovery and a small margin off the rise: from 60 to 64 with a recovery of 10
  // leaves 4 - 0.2 - 0.05 = 3.75. With no stored value, 100 stands in.
  const Fp gain = now - ParamsOf(hero).GetFp("mp_old", 100) - hero->Attr->GetMpRecover(2) / 50 - Fp::Point05;
  if (gain > Fp::Point5) SpBall(hero, Center(hero), gain * c.Str() / 100);
  // Stored even when no ball was made, so each call measures from the one before.
  ParamsOf(hero).Set("mp_old", now);
}

}  // namespace

void AddHeroesHz(BuffFuncs& f) {
  f["Hit_hz_HitAddMP"] = [](BuffCall& c) {
    // A box that has counted more than one effective hit gives nothing, so striking several foes
    // doesn't multiply the MP.
    if ((c.hit->AttackBox && c.hit->AttackBox->EffectiveHitCount > 1) || !IsHit(c.hit, "hz_skill_hit") || !c.owner) return;
    AddBuff(c.owner, {"1112", Fp::Point1, c.Str() * TalentFactor(c.owner), c.owner});
  };
  f["Start_hz_HP_Aurora_Targ"] = BathInAurora;
  f["Behit_hz_HP_Aurora_Targ"] = [](BuffCall& c) {
    const Ptr<PlayerObj> hero = AsPlayer(RootOf(c.attacker));
    const Fp share = c.p.GetFp("hpr");
    const bool isChained = c.player && IsIn(c.attacker, "spchain", "spchainStop0") && HasAll(hero, {6609, 6627});
    if (isChained && share > Fp::Zero) AddBuff(hero, {"1102", Fp::Point5, share});
  };
  f["Start_hz_quick_change"] = [](BuffCall& c) {
    ForEachMuted(c, [&](int group, Fp time) { c.root->SkillMgr->SetMute(group, time); });
    // ShowChange compares with this at the end of the buff.
    if (c.root && c.own) c.own->Set("start_act", ActionOf(c.actor));
  };
  f("End_hz_quick_change", "effect Role/Hzm/hzm_stand_02") = [](BuffCall& c) {
    ForEachMuted(c, [&](int group, Fp) { ShowChange(c, group); });
  };
  f["Start_hz_SPDC_hit_BindFX"] = BindDoubleChain;
  f["Repeat_hz_SP"] = SpFromGain;
}

}  // namespace zarn
