/*
 * Plays one effect bound to this object and keeps its handle in EfObj. With AutoStartEffect,
 * enabling the component plays it; without, enabling stops the one that is held.
 */
#include "app/battle/map/scene_effect.h"

#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"

namespace zarn {

void SceneEffect::OnEnable() {
  if (!AutoStartEffect) {
    if (EfObj) EfObj->Stop(true);
  } else if (!Res.empty()) {
    PlayEffect();
  }
}

void SceneEffect::PlayEffect() {
  // Starts the held effect over if it is active and Res is unchanged; otherwise it is replaced.
  if (EfObj && EfObj->gameObject().activeSelf() && EfObj->NameCached == Res) return EfObj->Reactivate();
  ClearEffect();
  SpawnEffect();
}

void SceneEffect::SpawnEffect() {
  const auto effects = Moxa::VFX::VFXManager::Instance();
  if (!effects) return;
  EffectPlayParamEx param;
  param.name = Res;
  param.target = &transform();
  param.bind = true;
  param.sortingLayer = EffectLayer;
  EfObj = effects->PlayEffect(param);
}

void SceneEffect::ClearEffect() {
  if (EfObj) EfObj->Stop(true);
  EfObj = nullptr;
}

}  // namespace zarn
