#pragma once

#include <array>

#include "app/input/vibration/joystick_vibration_runner.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui/graphics/label.h"

// For whoever tunes how joysticks vibrate.
namespace zarn {

// Drives the motors directly, through the curves under test.
class JoystickMotorCalibrationTool : public Component {
 public:
  int32_t levelSteps = 0;  // below 2: any level
  Ref<JoystickMotorCalibrations> calibrations;
  float motorLevel = 1, duration = 1;  // of a single vibration, in seconds
  Ptr<Slider> sliderLevel, sliderDuration;
  Ptr<Label> textLevelValue, textDurationValue;
  List<Ptr<Label>> textMotorLevelInputs, textMotorLevelOutputs;  // what is wanted and what runs, for each motor

  HIDDEN void Awake() override;

 private:
  void Update() override;
  void OnLevelChanged(float value);
  void OnDurationChanged(float value);
  void Drive(const Ref<Plexin::Controller>& joystick, int32_t motor);
  float InSteps(float level) const;

  std::array<float, 2> motorLevelsOld{};
};

// Plays a preset when its action is pressed.
class JoystickVibrationTest : public JoystickVibrationRunner {
 public:
  float attenuation = 1;
  std::string presetName;

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void OnStart(List<Ref<Plexin::Controller>>);
};

}  // namespace zarn
