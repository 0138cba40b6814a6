#pragma once

#include "app/battle/action/items/hit_data.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/core/list.h"
#include "math/physics/layer_helper.h"

namespace zarn {

// A visual effect at a point of an actor.
class EffectObjectData : public ActionTimedTriggerer {
 public:
  Fp Start;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  ActionLogicParamString NameEx;
  Fp2 Rotation;               // degrees, drawn between x and y
  Fp2 Scale{1, 1};            // 0 leaves an axis as it is
  Fp2 RandomScale{1, 1};      // one factor for both axes
  bool Binding = false;
  EffectKillMode KillMode = EffectKillMode::OnActorDestroy;
  Fp2 Position;
  bool AbsolutePos = false;   // not read
  ActorBindPos BindPos = ActorBindPos::Center;
  bool RandomPlay = false;    // not read for actions
  bool OnGround = false;
  bool HideEffectWhenNoVisible = false, HideEffectIfNotSelf = false;
  bool CheckExistingByName = false;  // never two of the same
  LayerHelper::ESortingLayer Layer = LayerHelper::ESortingLayer::MidActor;
  Fp OverrideFXLifeTime;
  ActorEffectDirType BindDirType = ActorEffectDirType::None;
  ActorEffectLodCheckType LodCheckType = ActorEffectLodCheckType::Default;

  Fp TimeTrigger() const override { return Start; }
  void SetTimeTrigger(Fp time) override { Start = time; }
  Ref<EffectObjectData> Clone() const;
};

class RemoveCustomDurationEffectData : public ActionTimedTriggerer {
 public:
  Fp Tick;
  Ref<ActionLogicConditionGroup> ConditionGroup;
  std::string Name;

  Fp TimeTrigger() const override { return Tick; }
  void SetTimeTrigger(Fp time) override { Tick = time; }
  Ref<RemoveCustomDurationEffectData> Clone() const;
};

class SonavoxAudio : public ActionItemAtTimeFloat {
 public:
  std::string Cue;
  bool StopWhenChangeAction = false;
  Ref<ActionLogicConditionGroup> ConditionGroup;

  Ref<SonavoxAudio> Clone() const;
};

// A value over the action's time, for scripts.
class ActionValueCurve : public Object {
 public:
  std::string Key;
  AnimationCurve Curve;  // as it is drawn; battles use the next:
  std::optional<AnimationCurveFp> CurveFp;

  HIDDEN void ConvertCurves();

  Ref<ActionValueCurve> Clone() const;
};

class ActorShakeBodyWithTime : public ActionItemAtTimeFloat {
 public:
  ActorShakeBodyData Shake;

  Ref<ActorShakeBodyWithTime> Clone() const { return CopyItem(*this); }
};

class ActorJoystickVibrateWithTime : public ActionItemAtTimeFloat {
 public:
  Ref<JoystickVibrationConfig> Vibrate;

  Ref<ActorJoystickVibrateWithTime> Clone() const { return CopyItem(*this); }
};

struct MobileVibrateData {
  std::string clip;
  int32_t loopCount = 0, loopInterval = 0;
};

// Kept in data; battles don't play it.
class ActorMobileVibrateWithTime : public ActionItemAtTimeFloat {
 public:
  MobileVibrateData config;

  Ref<ActorMobileVibrateWithTime> Clone() const { return CopyItem(*this); }
};

// How solid an actor looks over an action, as a part of its duration.
struct AlphaGradientKeys {
  struct Key {
    float time = 0, alpha = 1;
  };
  List<Key> alphaKeys;

  float Evaluate(float time) const;  // 1 without keys
};

}  // namespace zarn
