#pragma once

#include "app/battle/map/map_element.h"

namespace zarn {

class BLLInstructionComp;
struct BLLEventCall;

// A named rectangle of a stage, which may have lists of the level's script below it.
class LogicRegion : public MapElement {
 public:
  PROPERTY bool IsElementSizeMeaningful() const override { return true; }
  PROPERTY Ptr<BLLContainer> RootBLLContainer();
  Ptr<BLLInstructionComp> findChildBLLWithName(const std::string& name) const;  // of active ones

 protected:
  // Runs what a callback names, for a player. The result is the list that goes on running, if any.
  Ptr<BLLInstructionComp> Call(const BLLEventCall& call, Ptr<PlayerObj> player);

 private:
  Ptr<BLLContainer> m_parentContainerCached;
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
