/*
 * Builds a skeleton together with its tracks and turns passing time into a pose. Initialize makes
 * both from the same data and poses them at once; later Advance moves the tracks on and, if the
 * mode asks for a pose, has UpdateBones apply them.
 */
#include "engine/anim/skeleton/skeleton_player.h"

namespace zarn {

void SkeletonPlayer::Initialize(bool overwrite) {
  if (ownSkeleton && !overwrite) return;
  ownSkeleton = nullptr;
  ownTracks = nullptr;
  if (skeletonData) {
    ownSkeleton = MakeOwn<Skeleton>(skeletonData);
    ownTracks = MakeOwn<SkeletonTracks>(skeletonData);
    if (initialFlipX) ownSkeleton->scaleX = -1;
    if (!initialSkin.empty()) ownSkeleton->SetSkinByName(initialSkin);
    if (const Ref<SkeletonMotion> motion = skeletonData->FindAnimation(startingAnimation)) {
      ownTracks->SetAnimation(0, motion, loop);
    }
    UpdateBones();
  }
  // Told without data too, so that listeners learn that the old skeleton is gone.
  OnRebuilt();
  rebuilt.Raise();
}

void SkeletonPlayer::ClearState() {
  if (ownTracks) ownTracks->ClearTracks();
  if (ownSkeleton) ownSkeleton->SetToSetupPose();
}

void SkeletonPlayer::Advance(float seconds) {
  if (!ownSkeleton || updateMode == SkeletonUpdateMode::Nothing) return;
  ownTracks->Advance(seconds * timeScale, updateMode != SkeletonUpdateMode::OnlyAnimationStatus);
  const bool isPosed =
      updateMode == SkeletonUpdateMode::FullUpdate || updateMode == SkeletonUpdateMode::EverythingExceptMesh;
  if (isPosed && ownSkeleton) UpdateBones();  // a listener may have taken it
}

void SkeletonPlayer::UpdateBones() {
  ownTracks->Apply(*ownSkeleton);
  ownSkeleton->UpdateWorldTransform();
  if (bonesPosed) {
    bonesPosed.Raise();
    // Listeners may have moved bones, so world places are worked out again before bonesUpdated.
    if (ownSkeleton) ownSkeleton->UpdateWorldTransform();
  }
  bonesUpdated.Raise();
}

}  // namespace zarn
