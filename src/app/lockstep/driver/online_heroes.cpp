/*
 * Prepares the heroes of an online match: settles their coats over the whole member list, fills in
 * their settings and skills, tells their triggers and scripts that the fight begins, and ties
 * place, camera, drawing order and health bar to them. HeroRenderOrder is the one state shared
 * here: FillSettings hands out its value and counts it up, while DrawInFront reads it without
 * counting.
 */
#include "app/lockstep/driver/online_heroes.h"

#include <algorithm>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/ui/world/ui_bridge.h"
#include "config/xlsx/client_skin_conf.h"
#include "math/support/online_rooms.h"
#include "math/support/pvp_define.h"

namespace zarn {

using Members = List<Ref<PvpNetPlayerInfo>>;

// Compares names rather than ids, so two skin ids with the same name count as one coat.
static bool IsWorn(const Members& members, int32_t heroId, const std::string& coat) {
  return std::ranges::any_of(members, [&](const auto& one) {
    return one->heroId == heroId && PvpDefine::GetSkinName(heroId, one->skinId) == coat;
  });
}

// By his seat, so that he has the same one in each match, whoever else is there.
static int32_t FindCoat(const Members& members, const PvpNetPlayerInfo& member) {
  std::vector<ClientSkinConfRow> coats;
  for (const ClientSkinConfRow& coat : Xlsx::ClientSkinConf()) {
    if (static_cast<int32_t>(coat.HeroId()) == member.heroId) coats.push_back(coat);
  }
  // Tries each coat once, starting from the seat and wrapping round: with 3 coats, playerUid 3
  // looks at index 2, then 0, then 1. A hero without rows has next equal to last, so the division
  // by zero is never reached.
  for (uint64_t next = member.playerUid - 1, last = next + coats.size(); next != last; ++next) {
    const ClientSkinConfRow& coat = coats[next % coats.size()];
    // Looks at all members, also those further down the list, so that nobody is given a coat that
    // a later player has brought along.
    if (!IsWorn(members, member.heroId, coat.SkinName())) return static_cast<int32_t>(coat.Id());
  }
  // Every coat is taken, so he keeps his own and the twins look alike.
  return member.skinId;
}

void OnlineHeroes::DressApart(const Members& members) {
  Members dressed;
  // Whoever comes first in the list keeps his coat, so all devices need the same order. The new
  // skinId is written into the shared member, and so the search for the next twin already sees it.
  for (const Ref<PvpNetPlayerInfo>& member : members) {
    const bool isTwin =
        member->heroId != 0 && IsWorn(dressed, member->heroId, PvpDefine::GetSkinName(member->heroId, member->skinId));
    if (isTwin) member->skinId = FindCoat(members, *member);
    dressed.push_back(member);
  }
}

void OnlineHeroes::FillSettings(ActorSettings& settings, int32_t heroId, Fp2 bornPos, const std::string& bornAction,
                                const std::string& skin) {
  settings.BaseID = heroId;
  // Comes before the assignments below, so that the values given here win over the ones from the
  // config.
  settings.InitFromHeroConfig(heroId);
  settings.Faction = static_cast<int32_t>(ActorFaction::Player);
  settings.Position = bornPos;
  settings.Dir = 1;
  settings.BornAction = bornAction;
  // The first hero gets the default plus 0, the second plus 1, so no two made here share an order.
  settings.RenderOrder = ActorDefine::HeroDefaultRenderOrder + HeroRenderOrder++;
  settings.SetSkinInfo(skin.empty() ? PvpDefine::GetSkinName(heroId, 0) : skin, nullptr);
}

void OnlineHeroes::InitSkills(PlayerObj& hero, int32_t teacher, int32_t taught) {
  hero.SkillMgr->InitSkills();
  hero.SkillMgr->InitTeacherSkillChainFp(0, 0, static_cast<int32_t>(PlayerSkillGroup::CustomUse1), 0, 1);
  hero.SkillMgr->InitTeacherSkillChainFp(teacher, taught, static_cast<int32_t>(PlayerSkillGroup::CustomUse2), 1, 1);
}

void OnlineHeroes::BeginFight(PlayerObj& hero) {
  using Event = PlayerBattleTriggerType;
  for (const Event event : {Event::Start, Event::StartStage, Event::EnterStageOK})
    hero.TriggerMgr->NotifyEvent(event, "", Any(), {});
  if (hero.ScriptMgr) hero.ScriptMgr->OnCreatedByBattleOK();
}

void OnlineHeroes::Place(PlayerObj& hero, Fp2 position, Fp dir) {
  hero.SetPositionFp(position);
  hero.SetDirFp(dir);
  hero.SyncTransform();
}

void OnlineHeroes::LetCameraFollow(const Ptr<PlayerObj>& hero, bool atOnce) {
  const Ptr<CameraDirector> camera = BattleBase::Cur->CameraDirector();
  if (!camera || !hero || !hero->ActorModel) return;
  camera->ForceSetSinglePlayerFollowTarget(&hero->ActorModel->transform());
  // Only after the new target is set, or the camera would jump to the former one.
  if (atOnce) camera->TeleportToTarget();
}

void OnlineHeroes::DrawInFront(const Ptr<PlayerObj>& hero) const {
  if (!hero || !hero->ActorModel || !hero->ActorModel->Renderer) return;
  zarn::ActorSettings& settings = *hero->ActorSettings;
  // After two heroes, with plus 0 and plus 1, this gives plus 2. The model's original order is
  // changed as well, so that both agree.
  settings.RenderOrder = hero->ActorModel->OriginalRenderOrder = ActorDefine::HeroDefaultRenderOrder + HeroRenderOrder;
  hero->ActorModel->Renderer->SetSortingOrder(settings.RenderLayer, settings.RenderOrder);
}

void OnlineHeroes::ShowHealthAbove(PlayerObj& hero) {
  const Ptr<ActorModel> model = hero.ActorModel;
  const Ptr<VisualObject> seen = hero.SmoothObject;
  if (model && model->UIBridge && seen && seen->m_transform) {
    model->UIBridge->SetManualUpdate(seen->m_transform, static_cast<float>(hero.SceneCollideSize.y));
  }
}

}  // namespace zarn
