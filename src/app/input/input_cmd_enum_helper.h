#pragma once

#include <string>

#include "host/commands/input_cmd.h"

namespace zarn {

// Commands by the names that tables, scripts and the input configuration use.
struct InputCmdEnumHelper {
  static bool TryParse(const std::string& text, InputCmd& value);  // None for any other text
};

}  // namespace zarn
