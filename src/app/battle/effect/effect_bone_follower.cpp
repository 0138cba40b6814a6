/*
 * Copies the place of a skeleton's bone to an effect in each LateUpdate, and on request its
 * rotation and scale. Restart finds the skeleton through the context, looks up the bone and
 * registers for layer changes; Stop undoes all of this. While there is no bone, nothing is moved.
 * An effect directly under the skeleton's transform is placed in local space, any other through
 * world space.
 */
#include "app/battle/effect/effect_bone_follower.h"

#include <cmath>
#include <numbers>

#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/skeleton/skeleton_animation.h"

namespace zarn {

void EffectBoneFollower::Awake() { vfxHub = GetComponent<Moxa::VFX::VFXEffectHub>(); }

void EffectBoneFollower::SetBone(const std::string& name) {
  const Ptr<Skeleton> skeleton = skeletonRenderer ? skeletonRenderer->skeleton() : nullptr;
  bone = skeleton ? skeleton->FindBone(name) : nullptr;
  // An unknown name clears the bone but leaves boneName, which the next Restart looks up again.
  if (bone) boneName = name;
}

void EffectBoneFollower::Restart(Ptr<Moxa::VFX::IEffectContext> context) {
  // Must come first: Stop needs the old _skeldaVisual to remove the trackers from it.
  Stop();
  _skeldaVisual = context ? Cast<ActorVisualSkelda>(context->Visual()) : nullptr;
  const Ptr<Renderer> renderer = context ? context->GetRenderer() : nullptr;
  if (_skeldaVisual) skeletonRenderer = _skeldaVisual->SkeletonAnim;
  else if (renderer) skeletonRenderer = renderer->GetComponent<SkeletonAnimation>();
  if (!skeletonRenderer) return;
  // Decided here only, so a later change of parent isn't noticed until the next Restart.
  skeletonTransformIsParent = transform().parent() == Ptr<Transform>(&skeletonRenderer->transform());
  SetBone(boneName);
  if (EnableLayerBind && vfxHub && _skeldaVisual) _skeldaVisual->AddLayerTracker(LayerBindSlotName, this);
}

void EffectBoneFollower::Stop() {
  if (_skeldaVisual) _skeldaVisual->RemoveLayerTrackers(LayerBindSlotName, this);
  _skeldaVisual = nullptr;
  skeletonRenderer = nullptr;
  bone = nullptr;
}

void EffectBoneFollower::SetLayer(int32_t layer, int32_t order) {
  if (vfxHub) vfxHub->SetSortingLayer(layer, order + OrderOffset);
}

void EffectBoneFollower::LateUpdate() {
  VFXEffectBase::LateUpdate();
  if (!bone || !skeletonRenderer) return;
  if (skeletonTransformIsParent) FollowInside(*bone);
  else FollowFromOutside(*bone);
}

void EffectBoneFollower::FollowInside(const SkeletonBone& followed) {
  Vector3 place = transform().localPosition();
  // These values are relative to the skeleton, so a direct child can take them as its local
  // position. The outside path has to convert them first.
  if (followXYPosition) place = {followed.worldX, followed.worldY, place.z};
  if (followZPosition) place.z = 0;
  transform().SetLocalPosition(place);
  if (!followBoneRotation) return;
  float degrees = std::atan2(followed.c, followed.a) * 180 / std::numbers::pi_v<float>;
  if (followLocalScale && followed.scaleX < 0) degrees += 180;
  transform().SetLocalEulerAngles({0, 0, degrees});
}

// Mirrored skeletons and parents each turn the way round.
float EffectBoneFollower::RotationOf(const SkeletonBone& followed, Vector3 skeletonScale, Vector3 parentScale) const {
  float degrees = followed.worldRotation();
  // One mirrored axis reverses the sense of rotation, while two cancel each other out.
  if (skeletonScale.x * skeletonScale.y < 0) degrees = -degrees;
  // With a bone at 30 degrees, a skeleton scale of (-1, 1) and a parent of (1, 1), the angle is
  // now -30. With followSkeletonFlip the x product is -1, which makes it 150; without it the y
  // product is 1 and it stays -30.
  const bool isTurned = followSkeletonFlip ? skeletonScale.x * parentScale.x < 0 : skeletonScale.y * parentScale.y < 0;
  if (isTurned) degrees += 180;
  if (followLocalScale && followed.scaleX < 0) degrees += 180;
  return degrees;
}

void EffectBoneFollower::FollowFromOutside(const SkeletonBone& followed) {
  Transform& own = transform();
  const Transform& figure = skeletonRenderer->transform();
  const Vector3 there = figure.TransformPoint(followed.worldPosition()), here = own.position();
  const Vector3 skeletonScale = figure.lossyScale();
  const Vector3 parentScale = own.parent() ? own.parent()->lossyScale() : Vector3{1, 1, 1};
  own.SetPosition(
      {followXYPosition ? there.x : here.x, followXYPosition ? there.y : here.y, followZPosition ? there.z : here.z});
  if (followBoneRotation) {
    const Vector3 angles = figure.eulerAngles();
    own.SetEulerAngles({angles.x, angles.y, angles.z + RotationOf(followed, skeletonScale, parentScale)});
  }

  // Starts from 1, so the effect's own scale is overwritten every time, even with all scale
  // options off.
  Vector2 scale{1, 1};
  const Ptr<SkeletonBone> above = followed.parent();
  if (followParentWorldScale && above) scale = {above->worldScaleX(), above->worldScaleY()};
  if (followLocalScale) scale = scale * Vector2{followed.scaleX, followed.scaleY};
  if (followSkeletonFlip) {
    const Skeleton& skeleton = *skeletonRenderer->skeleton();
    const bool isFlipped = skeleton.scaleX * skeleton.scaleY < 0;
    const bool isMirrored = skeletonScale.x * parentScale.x * skeletonScale.y * parentScale.y < 0;
    // A flip inside the skeleton and a mirrored transform cancel out, so y is reversed only when
    // just one of them is there.
    if (isFlipped != isMirrored) scale.y = -scale.y;
  }
  own.SetLocalScale({scale.x, scale.y, 1});
}

}  // namespace zarn
