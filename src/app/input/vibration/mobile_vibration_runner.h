/*
 * Holds the response curves of phones and the runner that plays patterns on the phone's motor.
 * Settings, presets and curves are references that can be replaced, while the list of running
 * patterns and the last style sent stay private. The private Update decides when something is to
 * be sent and hands it to the virtual Drive, so a derived class can change the output without
 * touching the timing.
 */
#pragma once

#include "app/input/vibration/vibration_runner.h"

namespace zarn {

enum class PhoneType : int32_t { IOS = 0, Android = 1 };

// How a phone's motor answers, as curves from 0 to 1.
struct MobilePhoneValueRemapData {
  zarn::PhoneType phoneType = zarn::PhoneType::Android;
  AnimationCurve vibrationStrengthRemapCurve, vibrationSharpnessRemapCurve;

  PROPERTY zarn::PhoneType PhoneType() const { return phoneType; }
  float RemapVibrationStrength(float value) const { return vibrationStrengthRemapCurve.Evaluate(value); }
  float RemapVibrationSharpness(float value) const { return vibrationSharpnessRemapCurve.Evaluate(value); }
};

class MobilePhoneValueRemap : public DataAsset {
 public:
  List<MobilePhoneValueRemapData> phoneValueRemapData;

  // Gives the first entry of that type. The pointer leads into the list above, so it holds only
  // until that list changes.
  HIDDEN const MobilePhoneValueRemapData* GetPhoneValueRemapData(PhoneType phoneType) const;  // null: there is none
};

// Plays vibrations on the phone itself. That has one motor, with five styles from weak to strong.
class MobileVibrationRunner : public Component, public IVibrationRunner {
 public:
  using Settings = Plexin::Extensions::VibrationSettings;
  using IVibrationRunner::Execute;

  Ref<Settings> vibrationSettings = MakeRef<Settings>();
  Ref<JoystickVibrationPresets> presets;
  Ref<MobilePhoneValueRemap> phoneValueRemap;

  PROPERTY Ref<Settings> VibrationSettings() const { return vibrationSettings; }
  // Must not be null, since Execute and the mixing read the settings untested. Start hands over
  // the object that is set at that time; replacing it here doesn't tell the game settings.
  void SetVibrationSettings(Ref<Settings> settings) { vibrationSettings = settings; }
  PROPERTY Ref<JoystickVibrationPresets> Presets() const override { return presets; }
  void Execute(int32_t playerId, Channel channel, Ref<Pattern> pattern, float attenuation = 1) override;
  void RestoreSettings() { vibrationSettings->Restore(); }

  HIDDEN void Start() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override { Stop(); }

 protected:
  // Below the styles 0 to 4, because 0 is already a vibration.
  static constexpr int32_t none = -1;
  virtual void Drive(int32_t style, float strength);  // none: stops

 private:
  struct Running {
    Ref<Pattern> vibration;
    float attenuation = 1;
    // 1.2 for short patterns, otherwise 1; chosen once when the pattern is queued.
    float mobileScale = 1;
    float elapsedTime = 0;
  };

  void Update() override;
  float TakeStrength();
  void Stop();

  List<Running> activeContexts;
  // Asked anew at each OnEnable; it chooses between the two kinds of native calls in Drive.
  bool m_supportsMiHaptic = false;
  // Counts on through silence, as Stop doesn't reset it. It starts at 0, so the very first style
  // also waits until more than 0.1 s have gone by.
  float m_lastUpdateForceTouchTimer = 0;     // since the style has changed
  int32_t m_lastForceTouchLevel = none;
};

}  // namespace zarn
