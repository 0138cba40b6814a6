/*
 * Turns a posed skeleton into meshes: Update advances the player, then LateUpdate calls BuildMesh,
 * which splits the skeleton into submeshes and hands them to the object's own renderer or, with an
 * enabled separator, to the renderers of its parts. Both ways lead to DrawPart, which fills the
 * mesh kept for that part's index and sets its materials. Visibility feeds back through
 * FollowVisibility, which picks the update mode when the picture enters or leaves the screen.
 */
#include "engine/anim/skeleton/skeleton_animation.h"

#include <algorithm>

#include "engine/core/frame_time.h"
#include "engine/scene/game_object.h"

namespace zarn {

void SkeletonAnimation::Awake() {
  renderer = gameObject().GetOrAddComponent<MeshRenderer>();
  Initialize(false);
}

void SkeletonAnimation::OnRebuilt() {
  // An empty list gets BuildMesh past its check of the update mode, so the new skeleton is drawn
  // once even while unseen.
  drawn.clear();
  if (renderer) BuildMesh();
}

bool SkeletonAnimation::isVisible() const {
  if (separator && separator->isActiveAndEnabled()) return separator->isVisible();
  return renderer && renderer->isVisible();
}

void SkeletonAnimation::FollowVisibility() {
  const bool isSeen = isVisible();
  // The mode is written just when visibility changes, so one set by hand holds until then.
  if (isSeen == wasVisible) return;
  wasVisible = isSeen;
  updateMode = wasVisible ? SkeletonUpdateMode::FullUpdate : updateWhenInvisible;
}

void SkeletonAnimation::Update() { Advance(FrameTime::deltaTime); }

Ref<Material> SkeletonAnimation::MaterialOf(const SkeletonSubmesh& submesh) const {
  const auto custom = std::ranges::find_if(
      customMaterials, [&](const SkeletonMaterial& material) { return material.original == submesh.material; });
  return custom != customMaterials.end() ? custom->replacement : submesh.material;
}

void SkeletonAnimation::DrawPart(size_t index, MeshRenderer& shown, std::span<const SkeletonSubmesh> part) {
  while (meshes.size() <= index) meshes.push_back(MakeRef<Mesh>("Skeleton"));
  FillSkeletonMesh(*meshes[index], *skeleton(), part, {.premultipliesColors = premultipliesColors});
  shown.gameObject().GetOrAddComponent<MeshFilter>()->sharedMesh = meshes[index];
  shown.sharedMaterials.resize(part.size());
  for (size_t i = 0; i < part.size(); ++i) shown.sharedMaterials[i] = MaterialOf(part[i]);
}

void SkeletonAnimation::BuildMesh() {
  FollowVisibility();
  if (!skeleton() || !renderer) return;
  if (updateMode != SkeletonUpdateMode::FullUpdate && !drawn.empty()) return;
  List<Ptr<SkeletonSlot>> separators;
  for (const std::string& name : separatorSlotNames) {
    if (const Ptr<SkeletonSlot> slot = skeleton()->FindSlot(name)) separators.push_back(slot);
  }
  drawn = SplitSkeleton(*skeleton(), singleSubmesh, separators);
  if (!separator) separator = GetComponent<SkeletonRenderSeparator>();
  if (separator && separator->isActiveAndEnabled()) separator->Draw(*this, drawn);
  else DrawPart(0, *renderer, drawn);
}

Ptr<MeshRenderer> SkeletonRenderSeparator::AddPartsRenderer(int sortingOrderIncrement, std::string name) {
  const Ptr<Renderer> last = partsRenderers.empty() ? GetComponent<Renderer>() : Ptr<Renderer>(partsRenderers.back());
  if (name.empty()) name = "Part" + std::to_string(partsRenderers.size());
  const Ptr<GameObject> part = GameObject::Create(std::move(name), &transform());
  part->layer = gameObject().layer;
  const Ptr<MeshRenderer> shown = part->AddComponent<MeshRenderer>();
  if (last) {
    shown->sortingLayerID = last->sortingLayerID;
    // The first part takes the order of the object's own renderer: from 10, with increments of 5,
    // the parts get 10, 15 and 20.
    shown->sortingOrder = last->sortingOrder + (partsRenderers.empty() ? 0 : sortingOrderIncrement);
  }
  shown->SetEnabled(isActiveAndEnabled());
  partsRenderers.push_back(shown);
  return shown;
}

bool SkeletonRenderSeparator::isVisible() const {
  return std::ranges::any_of(partsRenderers, [](const auto& part) { return part && part->isVisible(); });
}

void SkeletonRenderSeparator::SwitchParts(bool areShown) {
  if (const Ptr<MeshRenderer> whole = GetComponent<MeshRenderer>()) whole->SetEnabled(!areShown);
  for (const Ptr<MeshRenderer>& part : partsRenderers) {
    if (part) part->SetEnabled(areShown);
  }
}

void SkeletonRenderSeparator::Draw(SkeletonAnimation& skeleton, const List<SkeletonSubmesh>& submeshes) {
  size_t first = 0;
  for (size_t part = 0; part < partsRenderers.size(); ++part) {
    // A submesh with forceSeparate is the last of its part. With five submeshes, that flag on
    // index 1 and two renderers, the first draws 0 to 1 and the second 2 to 4.
    size_t end = first;
    while (end < submeshes.size() && !submeshes[end].forceSeparate) ++end;
    end = std::min(end + 1, submeshes.size());
    const Ptr<MeshRenderer>& shown = partsRenderers[part];
    // A null renderer still uses up its stretch, so later parts keep theirs. Once the submeshes
    // run out, parts get an empty span.
    if (shown) skeleton.DrawPart(part, *shown, std::span(submeshes).subspan(first, end - first));
    first = end;
  }
  onRender(submeshes);
}

}  // namespace zarn
