/*
 * Runs the ribbon simulation on a worker and lays its results over the animated skeleton.
 * RefreshAllBones builds the chains and UpdateRibbonCfgIndex picks their sets of values. When the
 * skeleton's bones are updated, DoBoneUpdate collects a finished job, copies the animated pose
 * into the simulation, starts the next job and writes the last results to the bones, so the swing
 * shown is at least one update behind. While _jobRunning is true this side keeps to its own copy
 * in results.
 */
#include "app/render/ribbon/skeleton_ribbon.h"

#include <atomic>

#include "app/render/ribbon/ribbon_simulation.h"
#include "engine/core/frame_time.h"
#include "engine/core/main_loop.h"
#include "engine/scene/game_object.h"

namespace zarn {

// While it runs only the worker touches it.
struct RibbonJob {
  RibbonSimulation simulation;
  std::atomic<bool> isDone = true;
};

namespace {

// The way of a bone's x axis, in the form that ProcessBoneSync writes back: also a bone that is stretched in one
// direction stays as it is.
Vector2 AxisOf(const SkeletonBone& bone) {
  const float scaleX = bone.worldScaleX(), scaleY = bone.worldScaleY();
  return {scaleX > 0 ? bone.a / scaleX : 0, scaleY > 0 ? bone.c / scaleY : 0};
}

}  // namespace

void SkeletonRibbon::Awake() { _skeletonRenderer = GetComponent<SkeletonPlayer>(); }

void SkeletonRibbon::OnEnable() {
  Listen(true);
  RefreshAllBones();
  UpdateRibbonCfgIndex();
}

void SkeletonRibbon::OnDisable() {
  Listen(false);
  if (_jobRunning) FinishJob(true);
  _job = nullptr;
  results.clear();
}

void SkeletonRibbon::Listen(bool isOn) {
  const auto set = [isOn](auto& event, auto listener) {
    if (isOn) event.Add(listener);
    else event.Remove(listener);
  };
  if (_skeletonRenderer) {
    set(_skeletonRenderer->rebuilt, Delegate<void()>(this, &SkeletonRibbon::OnRebuilt));
    set(_skeletonRenderer->bonesUpdated, Delegate<void()>(this, &SkeletonRibbon::OnBonesUpdated));
  }
  // The tracks are remembered, because after a rebuild the renderer has others and the listeners
  // must be taken off the old ones.
  if (isOn) heardTracks = _skeletonRenderer ? _skeletonRenderer->tracks() : nullptr;
  if (!heardTracks) return;
  const Delegate<void(Ref<SkeletonTrackEntry>)> listener(this, &SkeletonRibbon::OnTrackChanged);
  set(heardTracks->started, listener);
  set(heardTracks->ended, listener);
}

void SkeletonRibbon::OnRebuilt() {
  Listen(false);
  Listen(true);  // there are other tracks
  RefreshAllBones();
  UpdateRibbonCfgIndex();
}

// Whoever shows the skeleton may leave frames out. Their time isn't lost.
void SkeletonRibbon::OnBonesUpdated() {
  // A skeleton updated in frames 100 and 103 gets the time of three frames at once; a second
  // update within the same frame gets 0.
  const int frames = FrameTime::frameCount - std::exchange(lastFrame, FrameTime::frameCount);
  DoBoneUpdate(FrameTime::smoothDeltaTime * static_cast<float>(frames));
}

void SkeletonRibbon::RefreshAllBones() {
  const Ptr<Skeleton> skeleton = _skeletonRenderer ? _skeletonRenderer->skeleton() : nullptr;
  if (!skeleton || !Config || Config->Configs.empty()) return;
  size_t count = 0;
  for (const RibbonConfig& config : Config->Configs) {
    // A config without sets is left out, as UpdateRibbonInfo reads a set for each chain.
    for (size_t i = 0; i < config.Bones.size() && !config.AnimCfgs.empty(); ++i) {
      Ptr<SkeletonBone> bone = skeleton->FindBone(config.Bones[i].BoneName);
      if (!bone) continue;
      // Entries are reused in order, so weights and set indexes outlast a rebuild and the chains
      // don't fade in again. Advance later fits the indexes to the new list.
      if (_ribbons.size() == count) _ribbons.emplace_back();
      RibbonInfo& ribbon = _ribbons[count++];
      ribbon.Config = config;
      ribbon.BoneIdx = i;
      ribbon.BoneList.clear();
      for (; bone; bone = bone->children().empty() ? nullptr : bone->children().front()) ribbon.BoneList.push_back(bone);
    }
  }
  _ribbons.resize(count);
  _needRebuildRibbon = true;
}

void SkeletonRibbon::UpdateRibbonCfgIndex() {
  const Ptr<SkeletonTracks> tracks = _skeletonRenderer ? _skeletonRenderer->tracks() : nullptr;
  if (!tracks) return;
  const auto plays = [&](const List<std::string>& names) {
    for (int track = 0; track < tracks->trackCount(); ++track) {
      const Ref<SkeletonTrackEntry> entry = tracks->GetCurrent(track);
      if (entry && entry->animation && names.Contains(entry->animation->name)) return true;
    }
    return false;
  };
  for (RibbonInfo& ribbon : _ribbons) {
    const List<RibbonAnimConfig>& sets = ribbon.Config.AnimCfgs;
    // Only one further up in the list takes the place of another.
    for (int i = 0; i < sets.Count() && i != ribbon.DestAnimCfgIndex; ++i) {
      const List<std::string>& names = sets[static_cast<size_t>(i)].AnimNames;
      if (!names.empty() && !plays(names)) continue;
      ribbon.DestAnimCfgIndex = i;
      break;
    }
  }
}

// One set fades out before the next one fades in.
void SkeletonRibbon::RibbonInfo::Advance(float dt) {
  const int last = Config.AnimCfgs.Count() - 1;
  CurAnimCfgIndex = std::min(CurAnimCfgIndex, last);
  DestAnimCfgIndex = std::min(DestAnimCfgIndex, last);
  if (CurAnimCfgIndex < 0 && DestAnimCfgIndex < 0) return;
  constexpr float pace = 2;  // in a second
  const bool stays = CurAnimCfgIndex == DestAnimCfgIndex;
  const float target = stays ? Config.AnimCfgs[static_cast<size_t>(CurAnimCfgIndex)].Weight : 0;
  // At weight 0.5 and dt 0.1 the reach is 0.3 to 0.7: a target of 1 gives 0.7, one of 0.6 gives
  // 0.6. Within reach the clamp returns the target itself, so the test for 0 below is exact.
  Weight = std::clamp(target, Weight - pace * dt, Weight + pace * dt);
  // A first choice, coming from -1 at weight 0, changes over at once and fades in from the next
  // call.
  if (!stays && Weight == 0) CurAnimCfgIndex = DestAnimCfgIndex;
}

bool SkeletonRibbon::FinishJob(bool waits) {
  if (waits) _job->isDone.wait(false);
  if (!_job->isDone) return false;
  _jobRunning = false;
  results.clear();
  // Copied out, because the next job overwrites the simulation while ProcessBoneSync goes on
  // writing these values.
  for (const RibbonSimulation::Bone& bone : _job->simulation.Bones) results.push_back({bone.LastBonePos, bone.LastBoneRot});
  return true;
}

void SkeletonRibbon::DoBoneUpdate(float dt) {
  constexpr int patience = 2;       // frames
  constexpr float longestStep = 0.1f;
  _sumDt += dt;
  // The first two updates that find the job unfinished go on without it; the third waits for it.
  if (_jobRunning && !FinishJob(false) && ++_jobLifeTimeFrame > patience) FinishJob(true);
  const Ptr<Skeleton> skeleton = _skeletonRenderer ? _skeletonRenderer->skeleton() : nullptr;
  if (!_jobRunning && skeleton && !_ribbons.empty()) {
    // Time that passed while a job ran goes into the next step: three updates of 0.016 make one
    // step of 0.048. New chains take the present dt alone, since they start from the present pose.
    _sumDt = std::min(_needRebuildRibbon ? dt : _sumDt, longestStep);
    UpdateRibbonInfo(*skeleton);
    _sumDt = 0;
    _jobLifeTimeFrame = 0;
    _jobRunning = true;
    // Cleared before the worker starts; afterwards it could overwrite the worker's true, and a
    // wait would not end.
    _job->isDone = false;
    // The captured pointer keeps the job alive for the worker even when the component lets go of
    // it.
    static_cast<void>(MainLoop::RunOnWorker([job = _job] {
      job->simulation.Execute();
      job->isDone = true;
      job->isDone.notify_all();
    }));
  }
  // Comes after UpdateRibbonInfo has read the bones; the other way round the simulation would take
  // its own result for the animation. It also runs while a job is under way, with the results of
  // the one before.
  ProcessBoneSync();
}

void SkeletonRibbon::UpdateRibbonInfo(const Skeleton& skeleton) {
  if (!_job) _job = std::make_shared<RibbonJob>();
  RibbonSimulation& next = _job->simulation;
  next.TotalTime += next.Dt;
  next.Dt = _sumDt;
  next.SkeletonScale = {skeleton.scaleX, skeleton.scaleY};
  next.LwMatrix = transform().localToWorldMatrix();
  next.WlMatrix = transform().worldToLocalMatrix();

  size_t boneCount = 0;
  for (RibbonInfo& ribbon : _ribbons) {
    ribbon.Advance(_sumDt);
    boneCount += ribbon.BoneList.size();
  }
  const bool isNew = _needRebuildRibbon || next.Bones.size() != boneCount || next.Ribbons.size() != _ribbons.size();
  _needRebuildRibbon = false;
  next.Bones.resize(boneCount);
  next.Ribbons.resize(_ribbons.size());
  if (isNew) results.clear();  // they belong to other bones

  size_t offset = 0;
  for (size_t i = 0; i < _ribbons.size(); ++i) {
    const RibbonInfo& ribbon = _ribbons[i];
    const RibbonBoneConfig& root = ribbon.Config.Bones[ribbon.BoneIdx];
    const int present = ribbon.CurAnimCfgIndex;
    const RibbonAnimConfig& set =
        ribbon.Config.AnimCfgs[static_cast<size_t>(present >= 0 ? present : std::max(ribbon.DestAnimCfgIndex, 0))];
    next.Ribbons[i] = {.Weight = present >= 0 ? ribbon.Weight : 0,
                       .BoneOffset = static_cast<int>(offset),
                       .BoneCount = ribbon.BoneList.Count(),
                       .Phase = root.Phase,
                       .RootAngle = root.RootAngle,
                       .LengthScale = set.LengthScale,
                       .RootAngleBias = set.RootAngleBias,
                       .FlowEffectFactor = set.FlowEffectFactor,
                       .WaveAmplitute = set.WaveAmplitude,
                       .WaveAmplituteChg = set.WaveAmplitudeChg,
                       .WaveLength = set.WaveLength,
                       .WaveMoveSpeed = set.WaveMoveSpeed,
                       .MaxBendAngle = set.MaxBendAngle,
                       .BendingDamping = set.BendingDamping,
                       .VelDamping = set.VelDamping,
                       .ElasticDamping = set.ElasticDamping};
    const size_t first = offset;
    for (const Ptr<SkeletonBone>& bone : ribbon.BoneList) {
      RibbonSimulation::Bone& data = next.Bones[offset++];
      // An absent bone still takes up its place, so that the indexes of Bones, BoneList and
      // results agree.
      if (!bone) continue;
      data.BonePos = bone->worldPosition();
      data.BoneRot = AxisOf(*bone);
      if (!isNew) continue;
      data.LastBonePos = data.BonePos;
      data.LastBoneRot = data.BoneRot;
      data.Pos = next.LwMatrix.MultiplyPoint(data.BonePos).XY();
      data.Vel = {};
      // offset is already one ahead, so this bone is at offset - 1 and the one before it at offset
      // - 2. In a chain that begins at 4, bone 4 is left out and bone 5 is measured against
      // Bones[4].
      if (offset > first + 1) data.LocalLength = (data.BonePos - next.Bones[offset - 2].BonePos).Magnitude();
    }
  }
}

void SkeletonRibbon::ProcessBoneSync() {
  size_t offset = 0;
  for (const RibbonInfo& ribbon : _ribbons) {
    const size_t end = offset + ribbon.BoneList.size();
    // Until a first job has ended, or after the chains have changed, there are no results and the
    // bones stay as animated.
    if (end > results.size()) return;
    // Weight 0 writes nothing, but offset must still move on for the next chain.
    for (size_t i = offset; i < end && ribbon.Weight != 0; ++i) {
      const Ptr<SkeletonBone>& bone = ribbon.BoneList[i - offset];
      if (!bone) continue;
      const auto& [position, direction] = results[i];
      const float scaleX = bone->worldScaleX(), scaleY = bone->worldScaleY();
      bone->worldX = position.x;
      bone->worldY = position.y;
      bone->a = direction.x * scaleX;
      bone->c = direction.y * scaleY;
    }
    offset = end;
  }
}

}  // namespace zarn
