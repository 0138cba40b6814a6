#pragma once

#include <memory>
#include <string>

#include "app/render/vfx_hub_lod.h"
#include "app/vfx/effect_group.h"
#include "app/vfx/layer_info.h"
#include "config/xlsx/effect_limiter_conf.h"
#include "engine/core/delegate.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::VFX {

// Plays all effects, by their names. Each has a pool of instances.
class VFXManager : public Core::SingletonBehaviour<VFXManager> {
 public:
  static constexpr VFXHubLOD byName = static_cast<VFXHubLOD>(-1);  // the settings choose, by the effect's kind

  // What one effect may cost.
  class EffectLimiter : public Object {
   public:
    EffectLimiterConfRow Conf;
    List<float> AliveEffect;  // seconds that each of its instances has left
    VFXHubLOD EffectLod = VFXHubLOD::Max;

    PROPERTY uint32_t MaxCount() const;
    PROPERTY float OverloadProbability() const;
  };

  // Between the placing of each effect and its start
  UNSAVED Delegate<void(Ptr<VFXEffectHub>, LayerInfo, int32_t face, float rotation)> OnPostProcessEffect;
  Ptr<Transform> m_recycleRoot;  // of instances that wait
  std::string m_effectPath;      // before each name
  UNSAVED OrderedMap<std::string, Ref<EffectLimiter>, TextHashIgnoreCase, TextEqualIgnoreCase> EffectLimiters;
  static inline float HitEffectCd = 0;
  // Kept for scripts
  UNSAVED bool PlayLowResolutionlowMovie = false, EnableEffect = true, IsCinemaEditorMode = false;

  // Groups. One whose template is missing stays and gives nothing, so that each miss is told once.
  Ref<EffectGroup> AcquireEffectGroup(const std::string& name, bool autoCreate = true);
  bool HasEffectGroup(const std::string& name) const;
  Ptr<VFXEffectHub> PrepareEffect(const std::string& name);  // not started
  void AppendGroup(const OrderedMap<std::string, Ptr<GameObject>>& templates);
  HIDDEN Task<> PreloadEffectAsync(std::string name, OrderedMap<std::string, Ptr<GameObject>>& templates,
                                   Ptr<Object> retainer);

  // Playing. Null when there is no such effect, or none is to be seen
  virtual Ptr<VFXEffectHub> PlayEffect(const EffectPlayParam& param, float timeScale = 1, float delay = 0,
                                       VFXHubLOD lod = byName);
  void PlayEffect(Ptr<VFXEffectHub> hub, const EffectPlayParam& param, float timeScale = 1, VFXHubLOD lod = byName);
  Ptr<VFXEffectHub> PlayEffectSimple(const std::string& name, Vector3 localPosition, Vector3 localRotation,
                                     Vector3 localScale, Ptr<Transform> target, bool bind, bool dontStop,
                                     const std::string& tag, LayerHelper::ESortingLayer sortingLayer, int32_t orderInLayer,
                                     int32_t face, float timeScale);
  void PlayEffectSimple(Ptr<VFXEffectHub> hub, Vector3 localPosition, Vector3 localRotation, Vector3 localScale,
                        Ptr<Transform> target, bool bind, bool dontStop, const std::string& tag,
                        LayerHelper::ESortingLayer sortingLayer, int32_t orderInLayer, int32_t face, float timeScale);

  bool StopEffect(Ptr<VFXEffectHub> hub, bool immediate = false, bool destroyOnlyEnd = false);  // always false
  void PauseEffect(Ptr<VFXEffectHub> hub, bool pause);
  void SetEffectTimeScale(float scale, const std::string& tag);
  void UnbindEffect(Ptr<VFXEffectHub> hub);
  bool RecycleFromGroup(Ptr<VFXEffectHub> hub);
  bool DestroyFromGroup(Ptr<VFXEffectHub> hub);
  void ForceStopRecycles();  // what still plays in the pools
  void StopEffectsIn(const Ptr<zarn::Scene>& scene);  // by their targets

  // How much is shown
  VFXHubLOD GetLOD(const std::string& path) const;
  VFXHubLOD GetLOD(Ptr<VFXEffectHub> hub) const;
  static bool IsHitEffect(const std::string& path);
  void GetLODForTeammate(const std::string& path, VFXHubLOD& lod, bool& hide) const;
  void AddLimiter(const std::string& effectName);
  bool CheckGroupLimiter(const std::string& effectName);
  bool CheckAllLimiterCount() const;
  HIDDEN void MakeRoomInGroup(const std::string& effectName);  // where there are too many of it, the oldest goes

  PROPERTY const OrderedMap<std::string, Ref<EffectGroup>>& Groups() const { return m_groups; }
  PROPERTY Ptr<Transform> RecycleRoot() const { return m_recycleRoot; }
  void ReleaseCache() override;

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  void Update() override;
  bool IsOutOfSight(const EffectPlayParam& param, VFXEffectHub& hub) const;

  OrderedMap<std::string, Ref<EffectGroup>> m_groups;
  std::shared_ptr<void> tweens;  // of all effects: they move after everything else in a frame
  uint32_t limiterRnd = 0x71CA4AD8;
  int32_t m_lastUpdateFxCountCached = 0;  // limited effects that are alive
};

}  // namespace zarn::Moxa::VFX
