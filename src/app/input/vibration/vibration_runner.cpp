/*
 * Turns the handier ways to ask for a vibration, by preset name, by motor and strength or by
 * config, into the one virtual Execute that takes a pattern. A device has to supply just that and
 * its presets.
 */
#include "app/input/vibration/vibration_runner.h"

namespace zarn {

void IVibrationRunner::Execute(int32_t playerId, Channel channel, const std::string& presetName, float attenuation) {
  // An unknown name passes null on, so the Execute for patterns must accept it.
  if (const auto presets = Presets()) Execute(playerId, channel, presets->Get(presetName), attenuation);
}

void IVibrationRunner::Execute(int32_t playerId, Channel channel, Plexin::Extensions::MotorUnit motor, float strength,
                               float duration, float attenuation) {
  // A new pattern for each call, so running ones don't affect each other. useCurve stays false,
  // which keeps the strength constant for the whole duration.
  const auto pattern = MakeRef<Plexin::Extensions::JoystickVibrationSimple>();
  pattern->motor = motor;
  pattern->value = strength;
  pattern->duration = duration;
  Execute(playerId, channel, Ref<Pattern>(pattern), attenuation);
}

void IVibrationRunner::Execute(int32_t playerId, Ptr<const JoystickVibrationConfig> config, float attenuation) {
  if (!config) return;
  if (config->presetName.empty()) Execute(playerId, config->channel, config->vibration, attenuation);
  else Execute(playerId, config->channel, config->presetName, attenuation);
}

}  // namespace zarn
