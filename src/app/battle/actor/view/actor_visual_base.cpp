/*
 * Supplies what actor views have in common: a shadow caster made on demand, one lasting effect
 * that belongs to a skin, and helpers that write opacity and light keywords to a material. Derived
 * views call Init and ClenUp from their own versions and pass their materials to the static
 * helpers. The handle of the skin effect is shared between starting and stopping, so at most one
 * is remembered at a time.
 */
#include "app/battle/actor/view/actor_visual_base.h"

#include "app/battle/action/action_logic_group.h"
#include "app/render/animation/material_interpolators.h"
#include "app/render/light/shadow_caster.h"
#include "app/vfx/tinter/material_tinter.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "config/xlsx/misc.h"
#include "config/xlsx/skin_effect.h"
#include "engine/core/format.h"
#include "engine/gfx/renderer.h"

namespace zarn {

void ActorVisualBase::ClenUp() {
  StopSkinPersistenceEffect();
  DelegatedBehaviour::ClenUp();
}

bool ActorVisualBase::CastShadow() const { return ShadowCaster && ShadowCaster->enabled(); }
// The component is added the first time a shadow is wanted and afterwards only switched on or off.
// Asking for no shadow when there is none adds nothing.
void ActorVisualBase::SetCastShadow(bool cast) {
  if (ShadowCaster) ShadowCaster->SetEnabled(cast);
  else if (cast) ShadowCaster = gameObject().AddComponent<zarn::ShadowCaster>();
}

void ActorVisualBase::Init(Ptr<ActionLogicGroup> group) {
  // Ends tints left on this object by an earlier use before the view is set up again.
  for (const auto& tinter : GetComponents<Moxa::VFX::MaterialTinter>()) tinter->CleanUp();
  resName = group->name();
}

void ActorVisualBase::PlaySkinPersistenceEffect(const SkinReplaceInfo& skin) {
  // Comes before the checks, so changing to a skin without an effect still ends the old one.
  StopSkinPersistenceEffect();
  const auto service = Moxa::VFX::VFXManager::Instance();
  if (skin.SkinName.empty() || !skin.EnableSkinEffect || !service) return;
  const auto effects = Xlsx::Misc().First().SkinEffect().SkinToEffect();
  // Actor 12 with the skin "red" is looked up as "12-red".
  const std::string key = Format("{0}-{1}", skin.ActorId, skin.SkinName);
  for (const auto& [name, effect] : effects) {
    if (name != key) continue;
    _skinPersistenceEffect = service->PlayEffectSimple(effect, {}, {}, {1, 1, 1}, &transform(), false, true, "",
                                                       LayerHelper::ESortingLayer::MidActor, 0, 0, 1);
  }
}

void ActorVisualBase::StopSkinPersistenceEffect() {
  if (_skinPersistenceEffect) _skinPersistenceEffect->Stop(true, false, true);
  _skinPersistenceEffect = nullptr;
}

void ActorVisualBase::SetSkin(int32_t actorId, const std::string& skin) {
  SetSkin(SkinReplaceInfo::ResolveFrom(skin, actorId, nullptr));
}

bool ActorVisualBase::SetMaterialAlphaScale(Ptr<Material> material, float alpha) {
  if (!material) return false;
  constexpr const char* name = "_AlphaScale";
  // What fades right now goes back to the new value.
  using Fade = Moxa::VFXInterpolator::MaterialFloatInterpolator;
  auto* counter = Fade::TryGetReferenceCounter(material->InstanceId(), name);
  if (counter != nullptr) counter->referenceValue = alpha;
  // While a fade is active, only its reference value changes and the material is left to the fade;
  // writing here as well would make the opacity jump. The result is true in both cases.
  if (counter == nullptr || counter->ActiveInterpolatorCount() == 0) material->SetFloat(name, alpha);
  return true;
}

void ActorVisualBase::SetLitTypeKeywords(Ptr<Material> material, bool unlit, bool sceneLit) {
  const auto setKeyword = [&](const char* keyword, bool isOn) {
    if (isOn) material->EnableKeyword(keyword);
    else material->DisableKeyword(keyword);
  };
  // Both keywords are written each time, so those of the former light type go away. A type that is
  // neither unlit nor scene-lit turns both off.
  setKeyword("_USE_SCENE_LIGHT", sceneLit);
  setKeyword("_UNLIT", unlit);
}

// Reaches only the renderer on this object, through its shared material. ActorVisualSkelda
// overrides it to write to its own copies.
void ActorVisualBase::SetLitType(ActorLitType type) {
  const Ptr<zarn::Renderer> renderer = GetComponent<zarn::Renderer>();
  const Ref<Material> material = renderer ? renderer->sharedMaterial() : nullptr;
  if (material) SetLitTypeKeywords(material, type == ActorLitType::Unlit, type == ActorLitType::Scene);
}

}  // namespace zarn
