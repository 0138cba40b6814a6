#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/vectors.h"
#include "fixed/delta_time_and_scale.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// The visual effects of an actor: those of its actions and those of its hits.
class ActorEffectMgr : public Object {
 public:
  class ActionFX : public Object {
   public:
    Ptr<VFXEffectHub> FXObj;
    Ref<EffectObjectData> Conf;
    std::string Name;
    bool IsParentedAndBinding = false;
    float LockDir = 0;  // 1 or -1: it doesn't turn with the actor
  };

  Ptr<ActorBase> Owner;
  Ptr<ActorEffectContext> EffectContext;
  List<Ref<ActionFX>> m_actionEffectList, m_hitEffectList;
  bool UseTeamMateFxLod = false;
  bool DisableOutboundsFx = false, DisableOutboundsHitFx = true;  // short ones far off the screen

  explicit ActorEffectMgr(Ptr<ActorBase> owner);
  void RefreshOwnerSettings();

  Ptr<VFXEffectHub> StartEffect(const std::string& name, Vector2 position, Vector2 scale, float rotation,
                                int32_t layer, float lockDir, bool autoOrder,
                                ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  HIDDEN Ptr<VFXEffectHub> StartEffect(const std::string& name, Fp2 position, Fp2 scale, Fp rotation, int32_t layer,
                                       Fp lockDir, bool autoOrder,
                                       ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  Ptr<VFXEffectHub> StartEffectSimple(const std::string& name, Vector2 position,
                                      ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  HIDDEN Ptr<VFXEffectHub> StartEffectSimple(const std::string& name, Fp2 position,
                                             ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  Ptr<VFXEffectHub> StartEffectChangeZ(const std::string& name, Fp2 position, Fp2 scale, Fp rotation, int32_t layer,
                                       Fp z, Fp lockDir);
  Ptr<VFXEffectHub> StartActionEffect(Ref<EffectObjectData> conf);
  Ptr<VFXEffectHub> StartHitEffect(Ref<EffectObjectData> conf, Vector2 hitPos, ActionLogicHitEffectDirType dirType,
                                   Fp attackFace, Ptr<ActorBase> attacker);

  bool TryEffectReplace(std::string& name, Ptr<ActorBase> attacker = {});
  Ptr<VFXEffectHub> FindEffectByName(const std::string& name) const;
  const List<Ptr<VFXEffectHub>>& FindEffectsByName(const std::string& name);  // valid until the next call
  void StopEffect(const std::string& name, bool immediate);
  void StopAll(bool immediate);
  void ExternalStopActionEffect();
  void OnNewActionUpdated(const std::string& oldAction, const std::string& newAction);
  void DoUpdate(DeltaTimeAndScale time);
  void SetRotation(Fp parentDir, Fp degrees);
  void RestartEffectTrails();
  void EffectUnbind(const std::string& name);
  void RestartActiveParticles();
  void ForceStopDelayedDeactivateEffect();
  PROPERTY const List<Ref<ActionFX>>& ActionEffectList() const { return m_actionEffectList; }
};

}  // namespace zarn
