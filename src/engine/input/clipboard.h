#pragma once

#include <string>

#include "engine/core/marks.h"

namespace zarn {

// The text that one copies from program to program. Without a window it stays in this one.
class Clipboard {
 public:
  PROPERTY static std::string text();
  static void SetText(const std::string& text);

 private:
  static inline std::string own;
};

}  // namespace zarn
