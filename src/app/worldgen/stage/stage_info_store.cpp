/*
 * Condenses a stage's map data and generation parameters into a brief, answers queries on it, and
 * files it in the store by name. The big cell counts and gates come from the generation
 * parameters, the wall grid and objects from the map data.
 */
#include "app/worldgen/stage/stage_info_store.h"

#include <algorithm>

#include "app/worldgen/stage/stage_boundary_gen_comp.h"

namespace zarn {

StageInfoModelBrief::StageInfoModelBrief(std::string name, const MapCellData& mapCellData,
                                         const StageBoundaryGenComp& boundGenComp)
    : Name(std::move(name)),
      BigCellW(boundGenComp.GenParams.CellCountX),
      BigCellH(boundGenComp.GenParams.CellCountY),
      WallCellSize(mapCellData.CellSize),
      WallCellW(mapCellData.CellX),
      WallCellH(mapCellData.CellY),
      Gates(boundGenComp.GenParams.Gates),
      Walls(mapCellData.Walls),
      Objs(mapCellData.Objs) {}

int32_t StageInfoModelBrief::GetWall(int32_t x, int32_t y) const {
  if (!Walls || x < 0 || y < 0 || x >= WallCellW || y >= WallCellH) return 0;
  // Widened before multiplying, so large grids can't overflow. With 10 cells in a row, (3, 2) is
  // entry 23; a list too short for the index reads as 0.
  const int64_t index = x + int64_t{y} * WallCellW;
  return index < Walls->Count() ? (*Walls)[static_cast<size_t>(index)] : 0;
}

List<MapObjectData> StageInfoModelBrief::GetMapObjsByType(MapObjectType tp) const {
  List<MapObjectData> found;
  std::ranges::copy_if(Objs, std::back_inserter(found), [tp](const MapObjectData& object) { return object.Tp == tp; });
  return found;
}

void StageInfoStore::Save(const std::string& stageName, const MapCellData& mapCellData,
                          const StageBoundaryGenComp& boundGenComp) {
  auto brief = MakeRef<StageInfoModelBrief>(stageName, mapCellData, boundGenComp);
  const auto present = std::ranges::find(stageInfos, stageName, [](const auto& info) { return info->Name; });
  // Replacing in place keeps the other indices valid for Delete.
  if (present != stageInfos.end()) *present = std::move(brief);
  else stageInfos.push_back(std::move(brief));
}

}  // namespace zarn
