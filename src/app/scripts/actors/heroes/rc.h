#pragma once

#include "app/battle/player/action_virtual_point_list.h"
#include "app/scripts/runtime/actor_js_kind.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

class ActorJs_rc : public ActorJs_kind {
 public:
  HIDDEN List<Held<BulletObj>> m_bulletObjSwitch;  // of the lightning rod, which uses two at a time

  static Ptr<PlayerObj> Find_gi(Ptr<PlayerObj> player);  // its companion; none
  void Summon_gi_Onborn();
  void Renew() override { m_bulletObjSwitch.clear(); }
};

class ActorJs_rcbullet : public ActorJs_kind {
 public:
  Ref<ActionVirtualPointList> RandPoints;  // laid out by the first call of an action
};

}  // namespace zarn
