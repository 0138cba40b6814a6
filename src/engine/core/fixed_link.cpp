#include "engine/core/error.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "fixed/fixed_hooks.h"

// Gives the room of fixed-point numbers our errors, log and formats.
namespace zarn {
namespace {

void Fail(FixedFault fault, const std::string& message) {
  switch (fault) {
    case FixedFault::InvalidCast: throw InvalidCastError(message);
    case FixedFault::Overflow: throw OverflowError(message);
    case FixedFault::OutOfRange: throw ArgumentOutOfRangeError(message);
  }
}

std::string FormatNumber(double value, std::string_view code) {
  std::string text;
  AppendFormatted(text, value, code);
  return text;
}

[[maybe_unused]] const bool isLinked = [] {
  fixedHooks.fail = &Fail;
  fixedHooks.logError = [](std::string_view message) { Log(LogLevel::Error, "Fixed", message); };
  fixedHooks.formatNumber = &FormatNumber;
  return true;
}();

}  // namespace
}  // namespace zarn
