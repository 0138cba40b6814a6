#pragma once

#include "app/battle/map/regions.h"
#include "engine/core/list.h"

namespace zarn {

class JoystickVibrationConfig;

// Throws those into the air who stand in its region, when somebody asks it to.
class BouncePlayers : public Component {
 public:
  Ptr<LogicRegion> BounceRegion;
  Vector2 MinSpeed{10, 10}, MaxSpeed{-10, 10};
  Ptr<MapElement> Element;  // what is seen to move
  Ref<JoystickVibrationConfig> VibrateOnBounce;
  UNSAVED List<Ptr<ActorBase>> m_TargetList;  // of the last time

  void detectAndBounce();
  void detectSelf();  // in the room where players wait for a fight
  void bounceElement();
  void getPlayersInRegion(const List<Ref<ActorBase>>& actors);
  bool checkPlayerInRegion(Ptr<ActorBase> actor) const;
  PROPERTY Vector2 regionCenter() const;
};

}  // namespace zarn
