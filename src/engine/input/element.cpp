/*
 * Names elements and their halves, and corrects raw axis values: Calibration::Of finds the
 * settings of an axis, or the usual ones, and their Apply gives the value.
 */
#include "engine/input/element.h"

#include <algorithm>
#include <cmath>

#include "engine/input/data_text.h"

namespace zarn::Plexin {

std::string Element::NameOf(AxisRange range) const {
  if (type == ElementType::Button || range == AxisRange::Full) return name;
  const std::string& own = range == AxisRange::Positive ? positiveName : negativeName;
  return !own.empty() ? own : name + (range == AxisRange::Positive ? " +" : " -");
}

float AxisCalibration::Apply(float raw) const {
  // Each side of zero has its own reach; a side without any gives 0 instead of a division by zero.
  const float reach = raw < zero ? zero - min : max - zero;
  float value = reach > 0 ? std::clamp((raw - zero) / reach, -1.0f, 1.0f) : 0;
  const float size = std::abs(value);
  // What lies beyond the dead zone is stretched to start at 0: with 0.15, a value of 0.575 becomes
  // 0.425 / 0.85 = 0.5.
  value = size <= deadZone ? 0 : std::copysign((size - deadZone) / (1 - deadZone), value);
  return invert ? -value : value;
}

const AxisCalibration& Calibration::Of(int element) const {
  static const AxisCalibration usual;
  const auto found = std::ranges::find(axes, element, &AxisCalibration::element);
  return found == axes.end() ? usual : *found;
}

std::string Calibration::ToText() const { return WriteText(*this); }

bool Calibration::ImportText(const std::string& text) { return ReadText(text, *this); }

}  // namespace zarn::Plexin
