#pragma once

#include "engine/anim/skeleton/skeleton_tracks.h"

namespace zarn {

// How much of a skeleton is kept up to date.
enum class SkeletonUpdateMode : int32_t {
  Nothing = 0,
  OnlyAnimationStatus = 1,   // which animation plays and how far it is
  EverythingExceptMesh = 2,
  FullUpdate = 3,
  OnlyEventTimelines = 4,    // also tells the events of animations
};

// What all components have in common that show a skeleton.
class SkeletonPlayer {
 public:
  SkeletonPlayer() = default;
  SkeletonPlayer(const SkeletonPlayer&) = delete;
  SkeletonPlayer& operator=(const SkeletonPlayer&) = delete;
  virtual ~SkeletonPlayer() = default;

  Ref<SkeletonData> skeletonData;  // after a change: Initialize
  std::string initialSkin;         // empty: the default one
  std::string startingAnimation;
  bool loop = true;                // the starting animation
  bool initialFlipX = false;
  float timeScale = 1;
  UNSAVED SkeletonUpdateMode updateMode = SkeletonUpdateMode::FullUpdate;

  // Null without data, and until the component wakes or somebody calls Initialize.
  PROPERTY Ptr<Skeleton> skeleton() const { return ownSkeleton; }
  PROPERTY Ptr<SkeletonTracks> tracks() const { return ownTracks; }

  void Initialize(bool overwrite);  // only when there is no skeleton yet, unless it overwrites
  void ClearState();                // nothing plays, and it stands in its setup pose
  void Advance(float seconds);      // as far as the update mode says

  Event<> rebuilt;        // there is another skeleton
  // Raised in each update of the bones. At first bones may be moved, and everything below follows; then their
  // places in the skeleton may be written.
  Event<> bonesPosed;
  Event<> bonesUpdated;

 protected:
  virtual void OnRebuilt() {}

 private:
  void UpdateBones();

  Own<Skeleton> ownSkeleton;
  Own<SkeletonTracks> ownTracks;
};

}  // namespace zarn
