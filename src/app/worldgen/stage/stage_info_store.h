#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/worldgen/world_gen_define.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"

namespace zarn {

class StageBoundaryGenComp;

enum class MapObjectType : int32_t { None = 0, Platform = 1, TransPoint = 2, BornPos = 3 };

// Something notable in a stage.
struct MapObjectData {
  MapObjectType Tp = MapObjectType::None;
  float x = 0, y = 0, witdh = 0, height = 0;
};

// The rough layout of a stage, with its logic.
class MapCellData : public Component {
 public:
  float CellSize = 1;
  int32_t CellX = 0, CellY = 0;
  std::optional<List<int32_t>> Walls;  // row by row from below; 2 is a wall
  List<MapObjectData> Objs;
};

// What can be known of a stage without loading it.
class StageInfoModelBrief : public Object {
 public:
  std::string Name;
  int32_t BigCellW = 0, BigCellH = 0;  // in world cells
  float WallCellSize = 0;
  int32_t WallCellW = 0, WallCellH = 0;
  List<WorldGenRoomPathGate> Gates;
  std::optional<List<int32_t>> Walls;
  List<MapObjectData> Objs;

  StageInfoModelBrief() = default;
  StageInfoModelBrief(std::string name, const MapCellData& mapCellData, const StageBoundaryGenComp& boundGenComp);

  PROPERTY Vector2 WallSize() const {  // of all wall cells, in world units
    return {WallCellSize * static_cast<float>(WallCellW), WallCellSize * static_cast<float>(WallCellH)};
  }
  int32_t GetWall(int32_t x, int32_t y) const;  // 0 outside
  List<MapObjectData> GetMapObjsByType(MapObjectType tp) const;
};

class StageInfoStore : public DataAsset {
 public:
  static constexpr const char* AssetPath = "Assets/AssetBundle/GamePlay/Map/StageInfoStore/StageInfos.asset";

  List<Ref<StageInfoModelBrief>> stageInfos;

  // Takes the place of the brief of that name.
  void Save(const std::string& stageName, const MapCellData& mapCellData, const StageBoundaryGenComp& boundGenComp);
  void Clear() { stageInfos.clear(); }
  void Delete(int32_t index) { stageInfos.RemoveAt(static_cast<size_t>(index)); }
};

}  // namespace zarn
