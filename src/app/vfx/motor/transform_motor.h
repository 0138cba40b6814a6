#pragma once

#include "app/vfx/auto_registerable_vfx.h"
#include "app/vfx/interpolator_extend.h"

namespace zarn::Moxa::VFX {

// Lets effects move a transform: an actor, or under a tag that begins with "Camera" the camera.
class TransformMotor : public AutoRegisterableVFXList<TransformMotor> {
 public:
  std::string m_tag;
  Ptr<Transform> m_target;
  InterpolatorList TransformInterpolators;

  PROPERTY std::string Tag() const override { return m_tag; }
  void SetTag(const std::string& tag) override;
  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(TransformInterpolators); }
  void Restart(Ptr<IEffectContext>) override { Play({}); }
  void Play(const InterpolatorList& interpolators);  // its own, when there are none
  void Stop() override { m_interpolatorSet.Stop(); }
  void Kill() override { m_interpolatorSet.Kill(); }
  void UpdateTimeScale() override { m_interpolatorSet.SetTimeScale(m_timeScale); }
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

 private:
  VFXInterpolator::InterpolatorSet m_interpolatorSet;
};

// In an effect: moves the motors with its tag, or without a tag that of the effect's target.
class TransformMotorProxy : public VFXEffectBase {
 public:
  std::string m_tag;
  InterpolatorList TransformInterpolators;
  bool m_syncFlipAtTransform = false;        // the way is mirrored with the effect
  bool ControlByCameraShakeStrength = false;  // cameras shake as much as the player wants

  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(TransformInterpolators); }
  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
  void Pause(bool pause) override;
  void Kill() override { Stop(); }
  void UpdateTimeScale() override;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction() { return TransformMotor::CustomAddFunction(); }

 private:
  void Scale(float factor);
  template <class F> void ForDriven(F&& call);

  List<Ptr<TransformMotor>> m_motor;
  bool m_isFliped = false;
  bool m_ownsInterpolators = false;
  bool m_CameraShakeModified = false;
};

// In an effect: the camera looks at the effect's target, which scripts do.
class TransformTargetProxy : public VFXEffectBase {
 public:
  float m_attackerTime = 0;
  float m_duration = 0;
  float m_initY = 2.2f, m_initZ = -12;

  PROPERTY float Duration() const override { return m_duration; }
  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override;
};

}  // namespace zarn::Moxa::VFX
