/*
 * Makes shadow copies of heroes and monsters, ends them, and lets a summon go off without a
 * button. The copy callbacks fill in the tags and buffs a shadow is born with and hand them to
 * CopyHero or CopyMonster; both monster copies start from ShadowMonster. A shadow's later steps
 * hang on those buffs: one puts on a follow-up buff after a delay, another makes the shadow vanish
 * at its end.
 */
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/player_skill_utility.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/copies.h"

namespace zarn {
namespace {

// Sets what both monster shadows share, above all the facing of the copied actor. No position is
// set here; the callers see to that.
BattleUtilsJs::SummonMonsterParams ShadowMonster(const BuffCall& c, int id, const std::string& action) {
  BattleUtilsJs::SummonMonsterParams monster;
  monster.id = id;
  monster.isLocal = true;
  monster.dir = static_cast<int32_t>(c.actor->DirFp());
  monster.group = 9;
  monster.bornAct = action;
  return monster;
}

void CopyOre(BuffCall& c) {
  const Ptr<PlayerObj> shadow =
      CopyMonster(c.actor, ShadowMonster(c, 356201, "stand"),
                  {.tags = {"ore_shadow"}, .buffs = {{"shadow_player_ore", c.Dur(), 1, c.actor}}, .noEffects = true});
  // Copying can yield nothing, so place and scale are set only on a real shadow.
  if (!shadow) return;
  shadow->SetPositionFp(c.actor->PositionFp());
  shadow->SetScale(1.5_fp);
}

void CopyLeiji(BuffCall& c) {
  auto monster = ShadowMonster(c, 353201, c.p.GetS("action", "stand"));
  // Unlike the ore shadow, this one is placed by an offset from the buff's parameters, and the
  // buff it is born with leads on to the one named by "buff_id".
  monster.x = c.p.GetFp("offsetx");
  monster.ai = "0";
  const std::string effect = c.p.GetS("effectName", "Monster/Leiji/leiji_fenshen_01");
  const Ptr<PlayerObj> shadow =
      CopyMonster(c.actor, monster,
                  {.tags = {"leiji_shadow"}, .buffs = {{"shadow_player_leiji_start", c.Dur(), 1, c.actor}}, .order = -2});
  if (shadow) DressShadow(c.actor, shadow, effect);
}

// Casts for the player only if a first summon skill exists, comes from a trigger the player still
// has, and passes the usual cast check.
void SummonByItself(BuffCall& c) {
  if (!c.player) return;
  const Ptr<PlayerSkillChain> chain = (*c.player->SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Summon)];
  if (!chain || chain->SkillList.empty()) return;
  const Ref<PlayerSkill> skill = chain->SkillList.front();
  if (skill->SourceTriggerId == 0) return;
  if (!PlayerSkillUtility::CheckSkillCanCast(skill, c.player, true, true, true)) return;
  const TriggerRef trigger = c.player->TriggerMgr->FindTrigger(skill->SourceTriggerId, false);
  if (!trigger) return;
  const Fp x = trigger->ExtData ? trigger->ExtData->GetFp("ScanRx") : Fp::Zero;
  const Fp y = trigger->ExtData ? trigger->ExtData->GetFp("ScanRy") : Fp::Zero;
  // The trigger may ask for somebody in reach. Only if both sizes are positive is the box scanned,
  // and an empty box stops the burst; with a size missing or zero it goes off unconditionally.
  if (x > Fp::Zero && y > Fp::Zero && !ScanOne(c.player, {Box(x, y)})) return;
  Shoot(c.player, {800000, "summonburst", Center(c.player), {}, 10});
}

}  // namespace

void AddHeroesShadows(BuffFuncs& f) {
  f["CreateShadowPlayer"] = [](BuffCall& c) {
    CopyHero(c.actor, {.tags = {"3401"},
                       .buffs = {{"shadow_player", c.Dur(), 1, c.actor}, {"shadow_dark_damage", 999, c.Str(), c.actor}},
                       .noEffects = true});
  };
  f["CreateShadowPlayer_ore"] = CopyOre;
  f["CreateShadowPlayer_leiji"] = CopyLeiji;
  f["Delay_shadow_player_leiji_start"] = [](BuffCall& c) { AddBuff(c.actor, {c.p.GetS("buff_id"), c.Dur(), 1, c.root}); };
  f("End_shadow_player_1037", "bullet 10370101") = [](BuffCall& c) {
    if (!c.player || !c.owner) return;
    if (!Trigger(c.owner, 6509)) return Vanish(c.player, c.p.GetS("Action"));
    // The place is read before the shadow vanishes, and the owner, who remains, shoots the blast
    // there.
    const Fp2 place = At(c.actor, ActorBindPos::Origin);
    Vanish(c.player);
    Shoot(c.owner, {10370101, "fenshenbaozha", place, {1, 0}, 1, LastSkill(c.owner)});
  };
  f("AutoSummonRepeat", "bullet 800000") = SummonByItself;
}

}  // namespace zarn
