#pragma once

#include "engine/input/element.h"

namespace zarn::Plexin {

// The elements of devices that are the same everywhere.
List<Element> KeyboardElements();

enum class MouseElement : int32_t { X, Y, Wheel, Left, Right, Middle, Back, Forward };
List<Element> MouseElements();

// Numbered as SDL does: axes from 0, and buttons behind them.
inline constexpr int gamepadAxes = 6;
List<Element> GamepadElements();
List<Stick2D> GamepadSticks();

}  // namespace zarn::Plexin
