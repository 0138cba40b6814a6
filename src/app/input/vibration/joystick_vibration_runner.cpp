/*
 * Keeps a list of running patterns for each of two players, mixes them into two motor levels on
 * each Update and sends those to the player's joystick. Execute only appends to the list; Drive
 * ages, mixes and removes, so a new pattern reaches the motors with the next Update. The settings
 * act at two points: their channels decide whether a pattern is queued, their strength scales the
 * mixed levels. Stop silences the motors but leaves the lists as they are.
 */
#include "app/input/vibration/joystick_vibration_runner.h"

#include <algorithm>

#include "engine/core/nearly_equal.h"
#include "framework/time/clocks.h"
#include "host/settings/settings_manager.h"

namespace zarn {

using Plexin::Controller;

// The curve is found by the motorIndex stored in an entry, not by its place in the list. An
// unknown model, or a motor without an entry, gives the level back unchanged.
float JoystickMotorCalibrations::CalibrateMotorLevel(const Ref<Controller>& joystick, int32_t motorIndex,
                                                     float motorLevel) const {
  const auto model = std::ranges::find(joystickCalibrations, joystick->identity.hardwareTypeGuid,
                                       &JoystickMotorCalibrationEntry::joystickMap);
  if (model == joystickCalibrations.end() || motorIndex >= model->motorCalibrations.Count()) return motorLevel;
  const auto motor = std::ranges::find(model->motorCalibrations, motorIndex, &MotorCalibration::motorIndex);
  return motor == model->motorCalibrations.end() ? motorLevel : motor->curve.Evaluate(motorLevel);
}

void JoystickVibrationRunner::Start() {
  const auto settings = SettingsManager::Instance();
  if (!settings) return;
  settings->GameSettings->SetJoystickVibrationSettings1P(vibrationSettings1P);
  settings->GameSettings->SetJoystickVibrationSettings2P(vibrationSettings2P);
}

Ref<JoystickVibrationRunner::VibrationSettings> JoystickVibrationRunner::SettingsOf(int32_t playerId) const {
  return playerId == 0 ? vibrationSettings1P : playerId == 1 ? vibrationSettings2P : nullptr;
}

void JoystickVibrationRunner::RestoreSettings(int32_t playerId) {
  if (const auto settings = SettingsOf(playerId)) settings->Restore();
}

// SettingsOf gives null for ids other than 0 and 1, and that test also keeps the index into
// players in range.
void JoystickVibrationRunner::Execute(int32_t playerId, Channel channel, Ref<Pattern> pattern, float attenuation) {
  const auto settings = SettingsOf(playerId);
  if (!pattern || !settings || (settings->channels & static_cast<int32_t>(channel)) == 0) return;
  players[playerId].running.push_back({std::move(pattern), attenuation});
}

void JoystickVibrationRunner::Update() {
  for (int32_t playerId = 0; playerId < 2; ++playerId) Drive(playerId, players[playerId]);
}

void JoystickVibrationRunner::Drive(int32_t playerId, PlayerState& state) {
  float levels[2] = {};
  // Runs backwards because RemoveAt moves the later entries down; going forwards would skip one
  // after each removal.
  for (size_t i = state.running.size(); i-- > 0;) {
    Running& one = state.running[i];
    one.elapsedTime += Moxa::GameTime::unscaledDeltaTime();
    // Time is added before the test: with frames of 0.2 s, a pattern of 0.5 s is evaluated at 0.2
    // and 0.4 and dropped at 0.6. One with duration 0 goes at its first Update without being felt.
    if (one.elapsedTime >= one.vibration->FinalDuration()) state.running.RemoveAt(i);
    else one.vibration->Evaluate(one.elapsedTime, levels[0], levels[1], one.attenuation);
  }

  const auto package = Plexin::Package::Instance();
  const Ref<Plexin::Player> player = package ? package->GetPlayer(playerId) : nullptr;
  const Ref<Controller> joystick = player ? player->lastActiveJoystick() : nullptr;
  // From here on only the new joystick gets levels, so the former one must be stopped now or it
  // would keep its last ones.
  if (joystick.Get() != state.joystick.Get()) {
    if (state.joystick) state.joystick->StopMotors();
    state.joystick = joystick;
  }
  // Comes after the loop, so patterns also run out while there is no joystick that can vibrate.
  if (!joystick || !joystick->CanVibrate()) return;
  for (int motor = 0; motor < 2; ++motor) {
    const float level = levels[motor] * SettingsOf(playerId)->Strength();
    const float wanted = calibrations ? calibrations->CalibrateMotorLevel(joystick, motor, level) : level;
    // Sends only levels that differ from what the motor has. With nothing running both levels are
    // 0, which is how the motors come to rest after the last pattern.
    if (!AreNearlyEqual(joystick->GetMotor(motor), wanted)) joystick->SetMotor(motor, wanted);
  }
}

void JoystickVibrationRunner::OnApplicationPause(bool paused) {
  if (paused) Stop();
}

void JoystickVibrationRunner::Stop() {
  for (const PlayerState& state : players) {
    if (state.joystick) state.joystick->StopMotors();
  }
}

}  // namespace zarn
