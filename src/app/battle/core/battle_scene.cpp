/*
 * Manages what a battle shows and sounds like around the fight: the camera, scene effects, the UI
 * root and the limits on effect sounds. After construction the camera and the effect container are
 * set up by separate calls, and until then, or if their objects are not found, the methods that
 * need them do nothing or return null. Effects started here run through the container, while
 * stopping by name goes through the effect manager. Release takes the parts down in a fixed order.
 */
#include "app/battle/core/battle_scene.h"

#include "app/audio/audio_event_limiter.h"
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_fx_container.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "app/render/pipeline/render_manager.h"
#include "app/ui/window/js_ui_window.h"
#include "app/ui/window/ui_manager.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_effect_player.h"
#include "app/vfx/vfx_manager.h"
#include "config/xlsx/effect_limiter_conf.h"
#include "framework/asset/asset_manager.h"
#include "host/script/safe_invoke.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using Moxa::Asset::AssetHelper;

BattleScene::BattleScene(Ptr<BattleBase> owner) : m_owner(owner), AudioLimiter(MakeOwn<AudioEventLimiter>()) {
  // The effect player reaches the limiter through this static, while the scene owns it and updates
  // it in OnLateUpdate.
  Moxa::VFX::VFXEffectPlayer::BattleSounds = AudioLimiter;
  ApplyEffectSettings();
  RenderManager::OnSettingsApplied.Add({this, &BattleScene::ApplyEffectSettings});
}
// The handler is bound to this object and must be removed with the same pair; otherwise the next
// change of settings would call a destroyed scene.
BattleScene::~BattleScene() { RenderManager::OnSettingsApplied.Remove({this, &BattleScene::ApplyEffectSettings}); }

void BattleScene::ApplyEffectSettings() {
  // Without rows in the table the cooldown keeps its present value.
  if (Xlsx::EffectLimiterConf().Count() == 0) return;
  const EffectLimiterConfRow limits = Xlsx::EffectLimiterConf()[0];
  constexpr int32_t high = 5;
  // Level 5 reads column 0 and any other level column 2. The test below covers rows that are too
  // short: column 2 needs at least three entries.
  const int32_t column = BattleDefine::GetPerformanceOccasionLevel() == high ? 0 : 2;
  if (column < limits.OneTargCdMobile().Count()) {
    Moxa::VFX::VFXManager::HitEffectCd = limits.OneTargCdMobile()[column];
  }
}

Ptr<Moxa::Sonavox::SonavoxAudioManager> BattleScene::SonavoxAudioManager() const {
  return Moxa::Sonavox::SonavoxAudioManager::Instance();
}

Ptr<Moxa::VFX::VFXManager> BattleScene::VFXManager() const { return Moxa::VFX::VFXManager::Instance(); }

void BattleScene::CreateFightCamera() {
  FSP_TRACK(276);
  const Ptr<GameObject> root = AssetHelper::InstantiatePrefab("GamePlay/Logic/CameraRoot");
  CameraDirector = root ? root->GetComponentInChildren<zarn::CameraDirector>() : nullptr;
}

void BattleScene::InitVFXContainer(Ptr<Transform> worldRoot) {
  FSP_TRACK(277);
  // Relies on a child named "FX" that carries the container. If there is no such child,
  // FXContainer is left as it is.
  const Ptr<Transform> effects = worldRoot ? worldRoot->Find("FX") : nullptr;
  if (effects) FXContainer = effects->GetComponent<BattleFxContainer>();
}

void BattleScene::ToggleBattleUIRoot() {
  // The root is kept after the first lookup, so switching it on again does not depend on finding
  // an inactive object by name.
  if (!m_canvasRootCached) m_canvasRootCached = GameObject::Find("CanvasRoot");
  if (m_canvasRootCached) m_canvasRootCached->SetActive(!m_canvasRootCached->activeSelf());
}

Ptr<VFXEffectHub> BattleScene::StartSceneEffectSimple(const std::string& res, Fp2 pos) {
  return StartSceneEffect(res, pos, Fp2::one);
}

Ptr<VFXEffectHub> BattleScene::StartSceneEffect(const std::string& res, float x, float y, float scaleX, float scaleY,
                                                float rotation, float lifeTimeOverride) {
  if (!FXContainer) return {};
  return FXContainer->StartSceneEffect(res, {x, y}, {scaleX, scaleY}, rotation, lifeTimeOverride);
}

