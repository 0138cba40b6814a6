#pragma once

#include <string>

#include "engine/audio/audio_engine.h"
#include "engine/scene/vectors.h"

namespace zarn {

// What a player sees and hears, as text. Points are pixels from the upper left, as in a picture.

std::string DescribeScreen();
std::string DescribeBattle();
std::string DescribeSounds(PlaybackId after = 0);  // that began later than this one

bool IsWindowOpen(const std::string& name);
// "640,360", or the middle of an element: "Menu/Fight" in the topmost window that has one. ArgumentError when there
// is none, or when it is hidden.
Vector2 FindPlace(const std::string& place);

}  // namespace zarn
