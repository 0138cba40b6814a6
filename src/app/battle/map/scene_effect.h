#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/vfx/playing_effect.h"
#include "engine/scene/game_object.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// Plays an effect on its object while that is active.
class SceneEffect : public Component {
 public:
  std::string Res = "Common/xxxx";
  bool AutoStartEffect = true;
  LayerHelper::ESortingLayer EffectLayer = LayerHelper::ESortingLayer::MidEffectFront;
  HIDDEN PlayingEffect EfObj;

  void PlayEffect();
  void SpawnEffect();
  void ClearEffect();

  HIDDEN void OnEnable() override;
  HIDDEN void OnDestroy() override { EfObj = nullptr; }  // it stands on this object, and goes with it
};

}  // namespace zarn
