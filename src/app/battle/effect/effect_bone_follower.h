#pragma once

#include <string>

#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/vfx/vfx_effect_base.h"

namespace zarn {

// Keeps an effect on a bone of the skeleton that it plays on, and where that is drawn in parts, in front of a slot.
class EffectBoneFollower : public Moxa::VFX::VFXEffectBase, public ActorVisualSkelda::ILayerFollower {
 public:
  bool EnableLayerBind = false;
  int32_t OrderOffset = 1;        // in front of the slot
  std::string LayerBindSlotName;
  std::string boneName;
  bool followXYPosition = true, followZPosition = false, followBoneRotation = false, followSkeletonFlip = false;
  bool followLocalScale = false, followParentWorldScale = false;

  void SetBone(const std::string& name);  // the old one stays when there is none
  void Restart(Ptr<Moxa::VFX::IEffectContext> context) override;
  void Stop() override;
  void SetLayer(int32_t layer, int32_t order) override;

  HIDDEN void Awake() override;
  HIDDEN void LateUpdate() override;

 private:
  void FollowInside(const SkeletonBone& followed);
  void FollowFromOutside(const SkeletonBone& followed);
  float RotationOf(const SkeletonBone& followed, Vector3 skeletonScale, Vector3 parentScale) const;

  Ptr<SkeletonAnimation> skeletonRenderer;
  Ptr<SkeletonBone> bone;
  Ptr<ActorVisualSkelda> _skeldaVisual;
  Ptr<Moxa::VFX::VFXEffectHub> vfxHub;
  bool skeletonTransformIsParent = false;
};

}  // namespace zarn
