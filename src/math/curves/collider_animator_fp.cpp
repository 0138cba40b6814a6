/*
 * Plays baked clips for the parts of a collider and merges them into one pose. Play copies a clip
 * into running and applies it at once through ManualUpdate, which later moves each running clip on
 * by the time step. The clips write into cachedTransformChanges one after the other, so a later
 * one overwrites what an earlier one set. The pose isn't reset when a clip ends.
 */
#include "math/curves/collider_animator_fp.h"

#include <algorithm>
#include <ranges>

#include "engine/core/log.h"
#include "math/support/pvp_define.h"

namespace zarn {

void ColliderAnimationCurveTransformDataFp::Update(Fp time, ColliderTransformChanges& changes) const {
  // A curve without data leaves its field alone, so one part can move the collider while another
  // turns it.
  if (activeCurve.DataTransformed()) changes.isActive = activeCurve.Evaluate(time) > Fp();
  if (positionCurve.curveX.DataTransformed()) changes.translation.x = positionCurve.curveX.Evaluate(time);
  if (positionCurve.curveY.DataTransformed()) changes.translation.y = positionCurve.curveY.Evaluate(time);
  if (rotateDegreeCurve.DataTransformed()) changes.rotationDegree = rotateDegreeCurve.Evaluate(time);
}

void ColliderAnimationCurveTransformDataFp::Setup(AnimationCurveFp& own, AnimationCurveFp curve) {
  own = std::move(curve);
  // The end only moves outwards: with a duration of 2, a curve that ends at 1.5 leaves it at 2.
  // The last key is taken as the latest.
  if (!own.Keys().empty()) duration = MathFp::max(duration, own.Keys().back().m_Time);
}

void ColliderAnimationCurveTransformDataFp::AddKey(AnimationCurveFp& curve, Fp time, Fp value) {
  if (std::ranges::find(curve.Keys(), time, &KeyFrameFp::m_Time) != curve.Keys().end()) return;
  curve.AddKey(time, value);
  // Update passes over a curve without this mark.
  curve.ManuallySetDataTransformed(true);
  duration = MathFp::max(duration, time);
}

void ColliderAnimatorFpComponent::Play(const std::string& objName, const std::string& anim, Fp normalizedTime,
                                       bool skipIfLastPlayedAnimSame) {
  if (!PvpDefine::IsOnlineMode()) return;
  const std::string* last = lastPlayed.Find(objName);
  if (skipIfLastPlayedAnimSame && last != nullptr && *last == anim) return;
  // "door" and "open" give "door_open".
  const std::string key = objName.empty() ? anim : objName + "_" + anim;
  Log(LogLevel::Warning, "PVP", name() + " ----Play---- " + key);
  const ColliderAnimationCurveTransformDataFp* clip = clipNameKeyAnimationDataMap.Find(key);
  if (clip == nullptr) return;
  lastPlayed.insert_or_assign(objName, anim);
  // Starts at a share of the clip: 0.5 of a duration of 3 is 1.5.
  running.insert_or_assign(objName, Running{*clip, normalizedTime * clip->duration});
  ManualUpdate({});
}

void ColliderAnimatorFpComponent::Play(const std::string& objName) {
  const auto entry = std::ranges::find(defaultEntryObjNameClipNameList, objName, &ObjKeyAndClipName::objName);
  const bool hasClip = entry != defaultEntryObjNameClipNameList.end() && !entry->clipName.empty();
  if (hasClip) Play(objName, entry->clipName);
}

void ColliderAnimatorFpComponent::Play() {
  // Backwards, so the first entry of the list is started last.
  for (const auto& [objName, clipName] : std::views::reverse(defaultEntryObjNameClipNameList)) Play(objName, clipName);
}

void ColliderAnimatorFpComponent::ManualStart() {
  if (autoPlayDefaultEntryClip) Play();
}

void ColliderAnimatorFpComponent::ManualUpdate(DeltaTimeAndScale time) {
  for (size_t i = 0; i < running.size();) {
    auto& [clip, at] = running.EntryAt(i).second;
    at = at + time.DeltaTime();
    // With a duration of 2, a step from 1.9 to 2.1 is over: the pose is taken at 2, then the clip
    // is dropped. At exactly 2 it stays for another update.
    const bool isOver = at > clip.duration;
    clip.Update(isOver ? clip.duration : at, cachedTransformChanges);
    // The next entry moves into this place, so i stays.
    if (isOver) running.EraseAt(i);
    else ++i;
  }
}

Fp ColliderAnimatorFpComponent::GetObjKeyCurAnimClipDuration(const std::string& objName) const {
  const Running* found = running.Find(objName);
  return found != nullptr ? found->clip.duration : Fp();
}

}  // namespace zarn
