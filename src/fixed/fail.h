/*
 * Lets the installed hook raise a fault; without one, or if it returns, throws runtime_error.
 */
#pragma once

#include <stdexcept>
#include <string>

#include "fixed/fixed_hooks.h"

namespace zarn {

[[noreturn]] inline void Fail(FixedFault fault, const std::string& message) {
  if (fixedHooks.fail != nullptr) fixedHooks.fail(fault, message);
  throw std::runtime_error(message);
}

}  // namespace zarn
