#include "app/battle/actor/view/actor_visual_skelda.h"

#include "engine/anim/skeleton/skeleton_animation.h"

namespace zarn {

void ActorVisualSkelda::UpdateOverrideHandle::Cancel() {
  if (SkeldaVisual && Version != 0) SkeldaVisual->CancelUpdateMode(*this);
}

std::string ActorVisualSkelda::Skin() const { return {}; }
bool ActorVisualSkelda::Loop() const { return true; }
void ActorVisualSkelda::SetLoop(bool) {}
bool ActorVisualSkelda::SetAlpha(float) { return false; }
void ActorVisualSkelda::SetSkin(const SkinReplaceInfo&) {}
bool ActorVisualSkelda::SetOutlineColor(Color) { return false; }
bool ActorVisualSkelda::SetSortingOrder(int32_t, int32_t) { return false; }
bool ActorVisualSkelda::GetSortingOrder(int32_t& layer, int32_t& order) const { return layer = order = 0, false; }
bool ActorVisualSkelda::SetRendererVisible(bool) { return false; }
void ActorVisualSkelda::UpdateAnimation(float) {}
void ActorVisualSkelda::SetAnimationTime(float) {}
void ActorVisualSkelda::SetCurrentAnimation(const std::string&, std::optional<bool>) {}

void ActorVisualSkelda::SetMixAnimation(int32_t, const std::string&, bool) {}
void ActorVisualSkelda::SetChangeEmptyAction(bool) {}
ActorVisualSkelda::UpdateOverrideHandle ActorVisualSkelda::OverwriteUpdateMode(SkeletonUpdateMode) { return {}; }
void ActorVisualSkelda::CancelUpdateMode(const UpdateOverrideHandle&) {}
void ActorVisualSkelda::BindFollowData(const std::string&, Ptr<ActorBase>, ActorBindPos, Vector3, float, bool) {}
void ActorVisualSkelda::BindFollowData(const std::string&, Ptr<Transform>, Vector3, float, bool) {}
void ActorVisualSkelda::UnBindFollowData(const std::string&) {}
bool ActorVisualSkelda::SetBonePos(const std::string&, Vector3) { return false; }
void ActorVisualSkelda::AddLayerTracker(const std::string&, Ptr<ILayerFollower>) {}
void ActorVisualSkelda::RemoveLayerTrackers(const std::string&, Ptr<ILayerFollower>) {}
void ActorVisualSkelda::SetSkinColor(const std::string&, int32_t) {}
void ActorVisualSkelda::SetMixSkin() {}
void ActorVisualSkelda::ChangeSkeldaTexture(const std::string&, const std::string&, const std::string&, const std::string&) {}
void ActorVisualSkelda::ChangeSkeldaMainTexture(const std::string&) {}

}  // namespace zarn
