#pragma once

#include <utility>
#include <vector>

#include "app/cinema/aside/aside_manager.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {

// A voice comments on what the hero does.

inline void Say(const std::string& line) {
  if (const auto narration = AsideManager::Instance()) narration->StartAside(line);
}
inline bool IsQuiet() {
  const auto narration = AsideManager::Instance();
  return !narration || !narration->isPlaying;
}

// The line for the buff's layers. False when there is none.
using LinesByLayers = std::vector<std::pair<int, const char*>>;
inline bool SayFor(int layers, const LinesByLayers& lines) {
  for (const auto& [wanted, line] : lines) {
    if (wanted == layers) {
      Say(line);
      return true;
    }
  }
  return false;
}

}  // namespace zarn
