/*
 * Keeps one list for the whole process of the unfinished functions that were called, logging a
 * name when it first enters.
 */
#include "framework/not_built.h"

#include <algorithm>

#include "engine/core/error.h"
#include "engine/core/log.h"

namespace zarn {
namespace {

std::vector<std::string>& Calls() {
  static std::vector<std::string> calls;
  return calls;
}

}  // namespace

void NoteNotBuilt(const char* name) {
  // Compared as text, so two places that give the same name share one entry and one log line.
  if (std::find(Calls().begin(), Calls().end(), name) != Calls().end()) return;
  Calls().emplace_back(name);
  Log(LogLevel::Error, "GamePlay", std::string(name) + " is not built yet");
}

void ThrowNotBuilt(const char* name) {
  NoteNotBuilt(name);
  throw NotImplementedError(std::string(name) + " is not built yet");
}

const std::vector<std::string>& NotBuiltCalls() { return Calls(); }

}  // namespace zarn
