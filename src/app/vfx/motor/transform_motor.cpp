/*
 * Moves transforms on behalf of effects. Motors wait in a registry by tag; a proxy inside an
 * effect looks them up, or asks the context for one, and plays its own interpolators on them. Each
 * start marks the motor with its proxy, and later stops, pauses and time scales reach only motors
 * that still carry the mark. The last class moves nothing itself but sends events for the camera.
 */
#include "app/vfx/motor/transform_motor.h"

#include "app/render/animation/object_interpolators.h"
#include "framework/data/data_binding.h"
#include "host/settings/settings_manager.h"
#include "math/support/pvp_define.h"

namespace zarn::Moxa::VFX {

using VFXInterpolator::TransformPositionInterpolator;

void TransformMotor::SetTag(const std::string& tag) {
  // Must come first, as it looks under the old tag.
  Unregister();
  m_tag = tag;
  Register();
}

void TransformMotor::Play(const InterpolatorList& interpolators) {
  // A proxy with an empty list thus runs what the motor itself holds.
  m_interpolatorSet.Init(m_target, interpolators.empty() ? TransformInterpolators : interpolators);
  m_interpolatorSet.SetTimeScale(m_timeScale);
  m_interpolatorSet.Restart();
}

Ref<VFXInterpolator::InterpolatorBase> TransformMotor::CustomAddFunction() {
  return MakeRef<TransformPositionInterpolator>();
}

// ---- Of an effect

void TransformMotorProxy::Scale(float factor) {
  // Instances of an effect may share what its template holds.
  if (!std::exchange(m_ownsInterpolators, true)) {
    TransformInterpolators = InterpolatorExtend::CloneAllInterpolators(TransformInterpolators);
  }
  for (const auto& interpolator : TransformInterpolators) {
    auto* move = dynamic_cast<TransformPositionInterpolator*>(interpolator.Get());
    if (move == nullptr) continue;
    // With factor 0.5 a way from 0 to 4 ends at 2; other kinds of interpolator stay as they are.
    move->startValue = move->startValue * factor;
    move->endValue = move->endValue * factor;
  }
}

void TransformMotorProxy::Restart(Ptr<IEffectContext> context) {
  if (m_tag == "Camera" && PvpDefine::IsOnlineMode() && !PvpDefine::CameraShakeEnable()) return;
  // Before the list changes, or the motors of the last run would go on.
  Stop();
  if (!m_tag.empty()) {
    const List<Ptr<TransformMotor>>* found = TransformMotor::Find(m_tag);
    m_motor.clear();
    if (found != nullptr) m_motor = *found;
  } else if (context != m_prevPoint || m_motor.empty()) {
    m_prevPoint = context;
    m_motor.clear();
    if (const auto motor = context ? context->GetMotor() : nullptr) m_motor.push_back(motor);
  }
  if (!m_CameraShakeModified && ControlByCameraShakeStrength && m_tag.starts_with("Camera") &&
      !TransformInterpolators.empty()) {
    const auto settings = SettingsManager::Instance();
    // Once per instance, since the factor stays in the values and would otherwise be applied again
    // at each start.
    Scale(settings ? settings->CameraSettings->ShakeStrength() : 1);
    m_CameraShakeModified = true;
  }
  if (m_motor.empty()) return;
  const bool isMirrored = m_syncFlipAtTransform && transform().lossyScale().x < 0;
  // A second change of sign restores the values: 3 becomes -3 when mirrored and 3 again when not.
  if (isMirrored != m_isFliped) Scale(-1);
  m_isFliped = isMirrored;
  for (int i = 0; i < m_motor.Count(); ++i) {
    const Ptr<TransformMotor> motor = m_motor[i];
    if (!motor) continue;
    motor->Play(TransformInterpolators);
    motor->SetUserData(this);
    motor->SetTimeScale(m_timeScale);
  }
}

// Those that no other effect has taken over.
template <class F> void TransformMotorProxy::ForDriven(F&& call) {
  for (int i = 0; i < m_motor.Count(); ++i) {
    const Ptr<TransformMotor> motor = m_motor[i];
    // If effect B starts a motor after A did, a late Stop of A leaves it alone.
    if (motor && motor->GetUserData<TransformMotorProxy>() == this) call(*motor);
  }
}

void TransformMotorProxy::Stop() {
  ForDriven([](TransformMotor& motor) { motor.Stop(); });
}
void TransformMotorProxy::Pause(bool pause) {
  ForDriven([&](TransformMotor& motor) { motor.Pause(pause); });
}
void TransformMotorProxy::UpdateTimeScale() {
  ForDriven([&](TransformMotor& motor) { motor.SetTimeScale(m_timeScale); });
}

void TransformTargetProxy::Restart(Ptr<IEffectContext> context) {
  const Ptr<TransformMotor> motor = context ? context->GetMotor() : nullptr;
  if (!motor) return;
  Core::DataBinding::TriggerEvent("Camera/TargetStart",
                                  {Ptr<Transform>(&motor->transform()), m_attackerTime, m_initY, m_initZ});
}

void TransformTargetProxy::Stop() { Core::DataBinding::TriggerEvent("Camera/TargetEnd", {}); }

}  // namespace zarn::Moxa::VFX
