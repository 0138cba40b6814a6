#pragma once

#include <string>
#include <vector>

#include "engine/assets/basic_assets.h"

namespace zarn {

struct WayPoint {
  std::string name;
  Vector2 position;
};

// What the minimap and its fog know of a map.
class BaseMapAttr : public DataAsset {
 public:
  std::string mapName;
  Vector2 mapOrigin;
  int32_t width = 0, height = 0;
  std::vector<WayPoint> doorWayPoints, teleportWayPoints, treasureWayPoints;
};

}  // namespace zarn
