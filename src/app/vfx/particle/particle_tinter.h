#pragma once

#include "app/vfx/vfx_effect_base.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/core/list.h"

namespace zarn {
class ParticleSystem;
}

namespace zarn::Moxa::VFX {

enum class InterpolatorType : int32_t { None = 0, ShapeRadius = 1 };

// A value of a particle system over time.
class ParticleInterpolatorBase : public Object {
 public:
  float m_delay = 0;
  float m_duration = 0;  // of one pass
  int32_t m_loops = 1;   // passes; 0 counts as 1, and below 0 it never ends
  UNSAVED Ptr<ParticleSystem> m_particle;

  PROPERTY bool IsValid() const { return static_cast<bool>(m_particle); }
  PROPERTY bool IsInfinite() const { return m_loops < 0; }
  PROPERTY float Delay() const { return m_delay; }
  float GetTotalTime() const;
  float GetCurveVal(float elapsed, const AnimationCurve& curve, float start, float end) const;

  virtual void CopyFrom(const ParticleInterpolatorBase& other);
  virtual void SetElapseTime(float) {}
  virtual void Init(Ptr<ParticleSystem> particles) { m_particle = particles; }
  virtual void Stop() { ResetVal(); }
  virtual void Start() { RecordVal(); }
  virtual void RecordVal() {}
  virtual void ResetVal() {}
};

class ParticleInterpolatorFloat : public ParticleInterpolatorBase {
 public:
  AnimationCurve m_curve;
  float m_start = 0, m_end = 0;
  bool m_curveControl = false;  // otherwise it stays at the start

  PROPERTY virtual float Target() const { return value; }
  virtual void SetTarget(float target) { value = target; }
  void SetElapseTime(float seconds) override;
  void RecordVal() override;
  void ResetVal() override;

 private:
  float value = 0;
  float restoreVal = 0;
};

class ParticleInterpolatorShapeRadius : public ParticleInterpolatorFloat {
 public:
  PROPERTY float Target() const override;  // -1 without a system
  void SetTarget(float target) override;
};

// Runs one of them.
class ParticleInterpolatorController : public Object {
 public:
  enum class EStatus : int32_t { idle = 0, wait = 1, playing = 2, pause = 3, ended = 4 };

  // First, also where it is copied: it makes the interpolator, whose values follow.
  SAVED PROPERTY InterpolatorType Type() const { return m_type; }
  void SetType(InterpolatorType type);
  Ref<ParticleInterpolatorBase> m_interpolator = MakeRef<ParticleInterpolatorBase>();

  PROPERTY float Duration() const { return m_interpolator ? m_interpolator->GetTotalTime() : 0; }
  PROPERTY bool IsValid() const { return m_interpolator && m_interpolator->IsValid(); }
  void Init(Ptr<ParticleSystem> particles);
  void Start();
  void Restart();
  void Stop();
  void Pause(bool pause);
  void GoTo(float time);
  void DoUpdate(bool late, float deltaTime);
  void OnTypeChange(InterpolatorType type);

 private:
  InterpolatorType m_type = InterpolatorType::None;
  float elapseTime = 0;
  EStatus status = EStatus::idle;
};

// Animates a particle system, and puts back what it has changed.
class ParticleTinter : public VFXEffectBase, public ITagedTinter {
 public:
  std::string m_tag;
  Ptr<ParticleSystem> targetParticle;  // the object's own, when there is no other
  List<Ref<ParticleInterpolatorController>> ParticleInterpolators;

  PROPERTY std::string Tag() const override { return m_tag; }
  void SetTag(const std::string& tag) override { m_tag = tag; }
  PROPERTY float Duration() const override;
  void Restart(Ptr<IEffectContext>) override { Play(); }
  void Play();
  void Stop() override;
  void Pause(bool pause) override;
  void Kill() override { Stop(); }
  void DoUpdate(bool late, float deltaTime) override;
  static Ref<ParticleInterpolatorController> CustomAddFunction() { return MakeRef<ParticleInterpolatorController>(); }

  HIDDEN void Awake() override;
};

}  // namespace zarn::Moxa::VFX
