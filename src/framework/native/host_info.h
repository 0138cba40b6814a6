#pragma once

#include <string>

namespace zarn::Moxa::Native {

// What the program knows of itself and its machine.
struct HostInfo {
  static inline std::string appVersion = "1.0.0";
};

}  // namespace zarn::Moxa::Native
