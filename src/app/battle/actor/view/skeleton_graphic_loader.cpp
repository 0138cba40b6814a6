/*
 * Shows a hero's skeleton as a graphic of the user interface. InitHero goes from the hero's config
 * to his action group and its skeleton, and Init sets up the graphic and gives it a copy of an
 * atlas material. Later calls recolour that copy or change the textures of the material shown.
 * Textures loaded by name are held by ownTextures, those of the colour override by skinTextures,
 * and both are released in OnDestroy.
 */
#include "app/battle/actor/view/skeleton_graphic_loader.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/actor/view/material_override.h"
#include "app/battle/actor/view/skeleton_look.h"
#include "config/xlsx.h"
#include "config/xlsx/avatar_offset_scale_config_ui.h"
#include "config/xlsx/hero_config.h"
#include "engine/anim/skeleton/skeleton_graphic.h"
#include "engine/scene/game_object.h"
#include "engine/ui/rect_transform.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

using Moxa::Asset::AssetHelper;
using XlsxReader::ErrType;

namespace {

constexpr uint32_t fallbackHero = 1002;

// Null when the hero's actions have none.
Ptr<SkeletonData> SkeletonOf(const HeroConfigRow& hero) {
  Ptr<ActionLogicGroup> group;
  // The row is tested first, because its LogicRes is read only when there is one.
  if (!hero || !ActorResourceManager::TryGetActionLogicGroup(hero.LogicRes(), group)) return nullptr;
  return group->SkeletonDataAssetRefList.empty() ? nullptr : group->SkeletonDataAssetRefList[0].Load();
}

}  // namespace

void SkeletonGraphicLoader::Awake() {
  if (!targetGraphic) targetGraphic = GetComponent<SkeletonGraphic>();
  // Stays null on an object without a RectTransform, and InitHero then leaves out the placing.
  rectTransform = Cast<RectTransform>(&transform());
}

void SkeletonGraphicLoader::OnDestroy() {
  AssetHelper::ReleaseRetainer(ownTextures);
  AssetHelper::ReleaseRetainer(skinTextures);
}

void SkeletonGraphicLoader::InitHero(int32_t heroId) {
  const auto wanted = static_cast<uint32_t>(heroId);
  // Skeleton and colours follow `shown`, the placing below follows `wanted`. A hero 1234 without a
  // skeleton appears as 1002, but at the offset and scale configured for 1234.
  uint32_t shown = wanted;
  // Silent, since a miss here is expected and answered by the fallback.
  Ptr<SkeletonData> skeleton = SkeletonOf(Xlsx::HeroConfig().Get(wanted, ErrType::Silent));
  if (!skeleton) {
    shown = fallbackHero;
    skeleton = SkeletonOf(Xlsx::HeroConfig().Get(shown));
  }
  if (skeleton) Init(skeleton, ActorResourceManager::GetMaterialOverride(static_cast<int32_t>(shown), ""));
  if (!offsetBasedOnConfiguration || !rectTransform) return;
  const AvatarOffsetScaleConfigUIRow place = Xlsx::AvatarOffsetScaleConfigUI().Get(wanted, ErrType::Silent);
  if (!place) return;
  rectTransform->SetLocalPosition({place.PivotX(), place.PivotY(), 0});
  rectTransform->SetLocalScale(Vector3(1, 1, 1) * place.Scale());
}

void SkeletonGraphicLoader::Init(Ptr<SkeletonData> skeleton, Ptr<MaterialColors> colors) {
  if (!targetGraphic) return;
  SkeletonGraphic& graphic = *targetGraphic;
  graphic.skeletonData = Ref<SkeletonData>(skeleton);
  graphic.loop = true;
  graphic.updateMode = SkeletonUpdateMode::FullUpdate;
  // Comes after the skeleton and the loop flag are set, so that the graphic is set up with them.
  // Advance(0) then poses it without letting time pass.
  graphic.Initialize(true);
  graphic.Advance(0);
  const auto chooseMaterial = [&]() -> Ref<Material> {
    for (const Ref<SkeletonAtlas>& atlas : skeleton->atlases) {
      if (!atlas) continue;
      for (const Ref<Material>& source : atlas->materials) {
        // Takes the first material whose main texture has no custom material in this graphic yet.
        // When there is none, Init stops, and `material` and its colours stay as they were.
        if (source && source->mainTexture() && !graphic.GetCustomMaterial(source->mainTexture())) return source;
      }
    }
    return nullptr;
  };
  const Ref<Material> source = chooseMaterial();
  if (!source) return;
  // A copy, because the atlas belongs to the skeleton data, and colours set here would show
  // wherever else that material is used.
  material = MakeRef<Material>(*source);
  graphic.sharedMaterials = {material};
  graphic.SetCustomMaterial(source->mainTexture(), material);
  // With skinTextures as retainer an override may replace textures too; Apply first releases those
  // of the hero shown before.
  if (colors) colors->Apply(material, skinTextures);
  ActorVisualBase::SetLitTypeKeywords(material, true, false);
}

void SkeletonGraphicLoader::PlayAnimation(const std::string& name, bool loop) {
  // There are no tracks until the graphic is set up, so calls before that do nothing. A name
  // without a motion leaves the present clip playing.
  if (!targetGraphic || !targetGraphic->tracks()) return;
  const Ref<SkeletonMotion> animation = targetGraphic->skeletonData->FindAnimation(name);
  if (animation) targetGraphic->tracks()->SetAnimation(0, animation, loop);
}

void SkeletonGraphicLoader::SetSkinColor(const std::string& property, int32_t colorId) {
  SkeletonLook::SetSkinColor(material, property, colorId);
}

void SkeletonGraphicLoader::ChangeSkeldaTex(Ptr<Texture> main, Ptr<Texture> extra, Ptr<Texture> extra2,
                                            Ptr<Texture> extra3) {
  const Ref<Material> shown = targetGraphic ? targetGraphic->sharedMaterial() : nullptr;
  SkeletonLook::SetTextures(shown, main, extra, extra2, extra3);
}

void SkeletonGraphicLoader::ChangeSkeldaTexture(const std::string& main, const std::string& extra, const std::string& extra2,
                                                const std::string& extra3) {
  // The result is read by position, so the names have to keep the order main, extra, extra2,
  // extra3.
  const List<Ptr<Texture>> textures = SkeletonLook::LoadTextures({main, extra, extra2, extra3}, ownTextures);
  ChangeSkeldaTex(textures[0], textures[1], textures[2], textures[3]);
}

void SkeletonGraphicLoader::ChangeSkeldaTextureAsync(std::string main, std::string extra, std::string extra2,
                                                     std::string extra3, Delegate<void()> onFinish) {
  // The names are taken by value and moved along, since the task can outlive this call. Nobody
  // awaits it; onFinish is how the caller learns of the end.
  LoadTextures({std::move(main), std::move(extra), std::move(extra2), std::move(extra3)}, std::move(onFinish)).Forget();
}

Task<> SkeletonGraphicLoader::LoadTextures(List<std::string> names, Delegate<void()> onFinish) {
  // Taken before the wait, because `this` may be gone when the textures arrive.
  const Ptr<SkeletonGraphicLoader> self = this;
  const List<Ptr<Texture>> textures = co_await SkeletonLook::LoadTexturesAsync(std::move(names), ownTextures, self);
  // If the loader is gone by now, no member is touched and onFinish is not called.
  if (!self) co_return;
  self->ChangeSkeldaTex(textures[0], textures[1], textures[2], textures[3]);
  if (onFinish) onFinish();
}

}  // namespace zarn
