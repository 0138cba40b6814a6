#pragma once

#include <string>
#include <vector>

namespace zarn {

// Marks a function that has no body yet: NOT_BUILT("ActorMgr.Foo"). It says so once in the log and is kept in
// the list, which tests read. A query then answers neutrally, a command throws.
#define NOT_BUILT(name)                                              \
  do {                                                               \
    static const bool noted = (::zarn::NoteNotBuilt(name), true);    \
    static_cast<void>(noted);                                        \
  } while (false)

void NoteNotBuilt(const char* name);
[[noreturn]] void ThrowNotBuilt(const char* name);  // NotImplementedError; notes it as well
// Those that were called, in the order of their first calls.
const std::vector<std::string>& NotBuiltCalls();

}  // namespace zarn
