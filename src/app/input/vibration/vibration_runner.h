#pragma once

#include "app/input/vibration/patterns.h"
#include "engine/scene/component.h"

namespace zarn {

// Lets the device of a player vibrate. What the player has switched off, and names that aren't there, do nothing.
// An attenuation of 0 to 1 weakens what happens far away.
class IVibrationRunner {
 public:
  using Channel = Plexin::Extensions::VibrationChannel;
  using Pattern = Plexin::Extensions::JoystickVibration;

  virtual ~IVibrationRunner() = default;

  PROPERTY virtual Ref<JoystickVibrationPresets> Presets() const = 0;
  virtual void Execute(int32_t playerId, Channel channel, Ref<Pattern> pattern, float attenuation = 1) = 0;
  void Execute(int32_t playerId, Channel channel, const std::string& presetName, float attenuation = 1);
  void Execute(int32_t playerId, Channel channel, Plexin::Extensions::MotorUnit motor, float strength, float duration,
               float attenuation = 1);
  void Execute(int32_t playerId, Ptr<const JoystickVibrationConfig> config, float attenuation = 1);
};

}  // namespace zarn
