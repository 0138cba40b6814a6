#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/scripts/runtime/calls.h"

namespace zarn {

// A step of what happens at a turn of an actor's life. False leaves out the steps behind it.
using Step = std::function<bool(ActorJs_base&)>;

// What a class of script objects does. Most are rows and nothing else:
//
//   k["gss"] = {.trace = {.map = 3109, .gone = 3108}, .gone = {ClearToKept}};
//
// and a class without members in a header of actors/.
struct ScriptKind {
  // Ids of traced calls. That of `map` is only kept: functions are put together once, before any fight.
  struct Trace {
    int map = 0, born = 0, ready = 0, dead = 0, gone = 0;
  };

  Trace trace = {};
  std::vector<Step> born = {}, ready = {}, dead = {}, gone = {};  // ready: its battle has set it up
  ActorFuncs functions = {};
  const char* next = nullptr;          // a row whose functions it has as well, behind its own
  std::optional<bool> unknown = {};    // the answer to a function that nobody knows; else scripts are asked

  ScriptKind& operator+=(const ScriptKind& part);  // what it has beside
};

// The same behaviour, traced apart.
ScriptKind Twin(const ScriptKind& of, ScriptKind::Trace trace);

// By the names of classes without "ActorJs_".
using ScriptKinds = OrderedMap<std::string, ScriptKind>;
ScriptKinds& AllScriptKinds();
void JoinScriptKinds();  // once all rows are there: adds the functions of `next`

}  // namespace zarn
