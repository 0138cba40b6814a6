/*
 * Gives clips their default name, made from their type's name, and their fade weight at a moment
 * of their own time.
 */
#include "app/cutscene/action_clip.h"

#include "engine/core/type.h"

namespace zarn::Vantor {
namespace {

// "AnimateFog" reads "Animate Fog".
std::string SplitAtCapitals(std::string_view name) {
  std::string words;
  for (const char letter : name) {
    const bool isCapital = letter >= 'A' && letter <= 'Z';
    if (isCapital && !words.empty()) words += ' ';
    words += letter;
  }
  return words;
}

}  // namespace

std::string ActionClip::name() const {
  const Type* type = _name.empty() ? TypeOf(*this) : nullptr;
  return type != nullptr ? SplitAtCapitals(type->Name()) : _name;
}

float ActionClip::GetClipWeight(float time) const {
  const float end = length();
  if (time <= 0) return blendIn() <= 0 ? 1 : 0;
  if (time >= end) return blendOut() <= 0 ? 1 : 0;
  // With a length of 4, a blend-in of 1 and a blend-out of 2, time 0.5 gives 0.5 and time 3 gives
  // (4 - 3) / 2 = 0.5. Where the two overlap, blending in wins. A blend of 0 is never divided by,
  // as the edges have returned above.
  if (time < blendIn()) return time / blendIn();
  return time > end - blendOut() ? (end - time) / blendOut() : 1;
}

}  // namespace zarn::Vantor
