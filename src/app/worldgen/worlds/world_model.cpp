/*
 * Sorts painted cells into starts and groups of ends, and looks up stored grids by index.
 */
#include "app/worldgen/worlds/world_model.h"

#include "engine/core/ordered_map.h"

namespace zarn::WorldGen {

Ref<WorldModel> WorldModel::FromCells(List<RoomRow> world) {
  List<Ref<RoomModel>> starts;
  OrderedMap<int32_t, RoomRow> ends;
  for (const RoomRow& column : world) {
    for (const Ref<RoomModel>& cell : column.row) {
      if (cell->roomType == RoomType::Start) starts.push_back(cell);
      // The first cell of a group creates its row: ends of types 5, 2 and 5 give two rows, one
      // with two cells.
      if (cell->roomType == RoomType::End) ends[cell->endType].row.push_back(cell);
    }
  }
  List<RoomRow> endRooms;
  for (const auto& [group, row] : ends) endRooms.push_back(row);
  return MakeRef<WorldModel>(std::move(world), std::move(starts), std::move(endRooms));
}

Ref<WorldModel> WorldStoreSeed::Load(int32_t index) const {
  return index >= 0 && index < worlds.Count() ? worlds[static_cast<size_t>(index)] : nullptr;
}

}  // namespace zarn::WorldGen
