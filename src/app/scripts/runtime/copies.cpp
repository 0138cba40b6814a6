/*
 * Makes summoned copies of heroes and monsters, and holds the helpers that dress, equip or limit
 * them. CopyHero builds from a changed copy of the hero's settings, while CopyMonster leaves the
 * making to SummonMonster; both then pass through Dress, and begin the wanted action last, when
 * tags, buffs and faction are in place. SummonedStart and EndSurplus serve functions that summon
 * by parameters: one reads how the newcomer begins, the other makes room for it.
 */
#include "app/scripts/runtime/copies.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/scans.h"
#include "app/vfx/vfx_effect_hub.h"

namespace zarn {
namespace {

// What both kinds of copies share. It must run before the first ChangeAction of the copy, so that
// an action without effects is already told to skip them.
void Dress(const Ptr<ActorBase>& model, PlayerObj& copy, const CopyLook& look) {
  copy.InitMonsterInput();
  for (const std::string& tag : look.tags) copy.TagMgr->AppendTag(tag);
  for (const BuffGrant& buff : look.buffs) AddBuff(&copy, buff);
  copy.ChangeFaction(model->Faction);
  if (look.noEffects) copy.ActionMgr->SkipActionLogics = ActionMgrSkipLogicModule::Effect;
  // The copy is drawn on the layer that its model had originally, and `order` places it there: -1
  // is just behind.
  if (copy.Renderer() && model->ActorModel) {
    copy.Renderer()->SetSortingOrder(model->ActorModel->OriginalRenderLayer, look.order);
  }
}

}  // namespace

// The copy gets new nodes made from id and level, so it shares none with the hero. The level is
// rounded to a whole number first: 2.9 becomes 3. A trigger for which no node can be made is left
// out.
void CopyTriggers(const Ptr<PlayerObj>& hero, const Ptr<PlayerObj>& copy) {
  for (const auto source : {PlayerTriggerNodeSource::Potential, PlayerTriggerNodeSource::Bless}) {
    for (const auto& trigger : hero->TriggerMgr->FindTriggersBySource(source, false)) {
      const int level = static_cast<int32_t>(Fp::Round(trigger->Lvl()));
      if (const auto node = PlayerTriggerMgr::NewTriggerNode(trigger->Id(), level)) copy->TriggerMgr->AddTriggerNode(node);
    }
  }
}

Ptr<PlayerObj> CopyHero(const Ptr<ActorBase>& hero, const CopyLook& look) {
  if (!hero || !hero->ActorSettings) return {};
  ActorSettings settings;
  settings.CopyFrom(*hero->ActorSettings);
  settings.SkipSkillInit = settings.SkipSkillInit || look.noSkills;
  if (!look.onlyTags.empty()) settings.Tag = look.onlyTags;
  settings.Position = look.at.value_or(hero->PositionFp());  // its first action begins there
  // Runs after the other settings are filled in, so it can override each of them. The file is read
  // after it, so a changed LogicRes counts too.
  if (look.change) look.change(settings);
  const std::string file = settings.LogicRes;
  const Ptr<PlayerObj> copy = AsPlayer(BattleBase::Cur->PlayerObjMgr->CreateHero(file, &settings));
  if (!copy) return {};
  copy->SetCaster(hero);
  copy->PlayerObjType = PlayerObjType::Summoned;
  copy->InfoBoardSettings.HPMode = PlayerShowHPMode::none;
  copy->SetPositionFp(settings.Position);
  copy->SetDirFp(look.dir != Fp::Zero ? look.dir : hero->DirFp());
  Dress(hero, *copy, look);
  // A model that isn't a player has no last skill to hand on.
  const Ptr<PlayerObj> player = hero->AsPlayer();
  if (look.lastSkill && player) {
    copy->SkillMgr->ForceChangeLastSkill(player->SkillMgr->LastSkillChain, player->SkillMgr->LastSkill);
  }
  if (!look.action.empty()) copy->ActionMgr->ChangeAction(look.action);
  return copy;
}

// Of the look this uses the tags, buffs, action, order and noEffects. Place, direction, skills and
// the change of settings have no effect here; what SummonMonster needs comes with `monster`.
Ptr<PlayerObj> CopyMonster(const Ptr<ActorBase>& summoner, const BattleUtilsJs::SummonMonsterParams& monster,
                           const CopyLook& look) {
  const Ptr<PlayerObj> copy = BattleUtilsJs::SummonMonster(summoner, monster);
  if (!copy) return {};
  Dress(summoner, *copy, look);
  if (!look.action.empty()) copy->ActionMgr->ChangeAction(look.action);
  return copy;
}

// The texture changes only when the shadow is drawn by an ActorVisualSkelda. The effect plays
// either way, and is put behind the model if that has an ActorModel.
void DressShadow(const Ptr<ActorBase>& model, const Ptr<PlayerObj>& shadow, const std::string& effect) {
  if (const auto view = Cast<ActorVisualSkelda>(shadow->Renderer())) {
    view->ChangeSkeldaMainTexture("leiji_caogao/leiji_caogao_shadow");
  }
  const Ptr<VFXEffectHub> appearance = PlayEffect(shadow, effect);
  if (appearance && model->ActorModel) appearance->SetSortingLayer(model->ActorModel->OriginalRenderLayer, -1);
}

SummonedStart::SummonedStart(const ActorCall& c)
    : place(c.p.GetFp("new_pos_x"), c.p.GetFp("new_pos_y")),
      isMirror(c.p.GetFp("new_dir") == -3),
      guarded(c.p.GetFp("buff_dur", 1)),
      tags{c.p.GetS("tag1"), c.p.GetS("tag2")} {}

void SummonedStart::Give(const ActorCall& c, const Ptr<PlayerObj>& npc) const {
  // The place is relative to the actor, so (0, 0) counts as not given and the newcomer stays where
  // it was made.
  if (place != Fp2{}) npc->SetPositionFp(c.actor->TransformPointToGlobal(place));
  if (isMirror) npc->SetDirFp(c.actor->DirFp());
  AddBuff(npc, {"2209", guarded, 9});
  for (const std::string& tag : tags) {
    if (!tag.empty()) AddTag(npc, tag);
  }
}

// Call it before summoning: it leaves at most limit - 1 of those it finds, so that the new one
// fits in.
void EndSurplus(const Ptr<ActorBase>& actor, const std::string& tag, int limit) {
  Scan scan{.range = Box(99, 99), .filter = Vulnerable()};
  scan.filter.ReqPlTag = tag;
  const auto& found = ScanAll(actor, scan);  // the oldest first
  // With 5 found and a limit of 3, 5 - 3 + 1 = 3 end and 2 stay. With 2 found it is 0 and none
  // ends. A limit of 0 would give 6, which is capped to the 5 there are.
  const int surplus = std::min(found.Count() - limit + 1, found.Count());
  for (int i = 0; i < surplus; ++i) {
    const Ptr<ActorBase> old = found[static_cast<size_t>(i)];
    if (!old) continue;
    // The buffs go first, so that they are off the actor when its hit points are set to 0.
    old->BuffMgr->RemoveAll();
    old->Attr->SetHP(0);
  }
}

}  // namespace zarn
