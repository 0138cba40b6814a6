#pragma once

#include <string>
#include <tuple>

#include "app/battle/fwd.h"
#include "app/vfx/effect_context.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn::Moxa::UI {
class UIBridge;
}

namespace zarn {

// What is seen and heard of an actor. Everything in it may be missing.
class ActorModel : public Component, public Moxa::VFX::IActorNamer {
 public:
  UNSAVED Ptr<ActorBase> m_Owner;
  Ptr<Transform> VisualTransform;  // carries facing and scale
  Ptr<Moxa::UI::UIBridge> UIBridge;  // carries the board over its head
  Ptr<ActorVisualBase> Renderer;
  UNSAVED Own<ActorEffectMgr> EffectMgr;
  Ptr<SonavoxAudioAssist> AudioAssist;
  UNSAVED Ptr<ActorShaker> RendererShaker;
  Vector2 m_RendererShakeMagnitudeScaler{1, 1}, m_RendererShakeMagnituteLimit{10, 10};
  Fp m_RendererShakeTimeScaler = 1;
  UNSAVED int32_t OriginalRenderLayer = 0, OriginalRenderOrder = 0;
  UNSAVED float lastUpdateAlpha = 1;

  PROPERTY Ptr<ActorBase> Owner() const { return m_Owner; }
  PROPERTY std::string ActorName() const override;
  void Init(Ptr<ActorBase> owner);
  void InitAudio();
  void SetPlayerCueSheetHold();
  void ReleaseAudio();
  void InitRenderer(int32_t skeletonIndex, const std::string& skin);
  int32_t PlayAudio(const std::string& cue);  // the playback, or the invalid one
  int32_t TsPlayAudio(int32_t cueId);
  void ShakeBody(float dx, float dy, float duration);
  void UpdateModel(DeltaTimeAndScale delta);
  void SyncPositionToOwner();

 private:
  std::tuple<Vector2, Vector2, Fp> ownShake;
};

}  // namespace zarn
