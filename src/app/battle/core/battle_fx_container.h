#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/vfx/layer_info.h"
#include "app/vfx/playing_effect.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

// The effects of the scene, which belong to no actor, stand below it.
class BattleFxContainer : public Moxa::Core::DelegatedBehaviour {
 public:
  // Null when none is played. Rotation in degrees; a lifetime of 0 is the effect's own.
  Ptr<VFXEffectHub> StartSceneEffect(const std::string& res, Vector2 pos, Vector2 scale, float rotate,
                                     float lifeTimeOverride);
  void StopAll(bool immediate);
  void RefEffect(Ptr<VFXEffectHub> effect);  // from now on it is one of these
  void ShowSelfBehitFX(Ptr<BattleBase> owner);
  HIDDEN static void ShowHurt(ActorBase& actor);  // the same for whoever is played at this device
  void OnUpdate(float) {}

 private:
  void Flash(Vector2 place);

  EffectPlayParamEx m_SelfPlayerBehitParam, m_HitFxParamEx;
  PlayingEffect m_SelfPlayerBehitVFX;
};

}  // namespace zarn
