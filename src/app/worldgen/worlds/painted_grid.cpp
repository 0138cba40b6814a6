#include "app/worldgen/worlds/painted_grid.h"

#include "engine/core/error.h"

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
      const char sign = rows[static_cast<size_t>(height - 1 - y)][static_cast<size_t>(x)];
      const auto cell = MakeRef<RoomModel>();
      cell->posX = x, cell->posY = y;
      cell->isRandomPoint = sign != ',';
      if (sign == '#') cell->roomType = RoomType::Stop;
      else if (sign == 'S') cell->roomType = RoomType::Start;
      else if (sign != '.' && sign != ',') {
        const BossType* kind = ends.Find(std::string(1, sign));
        cell->roomType = RoomType::End;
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

}  // namespace zarn::WorldGen
