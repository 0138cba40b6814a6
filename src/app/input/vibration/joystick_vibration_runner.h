#pragma once

#include "app/input/vibration/vibration_runner.h"
#include "engine/input/package.h"

namespace zarn {

// How strongly the motors of a model of joysticks must run for a wanted level.
class JoystickMotorCalibrations : public DataAsset {
 public:
  struct MotorCalibration {
    int32_t motorIndex = 0;
    AnimationCurve curve;
  };
  struct JoystickMotorCalibrationEntry {
    Plexin::Guid joystickMap;  // the model
    List<MotorCalibration> motorCalibrations;
  };

  List<JoystickMotorCalibrationEntry> joystickCalibrations;

  float CalibrateMotorLevel(const Ref<Plexin::Controller>& joystick, int32_t motorIndex, float motorLevel) const;
};

// Plays vibrations on the joysticks of two players: each time on the one that the player used last.
class JoystickVibrationRunner : public Component, public IVibrationRunner {
 public:
  using VibrationSettings = Plexin::Extensions::VibrationSettings;
  using IVibrationRunner::Execute;

  Ref<VibrationSettings> vibrationSettings1P = MakeRef<VibrationSettings>();
  Ref<VibrationSettings> vibrationSettings2P = MakeRef<VibrationSettings>();
  Ref<JoystickMotorCalibrations> calibrations;
  Ref<JoystickVibrationPresets> presets;

  PROPERTY Ref<JoystickVibrationPresets> Presets() const override { return presets; }
  void Execute(int32_t playerId, Channel channel, Ref<Pattern> pattern, float attenuation = 1) override;
  void RestoreSettings(int32_t playerId);

  HIDDEN void Start() override;
  HIDDEN void OnDisable() override { Stop(); }
  HIDDEN void OnApplicationPause(bool paused) override;

 private:
  struct Running {
    Ref<Pattern> vibration;
    float attenuation = 1;
    float elapsedTime = 0;
  };
  struct PlayerState {
    List<Running> running;
    Ref<Plexin::Controller> joystick;  // the one that was driven last
  };

  void Update() override;
  void Drive(int32_t playerId, PlayerState& state);
  void Stop();
  Ref<VibrationSettings> SettingsOf(int32_t playerId) const;

  PlayerState players[2];
};

}  // namespace zarn
