#pragma once

#include <string>

#include "app/battle/map/regions.h"
#include "app/worldgen/stage/spawn_points.h"
#include "engine/core/list.h"

namespace zarn {

struct StageSectorGenLayer {
  List<std::string> Flags;
  int32_t SizeMin = 5, SizeMax = 15;
};

// Where a generator would place pieces of a stage. The running game has none.
class StageSectorGenRegion : public LogicRegion {
 public:
  enum class AutoGenType : int32_t { Dont = 0, GenWithSeed = 1, GenRandomSeed = 2 };

  std::string PoolId;
  int32_t RandSeed = 0;
  List<StageSectorGenLayer> Layers;
  bool DebugDraw = true;
  AutoGenType RegenerateType = AutoGenType::Dont;

  void RuntimeGenerateOnStart() {}
  PROPERTY float EstimatedSize() const { return Width() * Height() / 35; }
};

// Changes the places at which things appear around it.
class StageSpawnPointsMask : public Component {
 public:
  enum class Operation : int32_t { Delete = 0, AddFlag = 1, RemoveFlag = 2 };

  float ExtendX = 1, ExtendY = 1;
  Operation Oper = Operation::Delete;
  StageGenSpawnPointFlags ModifyFlags = StageGenSpawnPointFlags::None;

  PROPERTY Rect GlobalRect() const {
    const Vector3 place = transform().position();
    return {place.x - ExtendX, place.y - ExtendY, 2 * ExtendX, 2 * ExtendY};
  }
};

}  // namespace zarn
