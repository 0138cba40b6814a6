/*
 * Starts and stops the effects that an avatar wears. Skin effects pile up in a list of names until
 * they are all stopped together, while tape and screen effect have one data object each, which
 * Replace uses again for the next effect. The name in that object tells what was started last, so
 * it has to be reset together with the handles when the object serves a new actor.
 */
#include "app/scripts/actors/avatar.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/render/line/trail_follow.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/xlsx/avatar_skin_conf.h"
#include "engine/core/format.h"

namespace zarn {

Ref<EffectObjectData> ActorJs_AvatarBase::MakeEffect(const std::string& name) {
  const Ref<EffectObjectData> effect = MakeRef<EffectObjectData>();
  effect->Binding = true;
  effect->BindPos = ActorBindPos::Origin;
  effect->Layer = static_cast<LayerHelper::ESortingLayer>(678496669);
  effect->NameEx.Set(name);
  return effect;
}

// The effects of whoever had this object before are gone with him.
void ActorJs_AvatarBase::OnCreate() {
  ActorJs_base::OnCreate();
  _skinEffects.clear();
  _tapeEffect = _ScreenEffect = nullptr;
  // With the old name left in place, PlayTapeEffect would take the same color for running and
  // start nothing.
  _tapeEffectData->NameEx.Set("");
  _screenEffectData->NameEx.Set("");
}

void ActorJs_AvatarBase::StopAllSkinEffects() {
  for (const std::string& name : _skinEffects) Actor->EffectMgr()->StopEffect(name, true);
  _skinEffects.clear();
}

// Adds to the effects that run already; StopAllSkinEffects has to come first if those should go.
// An unknown skin changes nothing.
void ActorJs_AvatarBase::PlaySkinEffects(int32_t skinId, bool useLast) {
  const AvatarSkinConfRow skin = Xlsx::AvatarSkinConf().Get(static_cast<uint32_t>(skinId));
  if (!skin) return;
  const auto names = skin.Effects();
  for (int i = 0; i < names.Count(); ++i) {
    const std::string name = names[i];
    const Ptr<VFXEffectHub> effect = Actor->EffectMgr()->StartActionEffect(MakeEffect(name));
    const Ptr<TrailFollow> trail = effect ? effect->gameObject().GetComponentInChildren<TrailFollow>() : nullptr;
    if (trail) trail->UseLast = useLast;
    // Noted even when no effect came of it; the list is what StopAllSkinEffects goes by.
    _skinEffects.push_back(name);
  }
}

void ActorJs_AvatarBase::PlayTapeEffect(int32_t colorId) {
  const std::string name = Format("Role/Avatar/{0}_tapelights_{1}", Actor->BaseID(), colorId);
  // The same color again leaves the effect running undisturbed. Base 12 with color 3 gives
  // "Role/Avatar/12_tapelights_3".
  if (name != _tapeEffectData->NameEx.ConstValue) Replace(_tapeEffect, *_tapeEffectData, name);
}

void ActorJs_AvatarBase::PlayScreenEffect(int32_t) {
  // No name is compared here, so each call starts the effect afresh.
  Replace(_ScreenEffect, *_screenEffectData, "Role/Avatar/incomingcall_005");
}

void ActorJs_AvatarBase::Replace(PlayingEffect& running, EffectObjectData& effect, const std::string& name) {
  // Has to come before the new name is set, because the old effect is stopped by the name that
  // still stands in the data.
  if (running) Actor->EffectMgr()->StopEffect(effect.NameEx.ConstValue, false);
  effect.NameEx.Set(name);
  running = Actor->EffectMgr()->StartActionEffect(Ref<EffectObjectData>(&effect));
}

}  // namespace zarn
