/*
 * Moves the camera by curves, by noise or by another object's place. A manual control sets the
 * director's Mode and writes the position itself, until ReleaseControl gives the mode back.
 * Relative effects leave the mode alone and write the local position of a motor, which the motor
 * component adds up with the others. The shaker and the growing vector touch no object; their
 * caller passes in the frame time.
 */
#include "app/battle/camera/camera_effects.h"

#include <algorithm>
#include <random>

#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_params.h"
#include "fixed/fp_extra.h"
#include "framework/native/criteria.h"
#include "framework/time/clocks.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::GameTime;

}  // namespace

// Leaves value as it was when the time is outside, so a caller can pass in the coordinate it
// already has. What the curve gives is cut to 0 to 1: from (1, 2) to (3, 6), at time 2 with a
// share of 0.5, the value is 4.
bool CurvePart::GetVal(float time, float& value) const {
  const float length = EndPoint.x - StartPoint.x;
  if (length <= 0 || time < StartPoint.x || time > EndPoint.x) return false;
  value = StartPoint.y + (EndPoint.y - StartPoint.y) * Clamp01(Curve.Evaluate((time - StartPoint.x) / length));
  return true;
}

// ---- Manual control

void CameraManualControl::ResetControls(const List<Ref<CurvePart>>& controls) {
  // Cloned, so that SetControlVal can move the end points without touching the caller's parts.
  Controls.clear();
  for (const Ref<CurvePart>& part : controls) Controls.push_back(part->Clone());
}

void CameraManualControl::Play() {
  const Ptr<CameraDirector> director = CameraDirector::Cur;
  if (!director) return;
  director->Mode = CameraControlMode::ManualFull;
  m_passTime = 0;
  m_lastPos = director->transform().position();
  m_maxTime = 0;
  for (const Ref<CurvePart>& part : Controls) m_maxTime = std::max(m_maxTime, part->EndPoint.x);
}

void CameraManualControl::SetControlVal(int32_t index, bool start, float value) {
  if (index < 0 || index >= Controls.Count()) return;
  (start ? Controls[index]->StartPoint : Controls[index]->EndPoint).y = value;
}

void CameraManualControl::ReleaseControl() {
  if (CameraDirector::Cur) CameraDirector::Cur->Mode = CameraControlMode::BaseLogic;
}

void CameraManualControl::Update() {
  const Ptr<CameraDirector> director = CameraDirector::Cur;
  if (m_passTime < 0 || !director) return;
  // Held at the latest end, which GetVal still accepts, so that the part ending last is read at
  // its very end: 1.99 + 0.02 with a maximum of 2 gives 2.
  m_passTime = std::min(m_passTime + GameTime::deltaTime(), m_maxTime);
  for (const Ref<CurvePart>& part : Controls) {
    float& axis = part->Part == CurvePart::EPart::X   ? m_lastPos.x
                  : part->Part == CurvePart::EPart::Y ? m_lastPos.y
                                                      : m_lastPos.z;
    part->GetVal(m_passTime, axis);
  }
  director->transform().SetPosition(m_lastPos);
  if (m_passTime < m_maxTime) return;
  Stop();
  if (!FinishKeepControl) ReleaseControl();
}

Ref<CameraDialogParam> CameraDialogConf::GetParam(const std::string& tag) const {
  const EPlatformType wanted = Moxa::Criteria::UseMobileUI ? EPlatformType::Mobile : EPlatformType::Pc;
  Ref<CameraDialogParam> any, byDefault;
  // An exact match wins at once. Otherwise the last entry with this tag and platform None counts,
  // then the last of DefaultTag for the wanted platform; null if there is neither.
  for (const Ref<CameraDialogParam>& entry : Sets) {
    if (entry->Tag == tag && entry->Platform == wanted) return entry;
    if (entry->Tag == tag && entry->Platform == EPlatformType::None) any = entry;
    if (entry->Tag == DefaultTag && entry->Platform == wanted) byDefault = entry;
  }
  return any ? any : byDefault;
}

// ---- Motors

Vector3 CameraRelativeMotor::Sum(const List<Ptr<Transform>>& motors) {
  Vector3 sum;
  for (const Ptr<Transform>& motor : motors) {
    if (motor) sum += motor->localPosition();
  }
  return sum;
}

void CameraRelativeMotor::Reset() {
  for (const auto* motors : {&PointMotors, &CameraMotors, &EffectCameraMotors}) {
    for (const Ptr<Transform>& motor : *motors) {
      if (motor) motor->SetLocalPosition({});
    }
  }
}

float CurveData::GetCurValue(float ratio) const { return StartVal + (EndVal - StartVal) * Clamp01(Curve.Evaluate(ratio)); }

