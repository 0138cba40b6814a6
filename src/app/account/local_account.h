#pragma once

#include <string>

namespace zarn {

// The id under which this device's player keeps settings and saves: the one that signed in last, or else that of
// the device.
struct LocalAccount {
  static std::string Id();
};

}  // namespace zarn
