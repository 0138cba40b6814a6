#pragma once

#include <string>

#include "app/worldgen/worlds/world_gen_controller.h"
#include "app/worldgen/worlds/world_gen_result.h"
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
  int32_t waypoints = 6;
  OrderedMap<std::string, BossType> ends;  // what they are, by their sign
  List<std::string> rows;

  Ref<WorldModel> ToModel() const;  // ArgumentError when rows differ in length
};

// Grids of which each run gets a world of its own.
class PaintedWorld : public DataAsset {
 public:
  std::string Theme = "1";  // of the stages that its rooms become
  int32_t FewestRooms = 1, MostRooms = 99;
  List<PaintedGrid> Grids;
  List<BossType> Kinds;  // of rooms that stand somewhere on the way, besides the ends

  // Has all ends of one of the grids. `range` draws from its first to below its second number, and nothing else decides.
  // Null when no grid leaves room for such a world.
  HIDDEN Ref<WorldGenResult> Generate(const WorldGenController::Draws& range) const;

 private:
  bool PlaceKinds(const WorldGenResult& world, const WorldGenController::Draws& range) const;
};

}  // namespace zarn::WorldGen
