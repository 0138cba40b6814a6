#include "app/battle/map/scene_effect.h"

#include "app/battle/core/battle_hooks.h"

namespace zarn {

void SceneEffect::OnEnable() {
  if (!AutoStartEffect) {
    if (EfObj) Ask(battleHooks.stopEffect, EfObj, true);
  } else if (!Res.empty()) {
    PlayEffect();
  }
}

void SceneEffect::PlayEffect() {
  if (EfObj && Ask(battleHooks.reactivateEffect, EfObj, Res)) return;
  ClearEffect();
  SpawnEffect();
}

void SceneEffect::SpawnEffect() { EfObj = Ask(battleHooks.bindEffect, gameObject(), Res, EffectLayer); }

void SceneEffect::ClearEffect() {
  if (EfObj) Ask(battleHooks.stopEffect, EfObj, true);
  EfObj = nullptr;
}

}  // namespace zarn
