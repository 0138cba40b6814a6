/*
 * Turns text grids into world models, and draws random worlds from them until one fits. Generate
 * picks a grid, lets a WorldGenController grow a tree on its model, converts that tree into a
 * result and has PlaceKinds give functions to some of the rooms. An attempt that fails on the way
 * is dropped whole, and the next one draws a grid again. The controller draws from the same range
 * as the code here.
 */
#include "app/worldgen/worlds/painted_grid.h"

#include <algorithm>

#include "engine/core/error.h"
#include "typedef.pb.h"

namespace zarn::WorldGen {

Ref<WorldModel> PaintedGrid::ToModel() const {
  const int32_t height = rows.Count(), width = height > 0 ? static_cast<int32_t>(rows[0].size()) : 0;
  for (const std::string& row : rows) {
    if (static_cast<int32_t>(row.size()) != width)
      throw ArgumentError("the row \"" + row + "\" isn't as long as the first one");
  }
  List<RoomRow> world;
  for (int32_t x = 0; x < width; ++x) {
    RoomRow& column = world.emplace_back();
    for (int32_t y = 0; y < height; ++y) {
      // The highest row comes first in the text, so y counts from the last one: with two rows, y 0
      // reads rows[1] and y 1 reads rows[0].
      const char sign = rows[static_cast<size_t>(height - 1 - y)][static_cast<size_t>(x)];
      const auto cell = MakeRef<RoomModel>();
      cell->posX = x;
      cell->posY = y;
      cell->isRandomPoint = sign != ',';
      if (sign == '#') cell->roomType = RoomType::Stop;
      else if (sign == 'S') cell->roomType = RoomType::Start;
      else if (sign != '.' && sign != ',') {
        // A sign that `ends` doesn't list still makes an end. Its kind is None, which
        // jumpTypeConvert later turns into a generic end.
        const BossType* kind = ends.Find(std::string(1, sign));
        cell->roomType = RoomType::End;
        // The character code is the group number: the sign 1 is stored as 49.
        cell->endType = sign;
        cell->bossType = kind ? *kind : BossType::None;
      }
      column.row.push_back(cell);
    }
  }
  const Ref<WorldModel> model = WorldModel::FromCells(std::move(world));
  model->SaveData(width, height, waypoints);
  return model;
}

Ref<WorldGenResult> PaintedWorld::Generate(const WorldGenController::Draws& range) const {
  constexpr int attempts = 1000;
  WorldGenController maker;
  maker.Range = range;
  for (int attempt = 0; attempt < attempts && !Grids.empty(); ++attempt) {
    const PaintedGrid& grid = Grids[static_cast<size_t>(range(0, Grids.Count()))];
    if (!maker.WorldGen(grid.ToModel()) || !maker.LostEnds().empty()) continue;
    const auto world = MakeRef<WorldGenResult>();
    world->Theme = Theme;
    world->ConvertFromWorldTree(*maker.start, maker.mapW, maker.mapH);
    const bool isOfSize = world->Rooms.Count() >= FewestRooms && world->Rooms.Count() <= MostRooms;
    if (isOfSize && PlaceKinds(*world, range)) return world;
  }
  return nullptr;
}

// Not where a run begins, nor where ways part, nor twice the same side by side.
bool PaintedWorld::PlaceKinds(const WorldGenResult& world, const WorldGenController::Draws& range) const {
  constexpr size_t firstSteps = 2;
  for (const BossType kind : Kinds) {
    const ::EWorldRoomFuncType function = WorldGenController::jumpTypeConvert(kind);
    List<Ref<WorldGenResultRoom>> free;
    std::ranges::copy_if(
        world.Rooms.begin() + firstSteps, world.Rooms.end(), std::back_inserter(free), [&](const auto& room) {
          // A generic end may be given a kind too, but a room that already has another function
          // keeps it.
          const bool hasNoKind =
              room->FuncType == ::EWorldRoomFuncType_None || room->FuncType == ::EWorldRoomFuncType_GenericEnd;
          const auto isSame = [&](const auto& near) { return near->FuncType == function; };
          return hasNoKind && room->ChildrenId.size() < 2 && std::ranges::none_of(world.GetNeighborRooms(room, 1), isSame);
        });
    if (free.empty()) return false;
    // The rooms are shared, so this changes the world although it is const. If a later kind finds
    // no room, Generate drops the half-labelled world.
    free[static_cast<size_t>(range(0, free.Count()))]->FuncType = function;
  }
  return true;
}

}  // namespace zarn::WorldGen
