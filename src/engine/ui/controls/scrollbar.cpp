/*
 * Keeps a value and a handle size, both held between 0 and 1, and turns them into the handle's
 * place on the line.
 */
#include "engine/ui/controls/scrollbar.h"

#include <algorithm>
#include <cmath>

namespace zarn {

void Scrollbar::SetSize(float size) {
  size = std::max(0.0f, std::min(size, 1.0f));
  if (size == handleSize) return;
  handleSize = size;
  Show();
}

void Scrollbar::Set(float value, bool notify) {
  if (std::isnan(value)) return;
  value = std::max(0.0f, std::min(value, 1.0f));
  if (value == current) return;
  current = value;
  Show();
  if (notify) RaiseWired(wiredValueChanged, onValueChanged, value);
}

void Scrollbar::Show() {
  const float start = current * (1 - handleSize);
  Stretch(handleRect(), start, start + handleSize);
}

void Scrollbar::SetPortion(float start) {
  // Undoes Show: a start of 0.4 with size 0.2 gives 0.5; a full handle has no room to move.
  if (handleSize < 1) SetValue(start / (1 - handleSize));
}

}  // namespace zarn
