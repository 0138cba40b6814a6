#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// A scripted movement of an actor.
class ActorMotion : public Object {
 public:
  Ptr<ActorMotionMgr> Owner;
  Fp Time;
  bool Ended = false;
  bool IsActiveAction = true;  // its own movement, which buffs scale
  bool CanInterrupt = true;    // it ends when the action changes
  bool InheriteRemainingSpeedWhenMotionEnds = false;
  std::string Tag;

  virtual void InitWithParams(Ptr<ActorMotionMgr> owner, const AddMotionData& motionData);
  virtual void TickFrame(Fp deltaTime, Fp2& deltaMove);
  virtual void OnRecycle();

 protected:
  struct Step {
    Fp from, to;  // parts of the whole duration
  };
  Step Advance(Fp deltaTime, Fp duration);
  Fp2 GetTargetPosByOffset(Ptr<ActorBase> targ, ActorBindPos bindPos, Fp2 offsetByCasterDir, Fp2 offsetByTargetDir);
  void refreshOriginPos(MotionCurveOrigin origin, ActorBindPos bindPos, Fp2& refOriginPos);
};

class ActorMotionMgr : public Object {
 public:
  struct FrameUpdateResult {
    int32_t MotionCount = 0, MotionRemainCount = 0, JustEndedCount = 0;
    Fp2 DeltaMoveActive, DeltaMovePassive, InheritVelocity;

    void Clear() { *this = {}; }
  };

  Ptr<ActorBase> Owner;
  List<Ref<ActorMotion>> MotionList;
  bool EnableFriction = true, IsGrounded = true, MotionEndFlag = false;  // for scripts
  FrameUpdateResult m_FrameUpdateRes;

  explicit ActorMotionMgr(Ptr<ActorBase> owner) : Owner(owner) {}
  const FrameUpdateResult& Update(Fp startTime, Fp endTime);
  Ptr<ActorMotion> CreateMotion(Ptr<AddMotionData> motionData);
  void OnActionChanged();
  void Clear();
  void StopByTag(const std::string& tag);
  const List<Ptr<ActorMotion>>& FindByTag(const std::string& tag);  // valid until the next call
  bool StopMotionAndConvertToPhysicalVelocity(Ptr<ActorMotion> motion, Fp2& remainVel);
  bool IsAllMotionEnded() const;
  void DebugDump(std::string&) {}

 private:
  template <class F> void Drop(F&& isMeant);
  List<Ptr<ActorMotion>> found;
};

struct ActorMotionFactory {
  static Ref<ActorMotion> CreateMotion(Ptr<AddMotionData> motionData, Ptr<ActorMotionMgr> owner);
  static void ReleaseMotion(Ref<ActorMotion> motion);
  static void ClearPools();
};

// Motions that scripts start by name.
class MotionDataPresetAsset : public DataAsset {
 public:
  List<Ref<AddMotionDataWithId>> MotionList;

  static Ptr<MotionDataPresetAsset> GetAsset();
};

class MotionDataPresetConfig : public Object {
 public:
  PROPERTY static Ptr<MotionDataPresetConfig> Instance();
  static void ClearCache();
  Ptr<AddMotionData> Find(const std::string& idx) const;
  void ReloadConf();

  HIDDEN OrderedMap<std::string, Ref<AddMotionData>> m_map;
};

}  // namespace zarn
