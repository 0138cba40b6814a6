#pragma once

#include <memory>
#include <vector>

#include "app/render/ribbon/skeleton_ribbon_config.h"
#include "engine/anim/skeleton/skeleton_player.h"
#include "engine/scene/component.h"

namespace zarn {

struct RibbonJob;

// Lets chains of a skeleton's bones swing behind its animation. It stands beside the component that shows the
// skeleton.
class SkeletonRibbon : public Component {
 public:
  Ref<SkeletonRibbonConfig> Config;

  PROPERTY List<RibbonConfig> Configs() const { return Config ? Config->Configs : List<RibbonConfig>(); }
  void RefreshAllBones();       // they begin where the animation has them
  void UpdateRibbonCfgIndex();  // by the animations that play
  HIDDEN void DoBoneUpdate(float dt);

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  // One chain.
  struct RibbonInfo {
    RibbonConfig Config;
    size_t BoneIdx = 0;
    int CurAnimCfgIndex = -1, DestAnimCfgIndex = -1;
    float Weight = 0;
    List<Ptr<SkeletonBone>> BoneList;  // from its root

    void Advance(float dt);
  };
  struct BonePlace {
    Vector2 position, direction;
  };

  void OnRebuilt();
  void OnBonesUpdated();
  void OnTrackChanged(Ref<SkeletonTrackEntry>) { UpdateRibbonCfgIndex(); }
  void Listen(bool isOn);
  bool FinishJob(bool waits);
  void UpdateRibbonInfo(const Skeleton& skeleton);
  void ProcessBoneSync();

  Ptr<SkeletonPlayer> _skeletonRenderer;
  Ptr<SkeletonTracks> heardTracks;
  std::vector<RibbonInfo> _ribbons;
  std::shared_ptr<RibbonJob> _job;
  std::vector<BonePlace> results;  // of the last job that has ended
  bool _jobRunning = false;
  int _jobLifeTimeFrame = 0;
  bool _needRebuildRibbon = false;
  float _sumDt = 0;
  int lastFrame = 0;
};

}  // namespace zarn
