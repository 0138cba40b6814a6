#pragma once

#include "app/battle/action/items/effect_items.h"
#include "app/battle/scripts/actor_js_base.h"
#include "app/vfx/playing_effect.h"
#include "engine/core/list.h"

namespace zarn {

// The players' avatars in the waiting room, and the effects that they wear.
class ActorJs_AvatarBase : public ActorJs_base {
 public:
  List<std::string> _skinEffects;  // that run
  Ref<EffectObjectData> _tapeEffectData = MakeEffect(""), _screenEffectData = MakeEffect("");
  HIDDEN PlayingEffect _tapeEffect, _ScreenEffect;

  void StopAllSkinEffects();
  void PlaySkinEffects(int32_t skinId, bool useLast);
  void PlayTapeEffect(int32_t colorId);
  void PlayScreenEffect(int32_t skinId);
  void OnCreate() override;

 private:
  static Ref<EffectObjectData> MakeEffect(const std::string& name);
  void Replace(PlayingEffect& running, EffectObjectData& effect, const std::string& name);
};

}  // namespace zarn
