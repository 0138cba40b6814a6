#pragma once

#include "app/battle/map/map_element.h"

namespace zarn {

// A named rectangle of a stage.
class LogicRegion : public MapElement {
 public:
  PROPERTY bool IsElementSizeMeaningful() const override { return true; }
};

// Where players and the camera may go. That of the whole stage is called "BoundsBase".
class BoundsRegion : public LogicRegion {
 public:
  bool EnablePlayerCollisionFX = true;
  Vector4 CameraBoundsOffsetXXYY;  // of the left, right, bottom and top edge

  PROPERTY MapElementType Type() const override { return MapElementType::BoundsRegion; }
  void SetType(MapElementType) override {}
  void ForceUpdateCameraBounds();
};

// Marks a place in a stage.
class BattleSyncTriggerPlacement : public MapElement {
 public:
  PROPERTY MapElementType Type() const override { return MapElementType::SyncTrigger; }
  void SetType(MapElementType) override {}
};

}  // namespace zarn
