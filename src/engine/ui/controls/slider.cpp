/*
 * Holds a number within its limits and draws it as the end of the fill and the place of the
 * handle.
 */
#include "engine/ui/controls/slider.h"

#include <algorithm>
#include <cmath>

namespace zarn {

void Slider::SetMinValue(float value) {
  min = value;
  Set(current, true);
  Show();
}
void Slider::SetMaxValue(float value) {
  max = value;
  Set(current, true);
  // Set does nothing if the value still fits, yet its place has moved: 0.5 on a range of 0 to 1
  // stands at 0.25 once the maximum is 2.
  Show();
}
void Slider::SetWholeNumbers(bool whole) {
  isWhole = whole;
  Set(current, true);
}
void Slider::SetFillRect(Ptr<RectTransform> rect) {
  fill = rect;
  Show();
}

float Slider::normalizedValue() const {
  // An empty range would divide by zero.
  if (max == min) return 0;
  return std::max(0.0f, std::min((current - min) / (max - min), 1.0f));
}

void Slider::Set(float value, bool notify) {
  if (std::isnan(value)) return;
  value = std::max(min, std::min(value, max));
  if (isWhole) value = std::nearbyint(value);
  if (value == current) return;
  current = value;
  Show();
  if (notify) RaiseWired(wiredValueChanged, onValueChanged, value);
}

void Slider::Show() {
  const float portion = normalizedValue();
  Stretch(fill, 0, portion);
  Stretch(handleRect(), portion, portion);
}

void Slider::MoveBy(int steps) {
  const float step = isWhole ? 1 : (max - min) * 0.1f;
  SetValue(current + step * static_cast<float>(steps));
}

}  // namespace zarn
