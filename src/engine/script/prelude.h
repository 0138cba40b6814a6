#pragma once

namespace zarn {

// The part of the environment that is written in the scripts' own language: modules, timers, the console, and
// helpers for what the engine's C interface lacks. A function that takes native services and returns the helpers.
extern const char* const scriptPrelude;

}  // namespace zarn
