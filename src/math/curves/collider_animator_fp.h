#pragma once

#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/scene/component.h"
#include "fixed/curve_fp.h"
#include "fixed/delta_time_and_scale.h"

namespace zarn {

// Where an animated collider is.
struct ColliderTransformChanges {
  Fp2 translation;    // in the world
  Fp rotationDegree;
  bool isActive = false;
};

// The animation of a collider, baked. A curve that holds nothing changes nothing.
struct ColliderAnimationCurveTransformDataFp {
  Fp duration;  // until the last key of any curve
  AnimationCurveFp activeCurve;  // on above 0
  Fp2AnimationCurveFp positionCurve;
  AnimationCurveFp rotateDegreeCurve;

  void Update(Fp time, ColliderTransformChanges& cachedTransformChanges) const;

  // For whoever bakes: each moves the end on when it has to. A key at a time that has one is left out.
  void SetupActiveCurve(AnimationCurveFp curve) { Setup(activeCurve, std::move(curve)); }
  void SetupRotateDegreeCurve(AnimationCurveFp curve) { Setup(rotateDegreeCurve, std::move(curve)); }
  void SetupPositionCurveX(AnimationCurveFp curve) { Setup(positionCurve.curveX, std::move(curve)); }
  void SetupPositionCurveY(AnimationCurveFp curve) { Setup(positionCurve.curveY, std::move(curve)); }
  void AddPositionCurveXKey(Fp time, Fp value) { AddKey(positionCurve.curveX, time, value); }
  void AddPositionCurveYKey(Fp time, Fp value) { AddKey(positionCurve.curveY, time, value); }
  void AddRotationDegreeCurveKey(Fp time, Fp value) { AddKey(rotateDegreeCurve, time, value); }

 private:
  void Setup(AnimationCurveFp& own, AnimationCurveFp curve);
  void AddKey(AnimationCurveFp& curve, Fp time, Fp value);
};

struct ObjKeyAndClipName {
  std::string objName, clipName;
};

// Moves a stage collider or trigger region in online battles as the stage's animations move what is seen.
//
// A piece may have several parts that are animated on their own; each has an object key. All of them write
// into one pose: the part that was started last has the last word.
class ColliderAnimatorFpComponent : public Component {
 public:
  OrderedMap<std::string, ColliderAnimationCurveTransformDataFp> clipNameKeyAnimationDataMap;  // by "key_clip"
  std::vector<ObjKeyAndClipName> defaultEntryObjNameClipNameList;  // what each part plays on entry
  std::vector<std::string> objNameList;
  bool autoPlayDefaultEntryClip = false;
  ColliderTransformChanges cachedTransformChanges;

  PROPERTY const ColliderTransformChanges& CurTransformChanges() const { return cachedTransformChanges; }

  // These do nothing offline. A part without a key is named by its clip alone; times go from 0 to 1.
  void Play(const std::string& objName, const std::string& anim, Fp normalizedTime, bool skipIfLastPlayedAnimSame);
  void Play(const std::string& objName, const std::string& anim) { Play(objName, anim, 0, true); }
  void Play(const std::string& objName);  // its entry clip
  void Play();                            // all entry clips
  void ManualStart();
  void ManualUpdate(DeltaTimeAndScale time);

  Fp GetObjKeyCurAnimClipDuration(const std::string& objName) const;  // 0 when nothing runs

 private:
  struct Running {
    ColliderAnimationCurveTransformDataFp clip;
    Fp time;
  };

  OrderedMap<std::string, std::string> lastPlayed;  // clips by part, also when they have ended
  OrderedMap<std::string, Running> running;
};

}  // namespace zarn