Ptr<VFXEffectHub> BattleScene::StartSceneEffect(const std::string& res, Fp2 pos, Fp2 scale, Fp rotation,
                                                Fp lifeTimeOverride) {
  // The fixed-point values of the battle become floats here, on their way to the display.
  return StartSceneEffect(res, static_cast<float>(pos.x), static_cast<float>(pos.y), static_cast<float>(scale.x),
                          static_cast<float>(scale.y), static_cast<float>(rotation), static_cast<float>(lifeTimeOverride));
}

bool BattleScene::StopSceneEffect(Ptr<VFXEffectHub> effect, bool immediate) {
  if (effect) effect->Stop(immediate);
  // True even for a null effect, so the result does not tell whether anything was stopped.
  return true;
}

void BattleScene::StopSceneEffectByName(const std::string& name, bool immediate) {
  const auto effects = VFXManager();
  const auto group = effects ? effects->AcquireEffectGroup(name, false) : nullptr;
  if (!group) return;
  // Works on a copy, since stopping an effect may change the group's list of active ones during
  // the loop.
  const List<Ptr<VFXEffectHub>> playing = group->GetActiveList();
  for (int i = playing.Count(); i-- > 0;) {
    if (playing[i] && playing[i]->isActiveAndEnabled()) playing[i]->Stop(immediate);
  }
}

void BattleScene::StopAllSceneEffect(bool immediate) {
  if (FXContainer) FXContainer->StopAll(immediate);
}

void BattleScene::setCameraBounds_Imp(Rect bounds, bool force, float alignX, float alignY) {
  if (!CameraDirector) return;
  const Ptr<StageMapModel> stage = m_owner->CurStageModel();
  // Without a stage model the anchor is null, and the bounds are still passed on.
  const Ptr<Transform> anchor = stage && stage->Model ? Ptr<Transform>(&stage->Model->transform()) : nullptr;
  if (const auto parameters = CameraParamMgr::Instance()) {
    parameters->SetLogicBounds(bounds, anchor, force, alignX, alignY);
  }
}

// The order matters: effects are stopped at once and recycled before assets are collected, so that
// they no longer hold on to theirs. The callback comes last, when the old stage has been cleared.
void BattleScene::ClearSceneOnStagePreChange(Delegate<void()> onFinished) {
  FSP_TRACK(278);
  StopAllSceneEffect(true);
  if (const auto effects = VFXManager()) effects->ForceStopRecycles();
  if (const auto assets = Moxa::Asset::AssetManagerBase::Instance()) assets->CollectAssets();
  SafeInvoke(onFinished);
}

void BattleScene::OnLateUpdate(float dt) {
  if (BattleDefine::MOBILE_VFX()) AudioLimiter->Update(dt);
  if (const auto audio = SonavoxAudioManager()) {
    const Ptr<PlayerObj> hero = m_owner->PlayerSelf;
    // Set anew every frame because the hero or its model may appear, change or go away during the
    // battle.
    audio->OwnHero = hero && hero->ActorModel ? Ptr<Transform>(&hero->ActorModel->transform()) : nullptr;
  }
}

// Windows go first, then the effects in the camera's scene, then the camera. OnLateUpdate uses
// m_owner without a test, so it must not run after this.
void BattleScene::Release() {
  FSP_TRACK(279);
  const auto windows = Moxa::UI::UIManager::Instance();
  if (windows && BattleUIRoot) windows->DestroyWindow(Ptr(&BattleUIRoot->gameObject()), true);  // it closes before
  BattleUIRoot = nullptr;
  FXContainer = nullptr;
  if (CameraDirector) {
    // Some of them move the camera.
    if (const auto effects = VFXManager()) effects->StopEffectsIn(CameraDirector->gameObject().scene());
    GameObject::Destroy(&CameraDirector->gameObject());
  }
  CameraDirector = nullptr;
  // The director may sit on a child of the camera prefab, in which case destroying its object
  // leaves the root; this looks the root up by name.
  if (const Ptr<GameObject> camera = GameObject::Find("CameraRoot")) GameObject::Destroy(camera);
  // The audio manager is a shared instance that outlasts the scene, so it must not keep the
  // transform of this battle's hero.
  if (const auto audio = SonavoxAudioManager()) audio->OwnHero = nullptr;
  m_owner = nullptr;
}

}  // namespace zarn
