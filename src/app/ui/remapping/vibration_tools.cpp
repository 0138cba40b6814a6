/*
 * Lets whoever tunes vibration drive the motors of the joystick used last, and start a preset by
 * hand. The calibration tool reads a force axis and a button for both motors in Update, passes the
 * wanted level through the calibrations and hands the result to the motor. Its sliders set the
 * strength and length of a single vibration. The test component listens for one action from Awake
 * to OnDestroy and plays its preset.
 */
#include "app/ui/remapping/vibration_tools.h"

#include <cmath>

#include "engine/core/format.h"
#include "engine/core/nearly_equal.h"

namespace zarn {
namespace {

constexpr const char* forceActions[] = {"LeftVibrateForce", "RightVibrateForce"};
constexpr const char* onceActions[] = {"LeftVibrateOnce", "RightVibrateOnce"};

Ref<Plexin::Player> FirstPlayer() {
  const auto package = Plexin::Package::Instance();
  return package ? package->GetPlayer(0) : nullptr;
}

// The sample's own configuration doesn't name these actions.
int32_t FindAction(const std::string& name) {
  const auto package = Plexin::Package::Instance();
  if (!package) return -1;
  for (const Plexin::InputAction& action : package->config->actions)
    if (action.name == name) return action.id;
  return -1;
}

// Rounds to thousandths, so 0.12345 shows as 0.123. A motor without a label is passed over, so the
// lists may be shorter than the number of motors.
void ShowNumber(const List<Ptr<Label>>& labels, int32_t motor, float level) {
  if (motor < labels.Count() && labels[motor]) labels[motor]->SetText(Format("{0}", std::nearbyint(level * 1000) / 1000));
}

}  // namespace

void JoystickMotorCalibrationTool::Awake() {
  if (sliderLevel) {
    // Set before the listener is added, so this first value doesn't run through OnLevelChanged,
    // which could change levelSteps.
    sliderLevel->SetValue(motorLevel);
    sliderLevel->onValueChanged.Add({this, &JoystickMotorCalibrationTool::OnLevelChanged});
  }
  if (sliderDuration) {
    // The slider counts tenths of a second: a duration of 1 puts it at 10, and 25 on it means 2.5
    // seconds.
    sliderDuration->SetValue(duration * 10);
    sliderDuration->onValueChanged.Add({this, &JoystickMotorCalibrationTool::OnDurationChanged});
  }
}

float JoystickMotorCalibrationTool::InSteps(float level) const {
  const auto steps = static_cast<float>(levelSteps);
  // With 4 steps, 0.6 becomes 2.4, then 2, then 0.5.
  return levelSteps > 1 ? std::nearbyint(level * steps) / steps : level;
}

void JoystickMotorCalibrationTool::OnLevelChanged(float value) {
  // Moving the slider turns free levels into thousandths, for the force axes too, since Drive
  // rounds with the same levelSteps.
  if (levelSteps < 2) levelSteps = 1000;
  motorLevel = InSteps(value);
  if (textLevelValue) textLevelValue->SetText(Format("{0}", motorLevel));
}

void JoystickMotorCalibrationTool::OnDurationChanged(float value) {
  duration = value / 10;
  if (textDurationValue) textDurationValue->SetText(Format("{0}", duration));
}

void JoystickMotorCalibrationTool::Update() {
  const auto package = Plexin::Package::Instance();
  const Ref<Plexin::Controller> joystick = package ? package->lastActiveController() : nullptr;
  if (!joystick || !joystick->CanVibrate() || !calibrations) return;
  for (const int32_t motor : {0, 1}) Drive(joystick, motor);
}

void JoystickMotorCalibrationTool::Drive(const Ref<Plexin::Controller>& joystick, int32_t motor) {
  const Ref<Plexin::Player> player = FirstPlayer();
  const float level = InSteps(player->GetAxis(FindAction(forceActions[motor])));
  float& before = motorLevelsOld[static_cast<size_t>(motor)];
  // Sent only on a change, so that a held level doesn't overwrite a single vibration frame after
  // frame. The button counts only in frames where the force stays the same.
  if (!AreNearlyEqual(level, before)) {
    joystick->SetMotor(motor, calibrations->CalibrateMotorLevel(joystick, motor, level));
    before = level;
    ShowNumber(textMotorLevelInputs, motor, level);
  } else if (player->GetButtonDown(FindAction(onceActions[motor]))) {
    joystick->SetMotor(motor, calibrations->CalibrateMotorLevel(joystick, motor, motorLevel), duration);
    ShowNumber(textMotorLevelInputs, motor, motorLevel);
  }
  ShowNumber(textMotorLevelOutputs, motor, joystick->GetMotor(motor));
}

void JoystickVibrationTest::Awake() {
  if (const auto player = FirstPlayer())
    player->AddButtonDownListener(FindAction("StartVibration"), {this, &JoystickVibrationTest::OnStart});
}

// Names the same action and method as Awake did, so that the player keeps no call into a destroyed
// component.
void JoystickVibrationTest::OnDestroy() {
  if (const auto player = FirstPlayer())
    player->RemoveButtonDownListener(FindAction("StartVibration"), {this, &JoystickVibrationTest::OnStart});
}

void JoystickVibrationTest::OnStart(List<Ref<Plexin::Controller>>) {
  if (!presetName.empty()) Execute(0, Plexin::Extensions::VibrationChannel::Default, presetName, attenuation);
}

}  // namespace zarn
