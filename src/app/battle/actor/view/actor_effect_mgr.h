#pragma once

#include <string>

#include "app/battle/values.h"
#include "app/render/vfx_hub_lod.h"
#include "app/vfx/playing_effect.h"
#include "engine/core/list.h"
#include "engine/scene/vectors.h"
#include "fixed/delta_time_and_scale.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// The visual effects of an actor: those of its actions and those of its hits. They come from the pools of the effect
// manager; without one nothing plays. Nothing here reaches the battle's results.
class ActorEffectMgr : public Object {
 public:
  class ActionFX : public Object {
   public:
    HIDDEN PlayingEffect effect;
    Ref<EffectObjectData> Conf;
    std::string Name;  // as it was replaced
    bool IsParentedAndBinding = false;
    float LockDir = 0;  // 1 or -1: it doesn't turn with the actor

    PROPERTY Ptr<VFXEffectHub> FXObj() const { return effect; }
  };

  // Short effects so far outside the view aren't started.
  static constexpr float s_OutBoundsFxDurationMax = 2, s_OutBoundsFxMarginX = 3, s_OutBoundsFxMarginY = 5;

  Ptr<ActorBase> Owner;
  Ptr<ActorEffectContext> EffectContext;
  List<Ref<ActionFX>> m_actionEffectList, m_hitEffectList;
  bool UseTeamMateFxLod = false;
  bool DisableOutboundsFx = false, DisableOutboundsHitFx = true;  // short ones far off the screen

  explicit ActorEffectMgr(Ptr<ActorBase> owner);
  void RefreshOwnerSettings();

  // Null when there is no such effect, or none is to be seen. Places are in the world, rotations in degrees.
  Ptr<VFXEffectHub> StartEffect(const std::string& name, Vector2 position, Vector2 scale, float rotation, int32_t layer,
                                float lockDir, bool autoOrder, ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  HIDDEN Ptr<VFXEffectHub> StartEffect(const std::string& name, Fp2 position, Fp2 scale, Fp rotation, int32_t layer,
                                       Fp lockDir, bool autoOrder, ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  Ptr<VFXEffectHub> StartEffectSimple(const std::string& name, Vector2 position,
                                      ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  HIDDEN Ptr<VFXEffectHub> StartEffectSimple(const std::string& name, Fp2 position,
                                             ActorHitEffectCheck check = ActorHitEffectCheck::Always);
  Ptr<VFXEffectHub> StartEffectChangeZ(const std::string& name, Fp2 position, Fp2 scale, Fp rotation, int32_t layer, Fp z,
                                       Fp lockDir);
  Ptr<VFXEffectHub> StartActionEffect(Ref<EffectObjectData> conf);
  Ptr<VFXEffectHub> StartHitEffect(Ref<EffectObjectData> conf, Vector2 hitPos, ActionLogicHitEffectDirType dirType,
                                   Fp attackFace, Ptr<ActorBase> attacker);

  bool TryEffectReplace(std::string& name, Ptr<ActorBase> attacker = {}) const;
  Ptr<VFXEffectHub> FindEffectByName(const std::string& name) const;
  const List<Ptr<VFXEffectHub>>& FindEffectsByName(const std::string& name);  // valid until the next call
  void StopEffect(const std::string& name, bool immediate);
  void StopAll(bool immediate);
  void ExternalStopActionEffect() { StopActionEffects(true); }
  void OnNewActionUpdated(const std::string& oldAction, const std::string& newAction) {
    StopActionEffects(oldAction != newAction);
  }
  void DoUpdate(DeltaTimeAndScale time);
  void SetRotation(Fp parentDir, Fp degrees);
  void RestartEffectTrails();  // after the actor has jumped elsewhere
  void EffectUnbind(const std::string& name);  // it stays behind in the scene
  void RestartActiveParticles();
  void ForceStopDelayedDeactivateEffect();  // what still fades
  PROPERTY const List<Ref<ActionFX>>& ActionEffectList() const { return m_actionEffectList; }

 private:
  struct Look;

  static Ptr<Moxa::VFX::VFXManager> Service();  // null without a battle, or without effects
  Ptr<VFXEffectHub> Play(const std::string& name, const Look& look, VFXHubLOD lod) const;
  Ptr<VFXEffectHub> createVisualEffect(const std::string& name, EffectObjectData& conf, Vector2 place, float dir,
                                       LayerHelper::ESortingLayer layer, VFXHubLOD lod) const;
  bool IsForOthersOnly(const EffectObjectData& conf) const;
  bool checkSkipOutbounds(const std::string& name, Vector2 place) const;
  bool checkHitFxCdForSingleTarget() const;
  void LearnLifetime(const std::string& name, const Ptr<VFXEffectHub>& effect) const;

  void Remember(List<Ref<ActionFX>>& list, const Ptr<VFXEffectHub>& effect, const std::string& name,
                const Ref<EffectObjectData>& conf, bool isBound, float lockDir) const;
  int FindRecord(const List<Ref<ActionFX>>& list, std::string name, Ptr<ActorBase> attacker = {}) const;
  void StopActionEffects(bool isOtherAction);
};

}  // namespace zarn
