#pragma once

#include <vector>

#include "app/render/vfx_hub_lod.h"
#include "app/vfx/effect_play_param.h"
#include "app/vfx/vfx_effect_base.h"
#include "engine/anim/particles/min_max.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/gfx/material.h"

namespace zarn {
class Animation;
class Animator;
class Canvas;
class Label;
class ParticleSystem;
class ParticleSystemRenderer;
class UIMesh;
class UIParticle;
namespace Moxa::Sonavox {
class EffectAudio;
}
}  // namespace zarn

namespace zarn::Moxa::VFX {

// Leads all parts of an effect, or of a piece of one: starts and stops them together, counts its time down, and
// hands the instance back once the last particle has gone.
class VFXEffectHub : public Component {
 public:
  // A pending start, or the end of what fades after a stop.
  struct DelayActivate {
    bool Enable = false;
    float TimeRemain = 0;
    void Reset() { Enable = false; }
  };
  struct DelayDeactivate : DelayActivate {
    bool NotifyParentOnEnd = false;  // the instance goes back to its group
  };

  VFXHubLOD m_lod = VFXHubLOD::Max;
  bool m_lodEffect = false;  // a whole effect offers levels; a piece of one belongs to its level
  UNSAVED Delegate<void(Ptr<VFXEffectHub>)> OnStopComplete;  // only after stops that end at once
  bool m_effectOfUIInScene = false;
  bool m_alwaysUpdate = true;  // it can't be paused
  bool m_instantStop = false;  // nothing of it fades
  bool m_flipCull = true;      // materials are turned with a mirrored effect
  bool m_canvasMode = false;
  bool m_ignoreTimeScale = false;
  bool m_overrideDuration = false;
  float m_duration = -1;             // seconds; without an end unless positive
  float m_maxParticleLifetime = -1;  // so long particles are waited for after a stop
  float m_phaseEndTime = -1;         // and so long what plays only at the end
  bool m_isRoot = false;             // a whole effect
  float m_delay = 0;

  List<Ptr<VFXEffectBase>> m_vfxEffects;
  List<Ptr<ParticleSystem>> m_particles;
  List<Ptr<Animation>> m_animations;
  List<Ptr<Animator>> m_animators;
  List<Ptr<Renderer>> m_renderers;
  List<Ptr<VFXEffectHub>> m_subEffectHubs;
  List<Ptr<UIParticle>> m_uiParticles;
  List<Ptr<UIMesh>> m_uiMeshes;
  List<Ptr<Label>> m_texts;
  List<Ptr<ParticleSystemRenderer>> m_particleRenderers;  // one for each of the systems
  Ptr<Sonavox::EffectAudio> m_effectAudio;

  UNSAVED Ref<EffectPlayParam> m_param = MakeRef<EffectPlayParam>();
  UNSAVED std::string NameCached;          // of the effect; empty for a piece of one
  UNSAVED std::string NameCachedWithDots;  // of its object
  HIDDEN uint32_t timesTaken = 0;  // from its pool: who keeps a pointer knows by it that it still plays for him

  void Reactivate(Vector3 localPosition, Vector3 localRotation, Vector3 localScale, Ptr<Transform> target, bool bind,
                  bool dontStop, const std::string& tag, int32_t face, float timeScale = 1, VFXHubLOD lod = VFXHubLOD::Max);
  void Reactivate();  // as it was played last
  void Stop(bool immediate = false, bool disableSelf = false, bool destroyOnlyEnd = false);
  void StopImpl(bool immediate, bool disableSelf = false, bool destroyOnlyEnd = false);
  void Pause(bool pause);
  void SetTimeScale(float timeScale, bool force = true);
  void SetSortingLayer(int32_t sortingLayer, int32_t orderInLayer);
  void SetAlwaysUpdateThatWillSwitchBackLater(bool alwaysUpdate);  // until the next stop
  void ChangeLifeTime(float seconds) { m_lifeTime = seconds; }
  void SetDebugInfo(const std::string& info, Ptr<Object> object);

  PROPERTY VFXHubLOD LOD() const { return m_lod; }
  void SetLOD(VFXHubLOD lod);
  bool CheckLOD(Ptr<VFXEffectHub> piece) const;  // it plays at the current level

  // What is seen of it
  void DisableVisualElements(bool immediate, bool forDelay = false, bool destroyOnlyEnd = false);
  void EnableVisualElements();
  void SetRendererVisible(bool visible);
  void SetCanvaseVisible(bool visible);
  void RestartTrails();
  void RemoveUnusedTweens();
  void ChangeStartColor(Color color, Color color1, float intensity = 1);
  void PrepareTransform(Vector3 localPosition, Vector3 localRotation, Vector3 localScale, Ptr<Transform> target, bool bind);
  void PrepareTransform(const EffectPlayParam& param);
  void CalculateDurationWithLOD();
  float CalculateDuration() const;
  float CalculatePhaseEndTime() const;
  float CalculateMaxParticleLifetime() const;
  static float CalculateParticleDuration(const ParticleSystem& particles);
  static float GetParticleCurveMax(const MinMaxCurve& curve);

  PROPERTY Ref<EffectPlayParam> Param() const { return m_param; }
  PROPERTY const List<Ptr<VFXEffectHub>>& SubEffectHubs() const { return m_subEffectHubs; }
  PROPERTY bool IsRoot() const { return m_isRoot; }
  PROPERTY float Duration() const { return m_duration; }
  PROPERTY float MaxParticleLifetime() const { return m_maxParticleLifetime; }
  PROPERTY float PhaseEndTime() const { return m_phaseEndTime; }
  PROPERTY float LifeTime() const { return m_lifeTime; }  // that remains; negative without an end
  PROPERTY float EffectPlayedTime() const { return m_effectPlayedTime; }
  PROPERTY float LifetimeEllapsd() const { return m_duration - m_lifeTime; }
  PROPERTY bool IsDelayDeactivateEnabled() const { return m_DelayedDeactivate.Enable; }

  HIDDEN void Awake() override { m_wasAlwaysUpdate = m_alwaysUpdate; }
  HIDDEN void Start() override;
  HIDDEN void Update() override;
  HIDDEN void OnDestroy() override;

 protected:
  struct FlippableMaterial {
    Ref<Material> material;
    bool isParticles = false;
  };

  void DoStart();
  void Finish();  // its time is over
  void EndPause();
  float Tail() const;  // how long something of it is seen after a gentle stop
  Ptr<IEffectContext> FindContext() const;
  void InitFlippableMaterials();
  void UpdateFlippableMaterials();
  // Pieces that play at the current level
  template <class F> void ForFollowers(F&& call) {
    for (int i = 0; i < m_subEffectHubs.Count(); ++i) {
      const Ptr<VFXEffectHub> piece = m_subEffectHubs[i];
      if (CheckLOD(piece)) call(*piece);
    }
  }

  bool m_paused = false, m_wasAlwaysUpdate = true;
  int32_t m_lastSign = 1;
  float m_timeScale = 1, m_lifeTime = -1, m_effectPlayedTime = 0;
  uint32_t m_plays = 0;  // how often it was started
  List<Ptr<Canvas>> m_canvases;
  bool m_hasCanvases = false, m_hasFlippableMats = false;  // they were looked for
  std::vector<FlippableMaterial> m_flippableMats;
  struct LayerCache {
    int32_t layer = -1, order = -1;
    bool isValid = false;
  };
  LayerCache _layerCache;
  DelayActivate m_DelayedActivate;
  DelayDeactivate m_DelayedDeactivate;
};

}  // namespace zarn::Moxa::VFX
