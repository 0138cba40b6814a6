#pragma once

#include "engine/core/format.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::Debug {

// Why something was refused: a hit, a buff, an action, a command, a window. Nobody asks in play; whoever builds the game
// switches it on with REASONS=1 in the environment, and scripts and tests with `AreTold`. The table of tags then decides
// what the log shows.
class Reasons {
 public:
  static inline bool AreTold = false;

  template <class... A> HIDDEN static void Tell(std::string_view tag, std::string_view pattern, const A&... values) {
    if (AreTold) [[unlikely]]
      LogTool::LogInfo(tag, Format(pattern, values...));
  }
};

}  // namespace zarn::Moxa::Debug
