#pragma once

#include "app/battle/actor/actor_hooks.h"
#include "app/battle/core/battle_hooks.h"
#include "math/support/pvp_define.h"

namespace zarn {

inline Vector3 InScene(Fp2 position) {
  const Vector2 seen = PvpDefine::GetVec2Safe(position);
  return {seen.x, seen.y, 0};
}

// Effects that a module has started. They may have ended by themselves.
inline bool IsPlaying(const Ptr<VFXEffectHub>& effect) { return effect && Ask(actorHooks.isPlaying, *effect); }

inline void StopAndForget(Ptr<VFXEffectHub>& effect, bool immediate) {
  if (IsPlaying(effect)) Ask(battleHooks.stopEffect, effect, immediate);
  effect = nullptr;
}

inline Ptr<Transform> TransformOf(const Ptr<VFXEffectHub>& effect) {
  return effect ? Ask(actorHooks.getEffectTransform, *effect) : nullptr;
}

}  // namespace zarn
