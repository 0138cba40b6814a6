/*
 * Plays clips whose frames are a mesh and a texture number. A new time goes to the state, which
 * wraps or clamps it; Show then takes the frame for that time, puts its mesh in the filter and
 * keeps it in _curFrame. OnWillRender uses the texture number of that frame to pick from the main,
 * extra and extra2 families. Families are looked up by the role name that InitRenderer takes from
 * the group's clips, so it has to run before a skin is set.
 */
#include "app/battle/actor/view/palette_frame_visual.h"

#include <algorithm>
#include <cmath>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_resource_manager.h"

namespace zarn {

// ---- The state of a clip

void PaletteFrameVisual::AnimationState::SetTime(float time) {
  if (!CurAnimation) return;
  const float duration = CurAnimation->Duration();
  // For a clip of 2 seconds, 5 becomes 1 when looped and 2 when not. A looped clip of no length is
  // clamped to 0, since fmod by 0 gives no number.
  _time = IsLoop && duration > 0 ? std::fmod(time, duration) : std::clamp(time, 0.0f, duration);
  // fmod keeps the sign: -0.5 in a looped clip of 2 seconds stays -0.5 and becomes 1.5 here.
  if (_time < 0) _time += duration;
}

float PaletteFrameVisual::AnimationState::NormalizedTime() const {
  const float duration = CurAnimation ? CurAnimation->Duration() : 0;
  return duration == 0 ? 0 : _time / duration;
}

void PaletteFrameVisual::AnimationState::SetNormalizedTime(float part) {
  // Only the fraction counts: 1.25 goes to a quarter of the clip, and 1 to its start. A part of
  // -0.25 ends at three quarters when looped and at the start when not.
  if (CurAnimation) SetTime((part - std::trunc(part)) * CurAnimation->Duration());
}

int32_t PaletteFrameVisual::AnimationState::CurrentFrame() const {
  if (!CurAnimation) return -1;
  // A clip that is not looped can stand at its very end, where the product may lie past the last
  // frame. With 10 frames the result stays within 0 to 9, and with none it is 0.
  return std::clamp(static_cast<int32_t>(_time * PaletteAnimation::FrameRate), 0,
                    std::max(0, CurAnimation->TotalFrameCount - 1));
}

void PaletteFrameVisual::AnimationState::SetAnim(Ptr<PaletteAnimation> animation) {
  CurAnimation = animation;
  _time = 0;
}

// ---- Clips

void PaletteFrameVisual::Show(float time) {
  // Without a clip the last mesh stays in the filter; taking it away is left to Clear.
  if (!State.CurAnimation) return;
  State.SetTime(time);
  _curFrame = State.CurAnimation->GetFrame(State.CurrentFrame());
  if (_meshFilter) _meshFilter->sharedMesh = _curFrame.mesh;
}

void PaletteFrameVisual::SetCurrentAnimation(const std::string& name, std::optional<bool> loop) {
  // Without a loop argument the setting of the clip before carries over.
  SetCurrentAnimation(ActorResourceManager::Instance()->GetAnimation(name), loop.value_or(State.IsLoop));
}

void PaletteFrameVisual::SetCurrentAnimation(Ptr<PaletteAnimation> animation, bool loop) {
  State.IsLoop = loop;
  State.SetAnim(animation);
  // Shows the first frame right away instead of waiting for the next update.
  UpdateAnimation(0);
}

float PaletteFrameVisual::GetCurrentAnimationDuration() const {
  return State.CurAnimation ? State.CurAnimation->Duration() : -1;
}

float PaletteFrameVisual::GetAnimationDuration(const std::string& name) const {
  const Ptr<PaletteAnimation> animation = ActorResourceManager::Instance()->GetAnimation(name);
  return animation ? animation->Duration() : -1;
}

// ---- Looks

void PaletteFrameVisual::Init(Ptr<ActionLogicGroup> group) {
  ActorVisualBase::Init(group);
  InitRenderer(group);
  Clear();  // of whoever had this view before: not every actor has pictures that replace them
}

void PaletteFrameVisual::Clear() {
  State.SetAnim(nullptr);
  _curFrame = {};
  if (_meshFilter) _meshFilter->sharedMesh = nullptr;
}

// All clips of a role share its material: that of the first one counts.
void PaletteFrameVisual::InitRenderer(Ptr<ActionLogicGroup> group) {
  if (!_meshRenderer) _meshRenderer = GetComponent<MeshRenderer>();
  if (!_meshFilter) _meshFilter = GetComponent<MeshFilter>();
  for (const Ref<GameActionLogic>& action : group->Actions()) {
    // Passes over actions that are disabled or name no clip; the search goes on until a clip with
    // a material turns up.
    if (!action->Enable || action->Animate.empty()) continue;
    const Ptr<PaletteAnimation> animation = ActorResourceManager::Instance()->GetAnimation(action->Animate);
    if (!animation || !animation->Context.material) continue;
    _animationRoleName = animation->Context.AnimationRoleName;
    TakeMaterial(animation->Context.material);
    break;
  }
  // Assigned even when nothing is found, so that no extra textures of an earlier role remain.
  SetTextureFamily(ExtraTextures, "Extra");
  if (const Ref<Material> material = OwnMaterial()) {
    ActorResourceManager::Instance()->ApplyTextureScale(material, _animationRoleName);
  }
  transform().SetLocalScale({1, 1, 1});
}

void PaletteFrameVisual::TakeMaterial(const Ref<Material>& source) {
  if (!_meshRenderer) return;
  const Ref<Material> present = OwnMaterial();
  // A renderer without a material gets a copy, so that colours and textures set later do not reach
  // the material of the clip.
  if (!present) return _meshRenderer->SetSharedMaterial(MakeRef<Material>(*source));
  // From then on the copy is overwritten in place and the renderer keeps the same object. The
  // shader is carried over by a step of its own.
  present->CopyPropertiesFrom(*source);
  present->shader = source->shader;
}

Ptr<PaletteTextureFamily> PaletteFrameVisual::FindFamily(const std::string& name) const {
  return ActorResourceManager::Instance()->LoadTextureFamily(_animationRoleName, name);
}

bool PaletteFrameVisual::TrySetTextureFamily(Ptr<PaletteTextureFamily>& family, const std::string& name) {
  const Ptr<PaletteTextureFamily> found = FindFamily(name);
  if (found) family = found;
  return static_cast<bool>(found);
}

void PaletteFrameVisual::SetSkin(const SkinReplaceInfo& skin) {
  PlaySkinPersistenceEffect(skin);
  _skin = skin.SkinName.empty() ? DEFAULT_SKIN : skin.SkinName;
  const bool isDigit = _skin.size() == 1 && std::isdigit(static_cast<unsigned char>(_skin[0]));
  // Family names have two digits: skin "3" looks for "03", while "12" stays as it is. _skin keeps
  // the short form, which Skin() returns.
  const std::string familyName = isDigit ? "0" + _skin : _skin;
  SetTextureFamily(MainTextrues, familyName);
  // Skin "3" tries "Extra2_03" first, then the "Extra2" that skins share. If that is missing too,
  // the family becomes null.
  if (!TrySetTextureFamily(Extra2Textures, "Extra2_" + familyName)) SetTextureFamily(Extra2Textures, "Extra2");
  const Ref<Material> material = OwnMaterial();
  // Without a retainer only the colours are applied; an override that also has textures logs an
  // error for them.
  if (skin.MaterialOverride && material) skin.MaterialOverride->Apply(material, nullptr);
}

void PaletteFrameVisual::WarmupTextureGroup(const std::string& groupName) {
  if (!ExtraTextures) return;
  const PaletteTextureFamily::GroupRange range = ExtraTextures->FindGroup(groupName);
  if (!range.IsValide()) return;
  // The range found in the extra family is used for all three, which therefore have to number
  // their textures alike. OnWillRender relies on the same when it takes one index for all.
  for (const auto& family : {ExtraTextures, Extra2Textures, MainTextrues}) {
    if (family) family->WarmUpTextureGroup(range);
  }
}

void PaletteFrameVisual::OnWillRender() {
  const Ref<Material> material = OwnMaterial();
  if (!material) return;
  const auto set = [&](const char* property, const Ptr<PaletteTextureFamily>& family) {
    // A missing family sets the property to null, so that no texture of an earlier look is left in
    // the material.
    material->SetTexture(property, family ? (*family)[_curFrame.textureIdx] : nullptr);
  };
  set("_MainTex", MainTextrues);
  set("_Extra", ExtraTextures);
  set("_Extra2", Extra2Textures);
}

bool PaletteFrameVisual::SetOutlineColor(Color color) {
  const Ref<Material> material = OwnMaterial();
  if (material) material->SetColor("_OutlineColor", color);
  return static_cast<bool>(material);
}

bool PaletteFrameVisual::SetSortingOrder(int32_t layer, int32_t order) {
  if (!_meshRenderer) return false;
  _meshRenderer->sortingLayerID = layer;
  _meshRenderer->sortingOrder = order;
  return true;
}

// Both numbers are 0 when the result is false, so the caller never reads unset values.
bool PaletteFrameVisual::GetSortingOrder(int32_t& layer, int32_t& order) const {
  layer = _meshRenderer ? _meshRenderer->sortingLayerID : 0;
  order = _meshRenderer ? _meshRenderer->sortingOrder : 0;
  return static_cast<bool>(_meshRenderer);
}

bool PaletteFrameVisual::SetRendererVisible(bool visible) {
  if (!_meshRenderer) return false;
  if (_meshRenderer->enabled() != visible) _meshRenderer->SetEnabled(visible);
  return true;
}

void PaletteFrameVisual::ResetPosition() { transform().SetLocalPosition({}); }

void PaletteFrameVisual::OnDestroy() {
  // Mesh, material and families are let go before the base class ends its part.
  Clear();
  if (_meshRenderer) _meshRenderer->SetSharedMaterial(nullptr);
  MainTextrues = ExtraTextures = Extra2Textures = nullptr;
  ActorVisualBase::OnDestroy();
}

}  // namespace zarn
