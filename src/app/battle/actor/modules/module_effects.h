#pragma once

#include "app/vfx/playing_effect.h"
#include "app/vfx/vfx_effect_hub.h"
#include "math/support/pvp_define.h"

namespace zarn {

inline Vector3 InScene(Fp2 position) {
  const Vector2 seen = PvpDefine::GetVec2Safe(position);
  return {seen.x, seen.y, 0};
}

// Effects that a module has started. They may have ended by themselves.
inline bool IsPlaying(const Ptr<VFXEffectHub>& effect) { return effect && effect->isActiveAndEnabled(); }

inline void StopAndForget(PlayingEffect& effect, bool immediate) {
  if (IsPlaying(effect)) effect->Stop(immediate);
  effect = nullptr;
}

inline Ptr<Transform> TransformOf(const Ptr<VFXEffectHub>& effect) { return effect ? &effect->transform() : nullptr; }

}  // namespace zarn
