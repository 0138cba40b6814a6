/*
 * Plays a list of interpolators on one object through a single InterpolatorSet. Restart in the
 * base asks the subclass for the target and the list, through FindTarget and Interpolators, while
 * stop, pause, kill and time scale go straight to the set.
 */
#pragma once

#include "app/vfx/interpolator_extend.h"
#include "app/vfx/vfx_effect_base.h"

namespace zarn::Moxa::VFX {

// Base of elements that animate one object.
class ObjectTinter : public VFXEffectBase {
 public:
  void Restart(Ptr<IEffectContext> context) override;
  void Stop() override { interpolatorSet.Stop(); }
  void Pause(bool pause) override { interpolatorSet.Pause(pause); }
  void Kill() override { interpolatorSet.Kill(); }
  void UpdateTimeScale() override { interpolatorSet.SetTimeScale(m_timeScale); }

 protected:
  virtual Ptr<NamedObject> FindTarget() = 0;  // null: nothing happens
  virtual const InterpolatorList& Interpolators() const = 0;

  // Bound to a target only by Restart; when FindTarget returns null, it stays as it was.
  VFXInterpolator::InterpolatorSet interpolatorSet;
};

// The battle's camera.
class CameraTinter : public ObjectTinter {
 public:
  InterpolatorList CameraInterpolators;
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

 protected:
  Ptr<NamedObject> FindTarget() override;
  const InterpolatorList& Interpolators() const override { return CameraInterpolators; }
};

// Fields of any object, by their names.
class ReflectionTinter : public ObjectTinter {
 public:
  Ptr<NamedObject> m_target;
  InterpolatorList ReflectionInterpolators;

  // This one reports the length of its list, while CameraTinter keeps the base's 0.
  PROPERTY float Duration() const override { return InterpolatorExtend::GetDuration(ReflectionInterpolators); }
  static Ref<VFXInterpolator::InterpolatorBase> CustomAddFunction();

 protected:
  Ptr<NamedObject> FindTarget() override { return m_target; }
  const InterpolatorList& Interpolators() const override { return ReflectionInterpolators; }
};

}  // namespace zarn::Moxa::VFX
