/*
 * Computes motor levels and durations for a tree of vibration patterns, whose leaves drive one
 * motor and whose inner nodes play their parts together or one after another. Evaluate passes the
 * same two levels down the tree, and a leaf raises its own level if it is stronger, so patterns
 * mix by their maximum. Durations are worked out from the parts at each call, so a changed leaf
 * counts at once.
 */
#include "app/input/vibration/patterns.h"

#include <algorithm>

namespace zarn::Plexin::Extensions {

void JoystickVibrationSimple::Evaluate(float time, float& left, float& right, float attenuation, float scale) const {
  const float level = useCurve ? curve.Evaluate(time / FinalDuration()) : value;
  float& wanted = motor == MotorUnit::LeftMotor ? left : right;
  // With attenuation 0.5, scale 1.2 and level 0.8 this offers 0.48, which counts only if the motor
  // isn't stronger already. The scale isn't limited, so the result may exceed 1.
  wanted = std::max(wanted, std::clamp(attenuation, 0.0f, 1.0f) * scale * level);
}

float JoystickVibrationParallel::FinalDuration() const {
  float longest = 0;
  for (const Ref<JoystickVibration>& one : parallel) longest = std::max(longest, one->FinalDuration());
  return longest;
}

void JoystickVibrationParallel::Evaluate(float time, float& left, float& right, float attenuation, float scale) const {
  // The order of the parts doesn't matter, as each can only raise the levels.
  for (const Ref<JoystickVibration>& one : parallel) one->Evaluate(time, left, right, attenuation, scale);
}

float JoystickVibrationSequence::FinalDuration() const {
  float sum = 0;
  for (const Ref<JoystickVibration>& one : sequence) sum += one->FinalDuration();
  return sum;
}

void JoystickVibrationSequence::Evaluate(float time, float& left, float& right, float attenuation, float scale) const {
  float start = 0;
  for (const Ref<JoystickVibration>& one : sequence) {
    const float end = start + one->FinalDuration();
    // With parts of 0.5 and 1 s, a time of 0.7 falls into the second at 0.2, while exactly 0.5
    // still belongs to the first. After the last end nothing is raised.
    if (time <= end) return one->Evaluate(time - start, left, right, attenuation, scale);
    start = end;
  }
}

// Only leaves have a duration of their own, so the calls go down to them: a sequence of 0.5 and 1
// s scaled by 2 lasts 3 s.
void JoystickVibrationExtensions::ScaleDuration(const Ref<JoystickVibration>& vibration, float scale) {
  JoystickVibration* const one = vibration.Get();
  if (auto* simple = dynamic_cast<JoystickVibrationSimple*>(one)) simple->duration *= scale;
  const auto scaleAll = [&](const List<Ref<JoystickVibration>>& parts) {
    for (const Ref<JoystickVibration>& part : parts) ScaleDuration(part, scale);
  };
  if (auto* several = dynamic_cast<JoystickVibrationParallel*>(one)) scaleAll(several->parallel);
  if (auto* several = dynamic_cast<JoystickVibrationSequence*>(one)) scaleAll(several->sequence);
}

}  // namespace zarn::Plexin::Extensions

namespace zarn {

Ref<Plexin::Extensions::JoystickVibration> JoystickVibrationPresets::Get(const std::string& presetName) const {
  // Of entries with the same name the first counts.
  const auto found = std::ranges::find(entries, presetName, &JoystickVibrationEntry::name);
  return found == entries.end() ? nullptr : found->config;
}

}  // namespace zarn
