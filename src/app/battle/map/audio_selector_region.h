/*
 * Holds separate operations for entering and leaving a region, chosen as data and run when the
 * local player crosses its border.
 */
#pragma once

#include <string>

#include "app/battle/map/regions.h"
#include "engine/core/list.h"

namespace zarn {

enum class OperationType : int32_t { None = 0, SetLabel = 1, RestoreLabel = 2, Play = 3, Stop = 4 };

// Where the local player sounds different, or something is heard while that player is there.
class AudioSelectorRegion : public LogicRegion {
 public:
  OperationType EnterOperation = OperationType::SetLabel;
  std::string Label;
  List<Ptr<SonavoxAudioAssist>> AudioAssists;
  OperationType ExitOperation = OperationType::RestoreLabel;
  std::string ExitLabel;
  List<Ptr<SonavoxAudioAssist>> ExitAudioAssists;
  // When set, the object's absolute world scale stretches the region; otherwise Width and Height
  // are used as they are.
  bool UseTransformScale = false;
  // The result of the last check, which Update needs to tell a crossing from staying.
  UNSAVED bool IsTriggering = false;

  PROPERTY MapElementType Type() const override { return MapElementType::AudioSelectorRegion; }
  // The class alone decides the type, so a value set from outside is dropped.
  void SetType(MapElementType) override {}

  void doOperation(Ptr<PlayerObj> player, OperationType op);
  void setLabel(Ptr<PlayerObj> player);
  void restoreLabel(Ptr<PlayerObj> player);
  void audioAssistsPlay();
  void audioAssistsStop();
  void notifyEnter(Ptr<PlayerObj> player) { doOperation(player, EnterOperation); }
  void notifyExit(Ptr<PlayerObj> player);

 protected:
  void Update() override;

 private:
  bool IsInside(const PlayerObj& player) const;
};

}  // namespace zarn
