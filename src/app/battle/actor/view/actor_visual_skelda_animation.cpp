/*
 * Plays an actor's skeletal clips, poses single bones and sets how much is kept up to date off the
 * screen. UpdateAnimation advances the clips and LateUpdate builds the mesh; each asks IsTurn with
 * a counter of its own, and StaggerUpdates gives both counters the same start. Requests for a
 * higher update mode stay in a list until cancelled, and RefreshUpdateMode applies the highest.
 * Bound bones sit in FollowData and are moved by FollowBones, which listens to bonesPosed only
 * while that map has entries. A binding may hold an update mode request of its own, which ends
 * with it.
 */
#include <algorithm>

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/core/battle_base.h"
#include "app/render/ribbon/skeleton_ribbon.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/core/frame_time.h"
#include "framework/debug/log_tool.h"
#include "framework/native/criteria.h"
#include "math/support/pvp_define.h"

// How a skeleton moves.

namespace zarn {

using Moxa::Debug::LogTool;

namespace {

constexpr const char* missingBone = "找不到对应骨骼 Bonename:";

// So many frames are left out between two.
int8_t SkippedFrames() { return Moxa::Criteria::MobileOptimize ? 1 : 0; }

// Whether a skeleton moves in this frame. A counter below 0 stands for one that does so at once and counts on from
// its own phase.
bool IsTurn(int8_t& counter) {
  // With one frame left out, -1 becomes 0 and gives turns in frames 1, 3, 5, while -2 becomes 1
  // and gives them in frames 1, 2, 4, 6. Both move at once, then take turns.
  if (counter < 0) {
    counter = static_cast<int8_t>(-counter - 1);
    return true;
  }
  // At 0 with one frame left out, the counter goes to 1 and the frame is skipped; the next call
  // makes it 2, which is a turn and resets it.
  if (++counter <= SkippedFrames()) return false;
  counter = 0;
  return true;
}

// Orders the modes by how much work they do, so that RefreshUpdateMode does not depend on the
// values of the enumerators.
int Rank(SkeletonUpdateMode mode) {
  using enum SkeletonUpdateMode;
  switch (mode) {
    case Nothing: return 0;
    case OnlyAnimationStatus: return 1;
    case OnlyEventTimelines: return 2;
    case EverythingExceptMesh: return 3;
    case FullUpdate: return 4;
  }
  return 0;
}

}  // namespace

// Half of the skeletons move in one frame, the others in the next.
void ActorVisualSkelda::StaggerUpdates() {
  // Shared by all skeletons: each call hands out the next phase, 1, 0, 1, 0 with one frame left
  // out. Without skipping it stays 0, and both counters start at -1.
  static int8_t phase = 0;
  if (++phase > SkippedFrames()) phase = 0;
  _skipUpdate = _skipLateUpdate = static_cast<int8_t>(-phase - 1);
}

// ---- Animations

float ActorVisualSkelda::GetAnimationDuration(const std::string& name) const {
  // A duration of -1 tells the caller that there is no skeleton or no motion of that name.
  const Ref<SkeletonMotion> animation = Bones() ? Bones()->data()->FindAnimation(name) : nullptr;
  return animation ? animation->duration : -1;
}

bool ActorVisualSkelda::Loop() const {
  const auto entry = Bones() ? SkeletonAnim->tracks()->GetCurrent(0) : nullptr;
  return !entry || entry->loop;
}

void ActorVisualSkelda::SetLoop(bool loop) {
  if (!SkeletonAnim) return;
  // Kept in two places: the skeleton's flag is what SetCurrentAnimation uses when it gets no loop,
  // the entry's flag changes the clip that is already playing.
  SkeletonAnim->loop = loop;
  if (const auto entry = Bones() ? SkeletonAnim->tracks()->GetCurrent(0) : nullptr) entry->loop = loop;
}

void ActorVisualSkelda::SetCurrentAnimation(const std::string& name, std::optional<bool> loop) {
  if (!SkeletonAnim || name.empty()) return;
  // Stored before the name is looked up, so the flag changes even when no motion is found.
  if (loop) SkeletonAnim->loop = *loop;
  const Ref<SkeletonMotion> animation = Bones() ? Bones()->data()->FindAnimation(name) : nullptr;
  if (!animation) return;
  m_curAnimName = name;
  SkeletonTracks& tracks = *SkeletonAnim->tracks();
  const auto playing = tracks.GetCurrent(0);
  // The same clip with the same loop flag is only rewound, which keeps its track entry. A
  // different flag starts the clip anew.
  if (playing && playing->animation == animation && playing->loop == SkeletonAnim->loop) {
    playing->trackTime = 0;
    return;
  }
  // The empty animation takes the track first, with a time of 0, so the new clip follows it and
  // not the clip that was playing.
  if (m_changeEmptyAction) tracks.SetEmptyAnimation(0, 0);
  tracks.SetAnimation(0, animation, SkeletonAnim->loop);
}

void ActorVisualSkelda::SetMixAnimation(int32_t track, const std::string& name, bool loop) {
  if (!Bones()) return;
  SkeletonTracks& tracks = *SkeletonAnim->tracks();
  // An empty name is the way to stop what plays on this track.
  if (name.empty()) return tracks.ClearTrack(track);
  const Ref<SkeletonMotion> animation = Bones()->data()->FindAnimation(name);
  if (!animation) return LogTool::LogWarning("Skelda", name + " Not Found.");
  if (m_changeEmptyAction) tracks.SetEmptyAnimation(track, 0);
  tracks.SetAnimation(track, animation, loop);
}

// By differences, so that frames that are left out lose no time.
void ActorVisualSkelda::SetAnimationTime(float time) {
  const auto entry = Bones() && !m_curAnimName.empty() ? SkeletonAnim->tracks()->GetCurrent(0) : nullptr;
  // If trackTime is 1.00 and the call for 1.02 falls in a skipped frame, trackTime stays, and the
  // call for 1.04 advances by 0.04.
  if (entry) UpdateAnimation(time - entry->trackTime);
}

void ActorVisualSkelda::UpdateAnimation(float delta) {
  if (!SkeletonAnim || !IsTurn(_skipUpdate)) return;
  SkeletonAnim->Advance(delta);
  // The member is emptied before Cancel runs, so what it held is cancelled once, after the first
  // real advance.
  if (_firstUpdate) std::exchange(_firstUpdate, {})->Cancel();
}

void ActorVisualSkelda::LateUpdate() {
  if (SkeletonAnim && IsTurn(_skipLateUpdate)) SkeletonAnim->BuildMesh();
}

void ActorVisualSkelda::OnTeleport() {
  if (const auto ribbon = GetComponent<SkeletonRibbon>()) ribbon->RefreshAllBones();
}

// ---- How much is kept up to date off the screen

void ActorVisualSkelda::UpdateOverrideHandle::Cancel() {
  // Version 0 marks a handle without a request behind it, so UnBindFollowData can cancel without
  // asking whether the binding had raised the mode.
  if (SkeldaVisual && Version != 0) SkeldaVisual->CancelUpdateMode(*this);
}

ActorVisualSkelda::UpdateOverrideHandle ActorVisualSkelda::OverwriteUpdateMode(SkeletonUpdateMode mode) {
  // Each request gets a version of its own, which tells apart two requests of one visual for the
  // same mode.
  _updateModeSettings.push_back({this, _updateModeVersion++, mode});
  const UpdateOverrideHandle handle = _updateModeSettings.back();
  RefreshUpdateMode();
  return handle;
}

void ActorVisualSkelda::CancelUpdateMode(const UpdateOverrideHandle& handle) {
  if (_updateModeSettings.Remove(handle)) RefreshUpdateMode();
}

void ActorVisualSkelda::RefreshUpdateMode() {
  // Requests made before there is a skeleton stay in the list and count at the next refresh.
  if (!SkeletonAnim) return;
  // Starting from the default means that requests can raise the mode but not lower it. With
  // EverythingExceptMesh (3) and OnlyEventTimelines (2) in the list, the first one wins, unless
  // the default ranks higher.
  SkeletonUpdateMode highest = DEFAULT_UPDATE_MODE;
  for (const UpdateOverrideHandle& setting : _updateModeSettings) {
    if (Rank(setting.Mode) > Rank(highest)) highest = setting.Mode;
  }
  SkeletonAnim->updateWhenInvisible = highest;
  // A skeleton that is off the screen now takes the new mode at once; a visible one keeps its
  // present mode.
  if (!SkeletonAnim->isVisible()) SkeletonAnim->updateMode = highest;
}

// ---- Bones that follow something

Vector3 ActorVisualSkelda::TransDataForLogic::GetWorldPos() const {
  // Without an actor the target is the place already reached, so the bone stays there.
  if (!targetActor) return prevWorldPos;
  const Vector2 place = PvpDefine::GetVec2Safe(targetActor->GetGlobalPosByBindPosType(actorBindPos));
  return {place.x + offset.x, place.y + offset.y, offset.z};
}

void ActorVisualSkelda::BindFollowData(const std::string& bone, Ptr<ActorBase> actor, ActorBindPos place, Vector3 offset,
                                       float maxSpeed, bool updateOutOfScreen) {
  const auto data = MakeRef<TransDataForLogic>();
  data->targetActor = actor;
  data->actorBindPos = place;
  Follow(bone, data, offset, maxSpeed, updateOutOfScreen);
}

void ActorVisualSkelda::BindFollowData(const std::string& bone, Ptr<Transform> target, Vector3 offset, float maxSpeed,
                                       bool updateOutOfScreen) {
  const auto data = MakeRef<TransData>();
  data->trans = target;
  Follow(bone, data, offset, maxSpeed, updateOutOfScreen);
}

void ActorVisualSkelda::Follow(const std::string& name, Ref<TransData> data, Vector3 offset, float maxSpeed,
                               bool updateOutOfScreen) {
  if (PvpDefine::IsOnlineMode() || !Bones()) return;
  const Ptr<SkeletonBone> bone = Bones()->FindBone(name);
  if (!bone) return LogTool::LogError("Skelda", resName + " " + missingBone + name);
  // The first binding of a bone stays; to change it, unbind first. This has to come before
  // OverwriteUpdateMode, or a request would be made whose handle no binding keeps.
  if (FollowData.Find(name) != nullptr) return;
  data->offset = offset;
  data->maxSpeed = maxSpeed;
  // The way starts where the bone is now, so it glides to its target at maxSpeed instead of
  // jumping.
  data->prevWorldPos = transform().TransformPoint(bone->worldPosition());
  if (updateOutOfScreen) data->updateModeWhenInvisible = OverwriteUpdateMode(SkeletonUpdateMode::EverythingExceptMesh);
  // Has to run before the insertion below: an empty map is the sign that FollowBones is not yet
  // registered.
  if (FollowData.empty()) SkeletonAnim->bonesPosed.Add({this, &ActorVisualSkelda::FollowBones});
  FollowData[name] = data;
}

void ActorVisualSkelda::UnBindFollowData(const std::string& bone) {
  const Ref<TransData>* found = FollowData.Find(bone);
  if (found == nullptr) return;
  // Holds the data past the erase, which makes `found` invalid, since its handle is still needed
  // for Cancel.
  const Ref<TransData> data = *found;
  FollowData.erase(bone);
  if (FollowData.empty()) SkeletonAnim->bonesPosed.Remove({this, &ActorVisualSkelda::FollowBones});
  data->updateModeWhenInvisible.Cancel();
}

void ActorVisualSkelda::FollowBones() {
  // Skipped frames count too: with one left out, a deltaTime of 0.02 and a time scale of 1, 0.04
  // has passed.
  const auto frames = static_cast<float>(1 + SkippedFrames());
  const float passed = BattleBase::Cur ? FrameTime::deltaTime * frames * BattleBase::Cur->TimeScale() : 0;
  if (passed == 0) return;
  for (const auto& [name, data] : FollowData) {
    Vector3 way = data->GetWorldPos() - data->prevWorldPos;
    const float length = way.Magnitude(), most = passed * data->maxSpeed;
    // With a maxSpeed of 10 and 0.04 passed, a way of length 1 is cut to 0.4. Shorter ways are
    // gone in full.
    if (length > most) way = way * (most / length);
    data->prevWorldPos = data->prevWorldPos + way;
    if (const Ptr<SkeletonBone> bone = Bones()->FindBone(name)) {
      // Set from the remembered world position, not from where the clip put the bone, so the
      // clip's own motion of it is overridden.
      bone->MoveTo(transform().InverseTransformPoint(data->prevWorldPos).XY());
    }
  }
}

bool ActorVisualSkelda::SetBonePos(const std::string& name, Vector3 position) {
  const Ptr<SkeletonBone> bone = Bones() ? Bones()->FindBone(name) : nullptr;
  // The position is in world space, while the bone takes one in the space of this object.
  if (bone) bone->MoveTo(transform().InverseTransformPoint(position).XY());
  else LogTool::LogError("Skelda", missingBone + name);
  return static_cast<bool>(bone);
}

}  // namespace zarn
