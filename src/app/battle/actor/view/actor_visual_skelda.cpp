/*
 * Prepares a skeleton for an actor and controls its look. Init takes the skeleton data from the
 * action group and gives the view its own copies of the materials, on which opacity, light,
 * outline, skin colours and textures then work. Where the data's configuration asks for it, a
 * separator draws the skeleton in several parts, and sorting, visibility and shadows are passed on
 * to these. On each render of the separator, the followers of slots learn the layer of the part
 * that shows their slot. Textures loaded on the way are held by two retainers, which ClenUp
 * releases.
 */
#include "app/battle/actor/view/actor_visual_skelda.h"

#include <algorithm>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/view/skeleton_look.h"
#include "app/render/light/shadow_caster.h"
#include "app/render/ribbon/skeleton_ribbon.h"
#include "app/render/ribbon/skeleton_ribbon_config.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

// How a skeleton is set up and looks. What it does stands in actor_visual_skelda_animation.cpp.

namespace zarn {

using Moxa::Asset::AssetHelper;

Ptr<Skeleton> ActorVisualSkelda::Bones() const { return SkeletonAnim ? SkeletonAnim->skeleton() : nullptr; }

void ActorVisualSkelda::Awake() {
  // References that are already set are kept; only missing ones are looked up on this object.
  if (!SkeletonAnim) SkeletonAnim = GetComponent<SkeletonAnimation>();
  if (!m_meshRenderer) m_meshRenderer = GetComponent<MeshRenderer>();
  if (!SkeletonAnim) return;
  SkeletonAnim->premultipliesColors = false;
  // Just a starting value: InstanciateMaterials decides it again from the skeleton data and the
  // separator.
  SkeletonAnim->singleSubmesh = true;
  SkeletonAnim->updateWhenInvisible = DEFAULT_UPDATE_MODE;
  SkeletonAnim->loop = false;
  SkeletonAnim->SetEnabled(false);
}

void ActorVisualSkelda::ClenUp() {
  ActorVisualBase::ClenUp();
  FollowData.clear();
  layerTrackers.clear();
  if (Separator) Separator->onRender = nullptr;
  AssetHelper::ReleaseRetainer(ownTextures);
  AssetHelper::ReleaseRetainer(_skinTextureRetainer);
  if (SkeletonAnim) SkeletonAnim->customMaterials.clear();
}

void ActorVisualSkelda::Init(Ptr<ActionLogicGroup> group) {
  if (!group || !SkeletonAnim) return;
  ActorVisualBase::Init(group);
  // Requests to keep the skeleton updated off the screen belonged to the previous use and must not
  // outlast it.
  _updateModeSettings.clear();
  if (group->AutoRestoreToDefaultPose) m_changeEmptyAction = true;
  const Ref<SkeletonData> data(group->SkeletonDataAsset());
  if (SkeletonAnim->skeletonData != data) {
    SkeletonAnim->skeletonData = data;
    // Without data nothing can be built. MainMaterial and the other users of the copies cope with
    // an empty list.
    if (!data) return;
    // The order matters: InitSeparator decides isSeparated, InstanciateMaterials derives
    // singleSubmesh from it, and Initialize then builds the skeleton with both settled.
    InitSeparator();
    InstanciateMaterials();
    SkeletonAnim->Initialize(true);
    if (Separator) Separator->SetEnabled(isSeparated);
    InitRibbons();
  } else {
    // The same skeleton keeps its separator and ribbons, but gets new material copies, so colours,
    // textures and opacity from the last use are gone.
    InstanciateMaterials();
    SkeletonAnim->Initialize(false);
    SkeletonAnim->ClearState();
    // A reused skeleton asks for full updates until its first one is done, as the default mode
    // would advance only the animation status off the screen.
    _firstUpdate = OverwriteUpdateMode(SkeletonUpdateMode::FullUpdate);
  }
  transform().SetLocalPosition({});
  RefreshUpdateMode();
  StaggerUpdates();
}

void ActorVisualSkelda::InitSeparator() {
  _extConfig = nullptr;
  for (const Ref<DataAsset>& modifier : SkeletonAnim->skeletonData->modifiers) {
    // The first configuration among the modifiers wins; later ones are ignored.
    if (!_extConfig) _extConfig = Ref<SkeletonExtConfig>(Cast<SkeletonExtConfig>(modifier));
  }
  isSeparated = _extConfig && _extConfig->SeparatorEnabled && !_extConfig->SeparatorSlotNames.empty();
  SkeletonAnim->separatorSlotNames = isSeparated ? _extConfig->SeparatorSlotNames : List<std::string>();
  if (isSeparated && !Separator) {
    Separator = gameObject().GetOrAddComponent<SkeletonRenderSeparator>();
    Separator->SetEnabled(false);
  }
  if (!Separator) return;
  Separator->onRender = {this, &ActorVisualSkelda::OnHandleRender};
  // Two separator slots cut the skeleton into three parts, so renderers are added until there is
  // one more than there are slots. Surplus ones from a former skeleton stay in the list.
  if (!isSeparated) Separator->SetEnabled(false);
  else
    while (Separator->partsRenderers.size() <= SkeletonAnim->separatorSlotNames.size()) Separator->AddPartsRenderer();
}

void ActorVisualSkelda::InitRibbons() {
  Ptr<SkeletonRibbonConfig> config;
  if (!ActorResourceManager::Instance()->TryLoadRibbonConfig(SkeletonAnim->skeletonData, config)) {
    // A ribbon from the previous skeleton is only disabled, ready for a later one that has a
    // configuration.
    if (const auto ribbon = GetComponent<SkeletonRibbon>()) ribbon->SetEnabled(false);
    return;
  }
  const auto ribbon = gameObject().GetOrAddComponent<SkeletonRibbon>();
  ribbon->Config = Ref<SkeletonRibbonConfig>(config);
  ribbon->SetEnabled(true);
  ribbon->RefreshAllBones();
}

// ---- Materials. Each view has its own.

void ActorVisualSkelda::InstanciateMaterials() {
  const Ref<SkeletonData>& data = SkeletonAnim->skeletonData;
  if (!data) return;
  const auto resources = ActorResourceManager::Instance();
  List<SkeletonMaterial>& materials = SkeletonAnim->customMaterials;
  // std::exchange empties the list and hands over the old entries, so the former copies go back to
  // the resource manager before new ones are made.
  for (const SkeletonMaterial& old : std::exchange(materials, {})) resources->ReleaseSkeldaMaterial(old.replacement);
  for (const Ref<SkeletonAtlas>& atlas : data->atlases) {
    if (!atlas) continue;
    for (const Ref<Material>& source : atlas->materials) {
      // A material that several atlases or pages share gets one copy, which keeps the pairs of
      // original and replacement unique.
      const bool isKnown = std::ranges::any_of(materials, [&](const SkeletonMaterial& m) { return m.original == source; });
      if (source && !isKnown) materials.push_back({source, resources->CreateSkeldaMaterial(source)});
    }
  }
  // One submesh is enough only if no blend mode needs its own material and no separator has to cut
  // the mesh.
  SkeletonAnim->singleSubmesh = !data->requiresBlendModeMaterials() && !isSeparated;
  // Logged, but the set-up goes on. Whatever uses MainMaterial, such as the outline, then reaches
  // only the first copy.
  if (data->atlases.size() > 1) {
    Moxa::Debug::LogTool::LogError("Skelda", "目前特效系统不支持Skelda多Atlas，请联系美术或程序同学");
  }
}

// Visits the view's own replacements, never the originals, which other views may be using.
template <class F> void ActorVisualSkelda::ForMaterials(F&& call) const {
  if (!SkeletonAnim) return;
  for (const SkeletonMaterial& material : SkeletonAnim->customMaterials) call(material.replacement);
}

Ref<Material> ActorVisualSkelda::MainMaterial() const {
  const bool hasAny = SkeletonAnim && !SkeletonAnim->customMaterials.empty();
  return hasAny ? SkeletonAnim->customMaterials[0].replacement : nullptr;
}

bool ActorVisualSkelda::SetAlpha(float alpha) {
  bool isSet = false;
  // The |= evaluates its right side each time, so a success with one material doesn't keep the
  // others from being set.
  ForMaterials([&](const Ref<Material>& material) { isSet |= SetMaterialAlphaScale(material, alpha); });
  return isSet;
}

void ActorVisualSkelda::SetLitType(ActorLitType type) {
  ForMaterials([&](const Ref<Material>& material) {
    SetLitTypeKeywords(material, type == ActorLitType::Unlit, type == ActorLitType::Scene);
  });
}

bool ActorVisualSkelda::SetOutlineColor(Color color) {
  const Ref<Material> material = MainMaterial();
  if (!material) return false;
  material->SetShaderPassEnabled("Outline", color.a > 0);
  material->SetColor("_OutlineColor", color);
  return true;
}

// Others may have changed the colour.
void ActorVisualSkelda::OnWillRender() {
  const Ref<Material> material = MainMaterial();
  if (!material) return;
  // The pass follows the colour's present alpha. The limit is a little stricter than in
  // SetOutlineColor: an alpha of 0.0005 turns the pass on there and off again here.
  const bool hasOutline = material->GetColor("_OutlineColor").a >= 0.001f;
  if (material->GetShaderPassEnabled("Outline") != hasOutline) material->SetShaderPassEnabled("Outline", hasOutline);
}

// ---- Skins

std::string ActorVisualSkelda::Skin() const {
  // After SetMixSkin this is "Mix-Skin", not one of the names that were mixed.
  const Ref<SkeletonSkin> skin = Bones() ? Bones()->skin() : nullptr;
  return skin ? skin->name : "";
}

void ActorVisualSkelda::SetSkin(const SkinReplaceInfo& skin) {
  PlaySkinPersistenceEffect(skin);
  const Ptr<Skeleton> skeleton = Bones();
  if (!skeleton) return;
  const SkeletonData& data = *skeleton->data();
  // No name means the default skin. A name that the data doesn't know gives null, and the skeleton
  // keeps the skin it has.
  const Ref<SkeletonSkin> wanted = skin.SkinName.empty() ? data.defaultSkin() : data.FindSkin(skin.SkinName);
  if (wanted) skeleton->SetSkin(wanted);
  // Lets go of the textures of the former override, even if the new skin brings none; the retainer
  // is then filled again by Apply.
  AssetHelper::ReleaseRetainer(_skinTextureRetainer);
  if (!skin.MaterialOverride) return;
  ForMaterials([&](const Ref<Material>& material) { skin.MaterialOverride->Apply(material, _skinTextureRetainer); });
}

void ActorVisualSkelda::SetMixSkin() {
  const Ptr<Skeleton> skeleton = Bones();
  if (!skeleton) return;
  // Mixed into a new skin, so that those in the skeleton data, which other views may use, stay
  // unchanged. Unknown names are left out.
  const auto mixed = MakeRef<SkeletonSkin>("Mix-Skin");
  for (const std::string& name : MixSkins) {
    if (const Ref<SkeletonSkin> skin = skeleton->data()->FindSkin(name)) mixed->AddSkin(*skin);
  }
  skeleton->SetSkin(mixed);
  // Slots keep their old attachments when the skin changes; the setup pose makes them take those
  // of the mixed one.
  skeleton->SetSlotsToSetupPose();
}

void ActorVisualSkelda::SetSkinColor(const std::string& property, int32_t colorId) {
  SkeletonLook::SetSkinColor(MainMaterial(), property, colorId);
}

void ActorVisualSkelda::ChangeSkeldaTex(Ptr<Texture> main, Ptr<Texture> extra, Ptr<Texture> extra2, Ptr<Texture> extra3) {
  SkeletonLook::SetTextures(MainMaterial(), main, extra, extra2, extra3);
}

void ActorVisualSkelda::ChangeSkeldaTexture(const std::string& main, const std::string& extra, const std::string& extra2,
                                            const std::string& extra3) {
  // The result is read by position, so it has to hold one entry for each of the four names, in
  // their order.
  const List<Ptr<Texture>> textures = SkeletonLook::LoadTextures({main, extra, extra2, extra3}, ownTextures);
  ChangeSkeldaTex(textures[0], textures[1], textures[2], textures[3]);
}

void ActorVisualSkelda::ChangeSkeldaMainTexture(const std::string& main) {
  const Ptr<Texture> texture = SkeletonLook::LoadTextures({main}, ownTextures)[0];
  // If the texture can't be loaded, the material keeps the one it has.
  if (const Ref<Material> material = texture ? MainMaterial() : nullptr) material->SetMainTexture(Ref<Texture>(texture));
}

void ActorVisualSkelda::ChangeSkeldaTextureAsync(std::string main, std::string extra, std::string extra2, std::string extra3,
                                                 Delegate<void()> onFinish) {
  // Returns at once, and nobody awaits the task. The names are moved into it, since the caller's
  // strings may be gone before loading ends.
  LoadTextures({std::move(main), std::move(extra), std::move(extra2), std::move(extra3)}, std::move(onFinish)).Forget();
}

Task<> ActorVisualSkelda::LoadTextures(List<std::string> names, Delegate<void()> onFinish) {
  const Ptr<ActorVisualSkelda> self = this;
  const List<Ptr<Texture>> textures = co_await SkeletonLook::LoadTexturesAsync(std::move(names), ownTextures, self);
  // The view may have been destroyed during the wait. Then nothing is changed and onFinish isn't
  // called. From here on, self is used in place of this.
  if (!self) co_return;
  self->ChangeSkeldaTex(textures[0], textures[1], textures[2], textures[3]);
  if (onFinish) onFinish();
}

// ---- Its place among what is drawn

bool ActorVisualSkelda::SetSortingOrder(int32_t layer, int32_t order) {
  if (!m_meshRenderer) return false;
  m_meshRenderer->sortingLayerID = layer;
  m_meshRenderer->sortingOrder = order;
  if (!isSeparated || !Separator) return true;
  // The parts lie around it.
  const int32_t step = _extConfig ? _extConfig->SeparatorOrderIncrement : 0;
  const int32_t separators = SkeletonAnim->separatorSlotNames.Count();
  // Bounded on both sides: n separators make n + 1 parts, and renderers beyond these are left as
  // they are.
  for (int32_t i = 0; i <= separators && i < Separator->partsRenderers.Count(); ++i) {
    const Ptr<MeshRenderer>& part = Separator->partsRenderers[i];
    part->sortingLayerID = layer;
    // With order 10, two separators and a step of 5, the parts get 5, 10 and 15. The division
    // drops the remainder, so three separators give 5, 10, 15 and 20. Without a configuration the
    // step is 0 and they share one order.
    part->sortingOrder = order + (i - separators / 2) * step;
  }
  return true;
}

// Without a renderer both results are 0 and the call is false. For a separated skeleton this is
// the order given to SetSortingOrder, not that of a part.
bool ActorVisualSkelda::GetSortingOrder(int32_t& layer, int32_t& order) const {
  layer = m_meshRenderer ? m_meshRenderer->sortingLayerID : 0;
  order = m_meshRenderer ? m_meshRenderer->sortingOrder : 0;
  return static_cast<bool>(m_meshRenderer);
}

bool ActorVisualSkelda::SetRendererVisible(bool visible) {
  if (!m_meshRenderer) return false;
  const auto show = [visible](const Ptr<MeshRenderer>& renderer) {
    if (renderer && renderer->enabled() != visible) renderer->SetEnabled(visible);
  };
  // A separated skeleton is shown by its parts, so only they are switched and the main renderer is
  // left alone.
  if (isSeparated && Separator) std::ranges::for_each(Separator->partsRenderers, show);
  else show(m_meshRenderer);
  return true;
}

void ActorVisualSkelda::SetCastShadow(bool cast) {
  ActorVisualBase::SetCastShadow(cast);
  // Each part is an object with a renderer of its own and so needs its own caster, added only when
  // a shadow is first wanted.
  if (!isSeparated || !Separator) return;
  for (const Ptr<MeshRenderer>& part : Separator->partsRenderers) {
    const Ptr<zarn::ShadowCaster> known = part->GetComponent<zarn::ShadowCaster>();
    if (known) known->SetEnabled(cast);
    else if (cast) part->gameObject().AddComponent<zarn::ShadowCaster>();
  }
}

void ActorVisualSkelda::AddLayerTracker(const std::string& slotName, Ptr<ILayerFollower> follower) {
  const Ptr<SkeletonSlot> slot = Bones() ? Bones()->FindSlot(slotName) : nullptr;
  const auto tracks = [&](const LayerTracker& tracker) { return tracker.Slot == slot; };
  // The first follower of a slot stays: a second one for the same slot, or one for an unknown
  // slot, is dropped without notice.
  if (slot && std::ranges::none_of(layerTrackers, tracks)) layerTrackers.push_back({slot, follower});
}

void ActorVisualSkelda::RemoveLayerTrackers(const std::string& slotName, Ptr<ILayerFollower> follower) {
  const Ptr<SkeletonSlot> slot = Bones() ? Bones()->FindSlot(slotName) : nullptr;
  for (int i = 0; i < layerTrackers.Count(); ++i) {
    // Both slot and follower must match, so nobody can remove another's entry. As a slot is
    // tracked once, the search ends here.
    if (layerTrackers[i].Slot == slot && layerTrackers[i].Follower == follower) return layerTrackers.RemoveAt(i);
  }
}

void ActorVisualSkelda::OnHandleRender(const List<SkeletonSubmesh>& submeshes) {
  if (layerTrackers.empty()) return;
  const List<Ptr<SkeletonSlot>>& order = Bones()->drawOrder();
  // Looked up anew at each render, because an animation can change the drawing order. A slot that
  // isn't in it gets -1.
  for (LayerTracker& tracker : layerTrackers) tracker.idx = order.IndexOf(tracker.Slot);
  // Those whose slot isn't drawn come first and are told nothing.
  std::ranges::stable_sort(layerTrackers, {}, &LayerTracker::idx);
  auto next = std::ranges::find_if(layerTrackers, [](const LayerTracker& tracker) { return tracker.idx >= 0; });
  int32_t part = 0;
  for (int32_t i = 0; i < submeshes.Count() && part < Separator->partsRenderers.Count(); ++i) {
    // A part may span several submeshes; it ends at one that is marked for separation or at the
    // last one.
    const bool endsPart = submeshes[i].forceSeparate || i + 1 == submeshes.Count();
    if (!endsPart) continue;
    const Ptr<MeshRenderer>& shown = Separator->partsRenderers[part++];
    // endSlot is exclusive. If the first part ends at 5 and the second at 10, a tracker at 2 gets
    // the layer of the first and one at 7 that of the second. As the trackers are sorted, next
    // only moves forward and one pass serves all parts.
    for (; next != layerTrackers.end() && next->idx < submeshes[i].endSlot; ++next) {
      if (next->Follower && shown) next->Follower->SetLayer(shown->sortingLayerID, shown->sortingOrder);
    }
  }
}

}  // namespace zarn
