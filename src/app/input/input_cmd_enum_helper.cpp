/*
 * Checks command names and numbers against the enumerators of InputCmd.
 */
#include "app/input/input_cmd_enum_helper.h"

#include "engine/core/type.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

bool InputCmdEnumHelper::TryParse(const std::string& text, InputCmd& value) {
  FSP_TRACK(379);
  const auto found = ParseEnum<InputCmd>(text);
  value = found.value_or(InputCmd::None);
  return found.has_value();
}

// Looks for an exact enumerator, so a number in a gap is refused.
bool InputCmdEnumHelper::IsCommand(int32_t number) { return TypeOf<InputCmd>().FindEnumerator(number) != nullptr; }

}  // namespace zarn
