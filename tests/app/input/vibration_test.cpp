/*
 * Reads vibration patterns from JSON and checks them twice: evaluated on their own, then played by
 * a runner on the motors of a pad. The fixture holds the runner and a player's setting of 50, so
 * levels reaching a motor are half of what was asked for. A pad has to be plugged in and used
 * before the runner drives it, and a frame has to pass before new levels show.
 */
#include "app/input/manager_fixture.h"

namespace zarn {
namespace {

using namespace Plexin::Extensions;

// Problems are raised before the result is handed out, so a mistyped pattern fails here and not in
// some later expectation.
Ref<JoystickVibration> Read(const char* text) {
  DataReader reader("vibration");
  const auto vibration = reader.Create<JoystickVibration>(Json::Parse(text, Json::Mode::Lenient));
  reader.ThrowProblems();
  return vibration;
}

constexpr const char* parallel = R"({$type: 'Plexin.Extensions.JoystickVibrationParallel', parallel: [
  {$type: 'Plexin.Extensions.JoystickVibrationSimple', value: 0.4},
  {$type: 'Plexin.Extensions.JoystickVibrationSimple', motor: 'RightMotor', duration: 0.2, value: 0.9}]})";
constexpr const char* sequence = R"({$type: 'Plexin.Extensions.JoystickVibrationSequence', sequence: [
  {$type: 'Plexin.Extensions.JoystickVibrationSimple', duration: 0.5, value: 0.25},
  {$type: 'Plexin.Extensions.JoystickVibrationSimple', duration: 0.5, useCurve: true, curve: {keys: [[0, 0, 1], [1, 1, 1]]}}]})";

TEST(Vibrations, AreMadeOfOthers) {
  struct Case {
    const char* pattern;
    float time, attenuation, left, right;
  };
  // Attenuation is held between 0 and 1: 1.5 leaves 0.4 as it is and -0.2 silences both motors. At
  // 0.5 the sequence is still in its first step. At 0.75 the second step is half over, so its
  // curve gives 0.5, and attenuation 0.5 makes that 0.25. Past 1 second nothing is left.
  for (const Case& one : {Case{parallel, 0.5f, 1, 0.4f, 0.9f},
                          {parallel, 0.5f, 1.5f, 0.4f, 0.9f},
                          {parallel, 0.5f, -0.2f, 0, 0},
                          {sequence, 0.5f, 1, 0.25f, 0},
                          {sequence, 0.75f, 0.5f, 0.25f, 0},
                          {sequence, 1.25f, 1, 0, 0}}) {
    float left = 0, right = 0;
    Read(one.pattern)->Evaluate(one.time, left, right, one.attenuation);
    EXPECT_FLOAT_EQ(left, one.left) << one.time;
    EXPECT_FLOAT_EQ(right, one.right) << one.time;
  }
  const auto scaled = Read(sequence);
  JoystickVibrationExtensions::ScaleDuration(scaled, 2);
  JoystickVibrationExtensions::ScaleDuration(nullptr, 2);
  EXPECT_EQ(scaled->FinalDuration(), 2);
  VibrationSettings settings;
  // Halves go to the even neighbour: 12.5 becomes 12 and 37.5 becomes 38.
  for (const auto& [strength, level] : {std::pair(0.125f, 12), {0.375f, 38}}) {
    settings.SetStrength(strength);
    EXPECT_EQ(settings.Level(), level);
  }
}

class Rumble : public InputManagers {
 protected:
  Rumble() { runner->vibrationSettings1P->SetLevel(50); }

  Ref<Plexin::Controller> PlugInUsed() {
    const auto pad = PlugIn();
    pad->vibrate = [](float, float, float) {};
    Use(pad);
    return pad;
  }
  static void Use(const Ref<Plexin::Controller>& pad) {
    Set(pad, "A", true);
    Frame();
    Set(pad, "A", false);
    Frame();
  }

  const Ptr<JoystickVibrationRunner> runner = manager->gameObject().AddComponent<JoystickVibrationRunner>();
};

TEST_F(Rumble, RunsOnThePadInUse) {
  const auto pad = PlugInUsed();
  runner->Execute(0, VibrationChannel::Default, MotorUnit::LeftMotor, 0.8f, 0.5f);
  runner->Execute(0, VibrationChannel::Default, MotorUnit::RightMotor, 0.2f, 1);
  runner->Execute(0, VibrationChannel::Hit, MotorUnit::LeftMotor, 1, 1);
  runner->Execute(5, VibrationChannel::Default, MotorUnit::LeftMotor, 1, 1);
  Frame();
  EXPECT_FLOAT_EQ(pad->GetMotor(0), 0.4f) << "the player wants half of it, and no hits";
  const auto other = PlugInUsed();
  EXPECT_EQ(pad->GetMotor(0), 0);
  EXPECT_FLOAT_EQ(other->GetMotor(0), 0.4f);
  // By now the left motor's 0.5 seconds are over, while the right one's full second still runs at
  // 0.2 * 0.5.
  Frame(25);
  EXPECT_EQ(other->GetMotor(0), 0);
  EXPECT_FLOAT_EQ(other->GetMotor(1), 0.1f);
  // A pause silences the motors at once but keeps what is running, so the next frame sets the
  // level again.
  runner->OnApplicationPause(true);
  EXPECT_EQ(other->GetMotor(1), 0);
  Frame();
  EXPECT_FLOAT_EQ(other->GetMotor(1), 0.1f);
  runner->SetEnabled(false);
  EXPECT_EQ(other->GetMotor(1), 0);
}

TEST_F(Rumble, KnowsPresetsAndModels) {
  const auto pad = PlugInUsed();
  const auto presets = MakeRef<JoystickVibrationPresets>();
  // Both entries share a name and the first one wins. Only the parallel pattern drives the right
  // motor, which gives 0.9 * 0.5 * 0.5 = 0.225 below.
  presets->entries = {{"hit", Read(parallel)}, {"hit", Read(sequence)}};
  runner->presets = presets;
  JoystickVibrationConfig config;
  config.vibration = Read(sequence);
  // An unknown preset name doesn't fall back to the config's own vibration, which would have moved
  // the left motor.
  config.presetName = "miss";
  IVibrationRunner& any = *runner;
  any.Execute(0, &config);
  any.Execute(0, nullptr);
  Frame();
  EXPECT_EQ(pad->GetMotor(0), 0);
  config.presetName = "hit";
  any.Execute(0, &config, 0.5f);
  Frame();
  EXPECT_FLOAT_EQ(pad->GetMotor(1), 0.225f);

  const auto calibrations = MakeRef<JoystickMotorCalibrations>();
  calibrations->joystickCalibrations = {{{}, {{1, AnimationCurve::Constant(0.7f)}}}};
  EXPECT_EQ(calibrations->CalibrateMotorLevel(pad, 1, 0.5f), 0.5f) << "it has one entry, for the second motor";
  // Entries are found by their motor number and not by their place, or the second motor would get
  // 0.1. The curve is applied after the player's setting, hence 0.7 and not 0.35.
  calibrations->joystickCalibrations[0].motorCalibrations.push_back({0, AnimationCurve::Constant(0.1f)});
  runner->calibrations = calibrations;
  Frame();
  EXPECT_FLOAT_EQ(pad->GetMotor(1), 0.7f);
}

}  // namespace
}  // namespace zarn
