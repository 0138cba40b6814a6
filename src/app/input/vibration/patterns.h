#pragma once

#include <string>

#include "engine/anim/curve/animation_curve.h"
#include "engine/assets/basic_assets.h"
#include "host/settings/settings_sections.h"

namespace zarn::Plexin::Extensions {

enum class MotorUnit : int32_t { LeftMotor = 0, RightMotor = 1 };

// How the two motors of a device run over time.
class JoystickVibration : public Object {
 public:
  PROPERTY virtual float FinalDuration() const { return 0; }  // in seconds
  // Raises the levels, from 0 to 1, to what they are so long after the start. It never lowers them.
  virtual void Evaluate(float time, float& left, float& right, float attenuation, float scale = 1) const = 0;
};

class JoystickVibrationSimple : public JoystickVibration {
 public:
  MotorUnit motor = MotorUnit::LeftMotor;
  float duration = 1;
  bool useCurve = false;  // instead of the value
  float value = 1;
  AnimationCurve curve;   // over the duration, from 0 to 1

  PROPERTY float FinalDuration() const override { return duration > 0 ? duration : 0; }
  void Evaluate(float time, float& left, float& right, float attenuation, float scale = 1) const override;
};

class JoystickVibrationParallel : public JoystickVibration {
 public:
  List<Ref<JoystickVibration>> parallel;

  PROPERTY float FinalDuration() const override;
  void Evaluate(float time, float& left, float& right, float attenuation, float scale = 1) const override;
};

class JoystickVibrationSequence : public JoystickVibration {
 public:
  List<Ref<JoystickVibration>> sequence;

  PROPERTY float FinalDuration() const override;
  void Evaluate(float time, float& left, float& right, float attenuation, float scale = 1) const override;
};

struct JoystickVibrationExtensions {
  // Of the pattern itself: others who use it will find it changed.
  static void ScaleDuration(const Ref<JoystickVibration>& vibration, float scale);
};

}  // namespace zarn::Plexin::Extensions

namespace zarn {

// A vibration that stands in other data. A name comes before a pattern.
class JoystickVibrationConfig : public Object {
 public:
  Plexin::Extensions::VibrationChannel channel = Plexin::Extensions::VibrationChannel::Default;
  std::string presetName;
  Ref<Plexin::Extensions::JoystickVibration> vibration;
};

struct JoystickVibrationEntry {
  std::string name;
  Ref<Plexin::Extensions::JoystickVibration> config;
};

class JoystickVibrationPresets : public DataAsset {
 public:
  List<JoystickVibrationEntry> entries;

  PROPERTY const List<JoystickVibrationEntry>& Entries() const { return entries; }
  Ref<Plexin::Extensions::JoystickVibration> Get(const std::string& presetName) const;  // null: there is none
};

}  // namespace zarn
