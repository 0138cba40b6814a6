#pragma once

#include <exception>

#include "framework/debug/log_tool.h"

namespace zarn {

// An error in one part of a battle is logged, and the rest goes on. False when there was one.
template <class F> bool Guarded(F&& part) {
  try {
    part();
    return true;
  } catch (...) {
    Moxa::Debug::LogTool::LogException("GamePlay", std::current_exception());
    return false;
  }
}

}  // namespace zarn
