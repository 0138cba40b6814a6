/*
 * Changes values of a particle system over time. The tinter passes starts, steps and stops to its
 * controllers; each one keeps the elapsed time and status of one interpolator, which works out the
 * value and writes it. The interpolator records the present value when playing begins and writes
 * the recorded one back on Stop or at the end. A controller does nothing in its steps until Init
 * has given its interpolator a particle system.
 */
#include "app/vfx/particle/particle_tinter.h"

#include <cmath>

#include "engine/anim/particles/particle_system.h"

namespace zarn::Moxa::VFX {

// ---- Values

float ParticleInterpolatorBase::GetTotalTime() const {
  if (m_loops < 0) return 0;
  // Delay 0.5, duration 2 and 3 loops give 6.5; 0 loops give 2.5.
  return m_delay + m_duration * static_cast<float>(std::max(m_loops, 1));
}

float ParticleInterpolatorBase::GetCurveVal(float elapsed, const AnimationCurve& curve, float start, float end) const {
  if (m_duration <= 0 || curve.keys.empty()) return 0;
  const float within = std::fmod(elapsed, m_duration) / m_duration;
  // The curve is stretched to one pass: at 2.5 with a duration of 2, a quarter is done, so a curve
  // whose last key is at 4 is read at 1.
  const float value = curve.Evaluate(within * curve.keys.back().time);
  return start + (end - start) * std::clamp(value, 0.0f, 1.0f);
}

void ParticleInterpolatorBase::CopyFrom(const ParticleInterpolatorBase& other) {
  m_delay = other.m_delay;
  m_duration = other.m_duration;
  m_loops = other.m_loops;
  m_particle = other.m_particle;
}

void ParticleInterpolatorFloat::SetElapseTime(float seconds) {
  if (seconds < m_delay) return;
  SetTarget(m_curveControl ? GetCurveVal(seconds - m_delay, m_curve, m_start, m_end) : m_start);
}
void ParticleInterpolatorFloat::RecordVal() {
  if (IsValid()) restoreVal = Target();
}
void ParticleInterpolatorFloat::ResetVal() {
  if (IsValid()) SetTarget(restoreVal);
}

float ParticleInterpolatorShapeRadius::Target() const { return IsValid() ? m_particle->shape.radius : -1; }
void ParticleInterpolatorShapeRadius::SetTarget(float target) {
  if (IsValid()) m_particle->shape.radius = target;
}

// ---- Running

void ParticleInterpolatorController::SetType(InterpolatorType type) {
  if (type == m_type) return;
  m_type = type;
  OnTypeChange(type);
}

void ParticleInterpolatorController::OnTypeChange(InterpolatorType type) {
  Ref<ParticleInterpolatorBase> made;
  if (type == InterpolatorType::None) made = MakeRef<ParticleInterpolatorFloat>();
  else if (type == InterpolatorType::ShapeRadius) made = MakeRef<ParticleInterpolatorShapeRadius>();
  else return;
  // Timing and particle system carry over, so no new Init is needed; the curve and its ends start
  // from their defaults.
  if (m_interpolator) made->CopyFrom(*m_interpolator);
  m_interpolator = made;
}

void ParticleInterpolatorController::Init(Ptr<ParticleSystem> particles) {
  if (m_interpolator) m_interpolator->Init(particles);
}

void ParticleInterpolatorController::DoUpdate(bool late, float deltaTime) {
  if (!IsValid() || late || status == EStatus::pause || status == EStatus::ended) return;
  elapseTime += deltaTime;
  if (elapseTime < m_interpolator->m_delay) {
    status = EStatus::wait;
    return;
  }
  if (!m_interpolator->IsInfinite() && elapseTime > m_interpolator->GetTotalTime()) {
    // A step can jump from the delay past the end. Then nothing was recorded, and a reset would
    // write a stale value.
    const bool hasChanged = status == EStatus::playing;
    status = EStatus::ended;
    if (hasChanged) m_interpolator->Stop();
    return;
  }
  if (status != EStatus::playing) {
    m_interpolator->Start();
    status = EStatus::playing;
  }
  // The step of 0 from Start only records; the first write comes with time that passes.
  if (deltaTime > 0) m_interpolator->SetElapseTime(elapseTime);
}

void ParticleInterpolatorController::Start() {
  status = EStatus::wait;
  DoUpdate(false, 0);
}

void ParticleInterpolatorController::Stop() {
  // Only what it has changed is put back.
  if ((status == EStatus::playing || status == EStatus::pause) && IsValid() && elapseTime >= m_interpolator->m_delay) {
    // A pause during the delay has recorded nothing, which the comparison with the delay tells
    // apart.
    m_interpolator->Stop();
  }
  status = EStatus::idle;
  elapseTime = 0;
}

void ParticleInterpolatorController::Restart() {
  // The old value has to be back before Start records, or the animated one would be taken for it.
  Stop();
  Start();
}

void ParticleInterpolatorController::GoTo(float time) {
  Restart();
  DoUpdate(false, time);
}

void ParticleInterpolatorController::Pause(bool pause) {
  if (pause) {
    if (status == EStatus::wait || status == EStatus::playing) status = EStatus::pause;
    return;
  }
  Start();
}

// ---- Of an effect

void ParticleTinter::Awake() {
  if (!targetParticle) targetParticle = GetComponent<ParticleSystem>();
  for (const auto& controller : ParticleInterpolators) {
    // Controllers added later have no particle system until their own Init.
    if (controller && targetParticle) controller->Init(targetParticle);
  }
}

float ParticleTinter::Duration() const {
  float longest = 0;
  for (const auto& controller : ParticleInterpolators) {
    // Endless ones report 0 and so count for nothing here.
    if (controller) longest = std::max(longest, controller->Duration());
  }
  return longest;
}

void ParticleTinter::Play() {
  if (!targetParticle) return;
  for (const auto& controller : ParticleInterpolators) {
    if (controller) controller->Restart();
  }
}

void ParticleTinter::DoUpdate(bool late, float deltaTime) {
  for (const auto& controller : ParticleInterpolators) {
    if (controller) controller->DoUpdate(late, deltaTime);
  }
}

void ParticleTinter::Stop() {
  for (const auto& controller : ParticleInterpolators) {
    if (controller) controller->Stop();
  }
}

void ParticleTinter::Pause(bool pause) {
  for (const auto& controller : ParticleInterpolators) {
    if (controller) controller->Pause(pause);
  }
}

}  // namespace zarn::Moxa::VFX
