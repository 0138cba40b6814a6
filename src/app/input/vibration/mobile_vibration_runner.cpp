/*
 * Mixes the running patterns into one strength from 0 to 1, bends it by the phone's curve and
 * turns it into a style for the native vibration calls. Execute filters by channel and queues;
 * Update does the rest, and sends a style only when it differs from the last one and enough time
 * has passed. The last style sent is shared by Update and Stop, so that neither repeats a call.
 */
#include "app/input/vibration/mobile_vibration_runner.h"

#include <algorithm>

#include "engine/core/number.h"
#include "framework/native/native_interface.h"
#include "framework/time/clocks.h"
#include "host/settings/settings_manager.h"

namespace zarn {

using Moxa::Native::NativeInterface;

const MobilePhoneValueRemapData* MobilePhoneValueRemap::GetPhoneValueRemapData(PhoneType phoneType) const {
  const auto found = std::ranges::find(phoneValueRemapData, phoneType, &MobilePhoneValueRemapData::phoneType);
  return found == phoneValueRemapData.end() ? nullptr : &*found;
}

void MobileVibrationRunner::Start() {
  if (const auto settings = SettingsManager::Instance())
    settings->GameSettings->SetMobileVibrationSettings(vibrationSettings);
}

void MobileVibrationRunner::OnEnable() { m_supportsMiHaptic = NativeInterface::External_SupportsXiaoMiHaptic(); }

void MobileVibrationRunner::Execute(int32_t, Channel channel, Ref<Pattern> pattern, float attenuation) {
  if (!pattern || (vibrationSettings->channels & static_cast<int32_t>(channel)) == 0) return;
  // Exactly 0.75 s still counts as short. The duration must be read before the next line moves the
  // pattern away.
  const float scale = pattern->FinalDuration() <= 0.75f ? 1.2f : 1;  // short ones are hardly felt
  activeContexts.push_back({std::move(pattern), attenuation, scale});
}

float MobileVibrationRunner::TakeStrength() {
  float left = 0, right = 0;
  for (size_t i = activeContexts.size(); i-- > 0;) {
    Running& one = activeContexts[i];
    one.elapsedTime += Moxa::GameTime::unscaledDeltaTime();
    if (one.elapsedTime >= one.vibration->FinalDuration()) activeContexts.RemoveAt(i);
    else one.vibration->Evaluate(one.elapsedTime, left, right, one.attenuation, one.mobileScale);
  }
  // Half the sum is the mean of both motors: left 1 and right 0 at full strength give 0.5. The
  // clamp is needed as a scale of 1.2 can lift levels above 1, and the curve is to be read between
  // 0 and 1.
  const float strength = std::clamp((left + right) * vibrationSettings->Strength() * 0.5f, 0.0f, 1.0f);
  const auto* phone = phoneValueRemap ? phoneValueRemap->GetPhoneValueRemapData(PhoneType::Android) : nullptr;
  return phone ? phone->RemapVibrationStrength(strength) : strength;
}

void MobileVibrationRunner::Update() {
  m_lastUpdateForceTouchTimer += Moxa::GameTime::unscaledDeltaTime();
  // Without patterns the curve isn't asked, so silence doesn't depend on its value at 0.
  const float strength = activeContexts.empty() ? 0 : TakeStrength();
  if (strength < 0.01f) return Stop();
  // A strength of 0.1 gives 0.4 and so style 0, which still vibrates; stopping is none. Halves go
  // to the even number: 0.375 gives 1.5 and style 2, 0.625 gives 2.5 and style 2 too.
  const int32_t style = std::clamp(RoundHalfEven(strength * 4), 0, 4);
  // A change that comes too early isn't lost: the last level stays as it was, so the next Update
  // compares again.
  if (style == m_lastForceTouchLevel || m_lastUpdateForceTouchTimer <= 0.1f) return;
  Drive(style, strength);
  m_lastUpdateForceTouchTimer = 0;
  m_lastForceTouchLevel = style;
}

void MobileVibrationRunner::Stop() {
  // Update comes here on each silent frame; the exchange lets only the first of them reach the
  // native side.
  if (std::exchange(m_lastForceTouchLevel, none) != none) Drive(none, 0);
}

void MobileVibrationRunner::Drive(int32_t style, float strength) {
  // This call takes none like a style, as -1, and has no use for the strength.
  if (m_supportsMiHaptic) NativeInterface::External_XiaoMiHapticVibrate(style);
  else if (style == none) NativeInterface::External_StopAndroidForceTouch();
  else NativeInterface::External_UpdateAndroidForceTouchStyle(style, strength);
}

}  // namespace zarn
