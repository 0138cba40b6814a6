#pragma once

#include <string>
#include <vector>

#include "app/battle/values/core_values.h"
#include "host/commands/input_cmd.h"

namespace zarn {

struct ActorDieEffectAndPrior {
  std::string Name;
  Fp Prior;  // the highest one wins

  PROPERTY bool IsValid() const { return !Name.empty(); }
};

struct PlayerUIInfoBoardSettings {
  PlayerShowHPMode HPMode = PlayerShowHPMode::none;
  bool ShowName = false;

  void SetModesForSelfPlayer() { HPMode = PlayerShowHPMode::none; }
  void SetModesForReplicaPlayer() { HPMode = PlayerShowHPMode::none; }
  void SetModesForNPC() { HPMode = PlayerShowHPMode::auto_; }
};

struct InputCmdHistory {
  InputCmd Cmd = InputCmd::None;
  bool Pressing = false;
  Fp2 Dir;
  Fp LastPressTimeStamp;  // of the event, whether it was a press or a release
};

struct InputCmdAndDelay {
  InputCmd Cmd = InputCmd::None;
  Fp Delay;
};

struct PlayerSkillMpSlotCache {
  int32_t Slot = 0;
  Fp MpLimit;           // what a cast asks for
  Fp MpChange;          // a cost is negative
  Fp MpChangeLowbound;  // no cost goes below it
};

struct PlayerBulletActionReplace {
  std::string ActionGroup, ActionName;

  bool operator==(const PlayerBulletActionReplace&) const = default;
};

// Around the scanning actor and towards its front, or in the world: its user says which.
struct BattleTargetScanRange {
  BattleTargetScanShape Shape = BattleTargetScanShape::Rect;
  ValueRange RangeX, RangeY;

  BattleTargetScanRange() = default;
  explicit BattleTargetScanRange(BattleTargetScanShape shape) : Shape(shape) {}
  BattleTargetScanRange(BattleTargetScanShape shape, Fp centerX, Fp centerY, Fp radiusX, Fp radiusY);
  void SetCenterRadius(Fp centerX, Fp centerY, Fp radiusX, Fp radiusY);
  void SetRadius(Fp radiusX, Fp radiusY);
  void SetMinMax(Fp minX, Fp minY, Fp maxX, Fp maxY);
  void SetCenterSize2(Fp centerX, Fp centerY, Fp sizeX, Fp sizeY);
  std::string ToString() const;
};

}  // namespace zarn
