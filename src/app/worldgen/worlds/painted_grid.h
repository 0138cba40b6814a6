#pragma once

#include <string>

#include "app/worldgen/worlds/world_model.h"
#include "engine/core/ordered_map.h"

namespace zarn::WorldGen {

// A grid that is painted as text, its highest row first:
//
//   {waypoints: 4, ends: {1: "Shop", 2: "LittleBoss"},
//    rows: ["..1.",
//           "S.#2"]}
//
// `.` may become a room, `,` too but holds no waypoint, `#` never does. `S` is a start, other signs are groups of ends.
struct PaintedGrid {
  std::string theme = "1";
  int32_t waypoints = 6;
  OrderedMap<std::string, BossType> ends;  // what they are, by their sign
  List<std::string> rows;

  Ref<WorldModel> ToModel() const;  // ArgumentError when rows differ in length
};

}  // namespace zarn::WorldGen
