#pragma once

#include <string>
#include <type_traits>
#include <utility>

#include "engine/core/ordered_map.h"

namespace zarn {

// Functions that data calls by name. Each gets one record of all that its caller brings:
//
//   f["AddHPBuffDelay"] = [](ActorCall& c) { AddBuff(c.actor, {"1102", 1, c.p.GetFp("num")}); };
//
// One without a result counts as true.
template <class Call> class FuncTable {
 public:
  using Func = typename Call::Func;

  struct Slot {
    Func& func;

    template <class F> void operator=(F body) {
      func = [body](auto&&... given) {
        Call call(std::forward<decltype(given)>(given)...);
        if constexpr (std::is_void_v<decltype(body(call))>) return body(call), true;
        else return static_cast<bool>(body(call));
      };
    }
  };

  OrderedMap<std::string, Func> map;

  Slot operator[](const std::string& name) { return {map.Add(name)}; }  // throws for a name that is taken
};

}  // namespace zarn
