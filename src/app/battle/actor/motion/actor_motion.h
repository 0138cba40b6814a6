#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// A scripted movement of an actor. Each kind says in RequiredPropNames what it reads of its data.
class ActorMotion : public Object {
 public:
  Ptr<ActorMotionMgr> Owner;
  Fp Time;
  bool Ended = false;
  bool IsActiveAction = true;  // its own movement, which buffs scale
  bool CanInterrupt = true;    // it ends when the action changes
  bool InheriteRemainingSpeedWhenMotionEnds = false;
  std::string Tag;
  HIDDEN AddMotionType Kind = AddMotionType::None;  // in whose pool it belongs

  virtual void InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData);
  virtual void TickFrame(Fp deltaTime, Fp2& deltaMove);
  virtual void OnRecycle();
  Fp2 GetTargetPosByOffset(Ptr<ActorBase> targ, ActorBindPos bindPos, Fp2 offsetByCasterDir, Fp2 offsetByTargetDir);
  void refreshOriginPos(MotionCurveOrigin origin, ActorBindPos bindPos, Fp2& refOriginPos);

 protected:
  ActorBase& Actor() const;
  // Lets the clock run up to the duration. True when it has come there, which ends the motion; one whose duration
  // is negative only rests until somebody stops it.
  bool RunTo(Fp duration, Fp deltaTime);
};

// Its places are offsets from a point, which may go along with somebody.
class PlacedMotion : public ActorMotion {
 public:
  Fp m_durationSec = 1;
  MotionCurveOrigin m_origin = MotionCurveOrigin::StartPosition;
  MotionCurveDirection m_curveDir = MotionCurveDirection::Global;
  ActorBindPos m_TargetBindPos = ActorBindPos::Origin;
  Fp2 m_originPosCached;
  Fp m_face = 1;

 protected:
  void Read(AddMotionData& data);
  Fp2 PlaceAt(Fp2 offset) const;
};

class ActorMotionMgr : public Object {
 public:
  struct FrameUpdateResult {
    int32_t MotionCount = 0, MotionRemainCount = 0, JustEndedCount = 0;
    Fp2 DeltaMoveActive, DeltaMovePassive, InheritVelocity;  // as the motions wanted it

    void Clear() { *this = {}; }
  };

  Ptr<ActorBase> Owner;
  List<Ref<ActorMotion>> MotionList;
  bool EnableFriction = true, IsGrounded = true, MotionEndFlag = false;  // for scripts
  FrameUpdateResult m_FrameUpdateRes;
  static inline List<Ptr<ActorMotion>> s_ListReturnCache;

  explicit ActorMotionMgr(Ptr<ActorBase> owner);
  FrameUpdateResult Update(Fp startTime, Fp endTime);
  Ptr<ActorMotion> CreateMotion(Ptr<AddMotionData> motionData);
  void OnActionChanged();
  void Clear();
  void StopByTag(const std::string& tag);
  const List<Ptr<ActorMotion>>& FindByTag(const std::string& tag);  // valid until the next call, of any actor
  bool StopMotionAndConvertToPhysicalVelocity(Ptr<ActorMotion> motion, Fp2& remainVel);
  bool IsAllMotionEnded() const;  // one has ended and is still here
  void DebugDump(std::string& sb);

 private:
  template <class F> void Drop(F&& isMeant);
};

struct ActorMotionFactory {
  // Not yet in any list.
  static Ref<ActorMotion> CreateMotion(Ptr<AddMotionData> motionData, Ptr<ActorMotionMgr> owner);
  static void ReleaseMotion(Ref<ActorMotion> motion);
  static void ClearPools();
};

// Motions that scripts start by name.
class MotionDataPresetAsset : public DataAsset {
 public:
  List<Ref<AddMotionDataWithId>> MotionList;

  static Ptr<MotionDataPresetAsset> GetAsset();
  void OnValidate();  // makes the curves that battles use of those that are drawn
};

class MotionDataPresetConfig : public Object {
 public:
  HIDDEN static inline Ref<MotionDataPresetConfig> s_Instance;
  HIDDEN OrderedMap<std::string, Ref<AddMotionData>> m_map;
  List<Ref<MotionDataPresetAsset>> m_AssetList;  // kept loaded

  PROPERTY static Ptr<MotionDataPresetConfig> Instance();
  static void ClearCache();
  Ptr<AddMotionData> Find(const std::string& idx) const;
  void ReloadConf();
};

}  // namespace zarn
