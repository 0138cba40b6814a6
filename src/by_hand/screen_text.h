#pragma once

#include <string>

#include "engine/scene/vectors.h"

namespace zarn {

// What a player sees, as text. Points are pixels from the upper left, as in a picture.

std::string DescribeScreen();
std::string DescribeBattle();

bool IsWindowOpen(const std::string& name);
// "640,360", or the middle of an element: "Menu/Fight" in the topmost window that has one. ArgumentError when there
// is none, or when it is hidden.
Vector2 FindPlace(const std::string& place);

}  // namespace zarn
