#pragma once

#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "fixed/rect_fp.h"

namespace zarn {

struct MapMovableRange {
  Fp xMin, xMax, yMin, yMax;

  RectFp GetRect() const { return {xMin, yMin, xMax - xMin, yMax - yMin}; }
};

// Where actors may walk in a stage. It stands in the stage's logic; one without it has no such limits.
class MapMovableRangeData : public Component {
 public:
  static constexpr float RoleSizeX = 0.4f, RoleSizeY = 2, PtSpace = 0.2f;

  struct MPt {
    Fp2 p;
    int32_t RIndex = 0;
  };

  List<MapMovableRange> MoveRanges;
  bool DebugDraw = false;

  void GenerateData() {}
};

}  // namespace zarn
