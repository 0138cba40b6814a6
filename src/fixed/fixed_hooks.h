#pragma once

#include <string>
#include <string_view>

#include "fixed/marks.h"

namespace zarn {

struct Rect;  // the engine's, of floats
struct RectFp;

enum class HIDDEN FixedFault { InvalidCast, Overflow, OutOfRange };

// What this room needs from above. Filled at start-up; without it numbers compute as well.
struct HIDDEN FixedHooks {
  // Throws the error of that kind.
  void (*fail)(FixedFault fault, const std::string& message) = nullptr;
  void (*logError)(std::string_view message) = nullptr;
  // A number under a code such as "F2".
  std::string (*formatNumber)(double value, std::string_view code) = nullptr;
  // Called for each float of authored data that is converted, which must not happen in an online battle.
  void (*onAuthoredFloat)() = nullptr;
  RectFp (*toRectFp)(const Rect& rect) = nullptr;
};
inline constinit FixedHooks fixedHooks;

}  // namespace zarn
