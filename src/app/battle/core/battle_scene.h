#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/delegate.h"
#include "engine/scene/game_object.h"

namespace zarn {

class JsUIWindow;

// What is seen and heard of a battle, beside its actors: the camera, the effects of the scene, the display.
class BattleScene : public Object {
 public:
  Ptr<BattleBase> m_owner;
  Ptr<zarn::CameraDirector> CameraDirector;
  Ptr<BattleFxContainer> FXContainer;  // of the current stage
  Ptr<JsUIWindow> BattleUIRoot;        // the scripts make it
  Ptr<zarn::MapCameraValueOverride> MapCameraValueOverride;
  Own<AudioEventLimiter> AudioLimiter;
  Ptr<GameObject> m_canvasRootCached;

  explicit BattleScene(Ptr<BattleBase> owner);
  ~BattleScene() override;

  PROPERTY Ptr<Moxa::Sonavox::SonavoxAudioManager> SonavoxAudioManager() const;
  PROPERTY Ptr<Moxa::VFX::VFXManager> VFXManager() const;

  void ApplyEffectSettings();  // also when the quality of the picture changes
  void CreateFightCamera();
  void InitVFXContainer(Ptr<Transform> worldRoot);
  void OnBattleUICreate(Ptr<JsUIWindow> window) { BattleUIRoot = window; }
  void ToggleBattleUIRoot();

  // None without a container; a lifetime of 0 is the effect's own.
  Ptr<VFXEffectHub> StartSceneEffectSimple(const std::string& res, Fp2 pos);
  Ptr<VFXEffectHub> StartSceneEffect(const std::string& res, float x, float y, float scaleX, float scaleY, float rotation,
                                     float lifeTimeOverride);
  Ptr<VFXEffectHub> StartSceneEffect(const std::string& res, Fp2 pos, Fp2 scale, Fp rotation = {}, Fp lifeTimeOverride = {});
  bool StopSceneEffect(Ptr<VFXEffectHub> effect, bool immediate);
  void StopSceneEffectByName(const std::string& name, bool immediate);
  void StopAllSceneEffect(bool immediate);

  void SetCameraBounds(float xMin, float yMin, float width, float height, bool force, float alignX, float alignY) {
    setCameraBounds_Imp({xMin, yMin, width, height}, force, alignX, alignY);
  }
  void setCameraBounds_Imp(Rect bounds, bool force, float alignX, float alignY);
  void ClearSceneOnStagePreChange(Delegate<void()> onFinished);
  void OnLateUpdate(float dt);
  void DebugKeys() {}
  void Release();
};

}  // namespace zarn
