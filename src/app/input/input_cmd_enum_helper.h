#pragma once

#include <cstdint>
#include <string>

#include "host/commands/input_cmd.h"

namespace zarn {

// Commands by the names that tables, scripts and the input configuration use.
struct InputCmdEnumHelper {
  static bool TryParse(const std::string& text, InputCmd& value);  // None for any other text
  // Numbers come from peers, too. Heroes keep a state for each command that they get.
  static bool IsCommand(int32_t number);
};

}  // namespace zarn
