#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/ordered_map.h"

namespace zarn {

// Functions that data calls by name. Each gets one record of all that its caller brings:
//
//   f["AddHPBuffDelay"] = [](ActorCall& c) { AddBuff(c.actor, {"1102", 1, c.p.GetFp("num")}); };
//
// One without a result counts as true. What it may spawn stands beside its name, and is loaded before the fight; `$key` is a
// parameter of the call:
//
//   f("CreateBullet", "buff 1204, bullet $bullet_id") = …
//
template <class Call> class FuncTable {
 public:
  using Func = typename Call::Func;

  struct Slot {
    Func& func;

    template <class F> void operator=(F body) {
      func = [body](auto&&... given) {
        Call call(std::forward<decltype(given)>(given)...);
        if constexpr (std::is_void_v<decltype(body(call))>) {
          body(call);
          return true;
        } else {
          return static_cast<bool>(body(call));
        }
      };
    }
  };

  OrderedMap<std::string, Func> map;
  OrderedMap<std::string, std::string_view> spawns;

  Slot operator[](const std::string& name) { return {map.Add(name)}; }  // throws for a name that is taken
  Slot operator()(const std::string& name, std::string_view spawned) {
    Spawn(name, spawned);
    return (*this)[name];
  }
  void Spawn(const std::string& name, std::string_view spawned) { spawns[name] = spawned; }  // for functions made in a row
};

}  // namespace zarn
