#include "app/lockstep/driver/fight_mode.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/lockstep/driver/actor_manager.h"
#include "app/ui/world/ui_bridge.h"
#include "math/support/pvp_define.h"

namespace zarn {

List<Ptr<FightMode>> FightMode::Running() {
  List<Ptr<FightMode>> running;
  for (const Ptr<Object>& mode : {PvpDefine::PvpGameLogic, PvpDefine::PvpBossLogic, PvpDefine::PvpBreedLogic}) {
    if (const Ptr<FightMode> found = Cast<FightMode>(mode)) running.push_back(found);
  }
  return running;
}

List<Ptr<PlayerObj>> FightMode::Actors() const {
  List<Ptr<PlayerObj>> heroes;
  const auto actors = PVP::ActorManager::Instance();
  if (!actors) return heroes;
  for (const Ptr<ActorPVP>& actor : actors->m_actorList) {
    if (actor && actor->m_playerObj) heroes.push_back(actor->m_playerObj);
  }
  return heroes;
}

void FightMode::FillSettings(ActorSettings& settings, int32_t heroId, Fp2 bornPos, const std::string& bornAction, const std::string& skin) {
  settings.BaseID = heroId;
  settings.InitFromHeroConfig(heroId);
  settings.Faction = static_cast<int32_t>(ActorFaction::Player);
  settings.Position = bornPos;
  settings.Dir = 1;
  settings.BornAction = bornAction;
  settings.RenderOrder = ActorDefine::HeroDefaultRenderOrder + HeroRenderOrder++;
  settings.SetSkinInfo(skin.empty() ? PvpDefine::GetSkinName(heroId, 0) : skin, nullptr);
}

Ptr<PlayerObj> FightMode::MakeHero(const std::string& logic, const Own<ActorSettings>& settings) {
  const Ptr<PlayerObj> hero = Cast<PlayerObj>(BattleBase::Cur->PlayerObjMgr->CreateHero(logic, settings));
  if (!hero) return {};
  hero->InitAsSelfPlayer();
  hero->TagMgr->AppendTag("PvpPlayer");
  return hero;
}

Ptr<ActorPVP> FightMode::InstallPVPActor(int32_t index, const std::string& name, uint64_t playerId, Ptr<PlayerObj> playerObj) {
  const Ptr<ActorPVP> actor = playerObj->gameObject()->AddComponent<ActorPVP>();
  actor->Init(playerObj);
  actor->m_name = name;
  actor->m_index = index;
  playerObj->PlayerID = std::to_string(playerId);
  playerObj->PlayerIDForFS64 = playerId;
  PVP::ActorManager::Instance()->AddActor(playerId, actor);
  return actor;
}

void FightMode::BeginFight(PlayerObj& hero) {
  using Event = PlayerBattleTriggerType;
  for (const Event event : {Event::Start, Event::StartStage, Event::EnterStageOK}) hero.TriggerMgr->NotifyEvent(event, "", Any(), {});
  if (hero.ScriptMgr) hero.ScriptMgr->OnCreatedByBattleOK();
}

void FightMode::Place(PlayerObj& hero, Fp2 position, Fp dir) {
  hero.SetPositionFp(position);
  hero.SetDirFp(dir);
  hero.SyncTransform();
}

void FightMode::LetCameraFollow(const Ptr<PlayerObj>& hero, bool atOnce) {
  const Ptr<CameraDirector> camera = BattleBase::Cur->CameraDirector();
  if (!camera || !hero || !hero->ActorModel) return;
  camera->ForceSetSinglePlayerFollowTarget(&hero->ActorModel->transform());
  if (atOnce) camera->TeleportToTarget();
}

void FightMode::ShowHealthAbove(PlayerObj& hero) {
  const Ptr<ActorModel> model = hero.ActorModel;
  const Ptr<VisualObject> seen = hero.SmoothObject;
  if (model && model->UIBridge && seen && seen->m_transform) {
    model->UIBridge->SetManualUpdate(seen->m_transform, static_cast<float>(hero.SceneCollideSize.y));
  }
}

}  // namespace zarn