Ptr<Transform> CameraRelativeEffect::Target() {
  const Ptr<CameraDirector> director = CameraDirector::Cur;
  // Looked up once and kept, so a later change of Channel or Type has no effect while m_target is
  // set.
  if (m_target || !director || !director->RelativeMotor) return m_target;
  const CameraRelativeMotor& motor = *director->RelativeMotor;
  const List<Ptr<Transform>>& motors = Type == TargetType::FocusPoint ? motor.PointMotors : motor.CameraMotors;
  if (Channel < 0 || Channel >= motors.Count()) Channel = 0;
  return m_target = motors.empty() ? nullptr : motors[Channel];
}

void CameraRelativeEffect::OnEnable() {
  if (PlayOnEnable) Play();
}

void CameraRelativeEffect::OnDisable() {
  m_start = false;
  if (ClearOnDisable && Target()) Target()->SetLocalPosition({});
}

void CameraRelativeEffect::Play() {
  // UpdatePosition divides by Duration, so 0 must not get past here.
  if (Duration == 0 || !Target()) return;
  const Vector3 now = Target()->localPosition();
  X.SetAutoStartValue(now.x);
  Y.SetAutoStartValue(now.y);
  Z.SetAutoStartValue(now.z);
  m_start = true;
  m_startTime = GameTime::time();
  UpdatePosition();
}

void CameraRelativeEffect::Update() {
  if (m_start) UpdatePosition();
}

void CameraRelativeEffect::UpdatePosition() {
  if (!Target()) return;
  const float passed = GameTime::time() - m_startTime;
  // The last step is still written, with the ratio held at 1, so a long frame can't leave the move
  // unfinished.
  if (passed > Duration) m_start = false;
  const float ratio = std::min(passed, Duration) / Duration;
  const Vector3 now = Target()->localPosition();
  Target()->SetLocalPosition({X.Enable ? X.GetCurValue(ratio) : now.x, Y.Enable ? Y.GetCurValue(ratio) : now.y,
                              Z.Enable ? Z.GetCurValue(ratio) : now.z});
}

void CameraRelativeEffect::Stop(bool toEnd) {
  // An effect that has already ended is left alone. The end is EndVal itself, not what the curve
  // gives at 1.
  if (!std::exchange(m_start, false) || !toEnd || !Target()) return;
  const Vector3 now = Target()->localPosition();
  Target()->SetLocalPosition({X.Enable ? X.EndVal : now.x, Y.Enable ? Y.EndVal : now.y, Z.Enable ? Z.EndVal : now.z});
}

// ---- Shaking

PerlinNoiseShaker::PerlinNoiseShaker() {
  static std::minstd_rand random(std::random_device{}());  // only for the eye
  seedX = static_cast<float>(std::uniform_int_distribution(151, 199)(random));
  seedY = static_cast<float>(std::uniform_int_distribution(1, 49)(random));
}

void PerlinNoiseShaker::Shake(float strength, float duration, Vector2 amplitude) {
  if (duration <= 0 || (PvpDefine::IsOnlineMode() && !PvpDefine::CameraShakeEnable())) return;
  range = amplitude;
  power = strength;
  // Power falls evenly over the duration: strength 6 over 2 seconds loses 3 a second. A new shake
  // replaces what is left of the last.
  powerDamping = strength / duration;
}

void PerlinNoiseShaker::Update(Vector3& offset, float delta) {
  // While CamShakeAcive is off the power is kept, so a shake goes on with the rest later. The
  // offset fades meanwhile: a delta of 0.02 leaves 98 percent of it.
  if (!CamShakeAcive || power <= 0) {
    offset = offset * (1 - Clamp01(delta));
    return;
  }
  power -= powerDamping * delta;
  timeCounter += Decay * delta;
  offset = {GetFloat(seedX) * range.x * power, GetFloat(seedY) * range.y * power, 0};
}

float PerlinNoiseShaker::GetFloat(float seed) const {
  return (static_cast<float>(MathFpExtra::PerlinNoise(Fp(seed), Fp(timeCounter))) - 0.5f) * 2;
}

Ptr<Transform> CameraAnimControl::Target() {
  if (!m_cameraTrans && CameraDirector::Cur) m_cameraTrans = &CameraDirector::Cur->transform();
  return m_cameraTrans;
}

void CameraAnimControl::Update() {
  if (Target()) Target()->SetPosition(transform().position());
}

void SmoothTimeExtra::Start() {
  // Refreshed at once, so Cur fits before the first Update. With ChangeTime 0 it is Target right
  // away.
  RemainTime = ChangeTime;
  Refresh();
}

void SmoothTimeExtra::Update(float delta) {
  if (RemainTime <= 0) return;
  RemainTime = std::max(RemainTime - delta, 0.0f);
  Refresh();
}

void SmoothTimeExtra::Refresh() {
  // With ChangeTime 2 and 0.5 left, the curve is read at 0.75.
  Cur = ChangeTime > 0 ? Target * Clamp01(Curve.Evaluate((ChangeTime - RemainTime) / ChangeTime)) : Target;
}

}  // namespace zarn
