#pragma once

#include "app/battle/fwd.h"
#include "app/input/command_receiver.h"
#include "engine/core/list.h"

namespace zarn {

class TriggerRegion;
enum class PVPTRType : int32_t;

// All that the battle asks of online play: the arena, the team modes and the waiting room each derive from it. Here
// it answers as if there were none.
class OnlineMode : public CommandReceiver {
 public:
  static inline Ptr<OnlineMode> Current;  // none offline
  // A mode calls it when it begins. It ends with its object, or with the next one.
  HIDDEN static void Begin(Ptr<OnlineMode> mode) { CommandReceiver::Current = Current = mode; }

  virtual Ptr<PlayerObj> MainPlayer() const { return {}; }
  virtual List<Ptr<PlayerObj>> Actors() const { return {}; }
  virtual bool HasFreeTimeScale() const { return false; }  // it may slow the battle down
  virtual void PrintLogs(int32_t /*seconds*/) {}
  virtual void UpdateActorVisibility() {}  // after the local player has jumped, or the client has caught up

  virtual void ChangeMonsterAttr(int32_t /*monsterId*/, ActorAttrBaseSet&) {}
  virtual void OnDeath(Ptr<PlayerObj> /*killer*/, PlayerObj& /*dead*/) {}
  virtual Ref<PlayerTriggerNode> AddBless(PlayerObj&, int32_t /*blessId*/, int32_t /*quality*/) { return {}; }
  virtual void DropBoxes(PlayerObj&, const List<Ref<DropBoxInfo>>&) {}

  // In the waiting room, where the player is thrown with this speed
  virtual void Bounce(Fp2 /*speed*/) {}

  // In the arena. A boss stays hidden until its time, in seconds.
  virtual void AddOneBoss(Ptr<PlayerObj> /*boss*/, Fp2 /*position*/, int32_t /*time*/) {}
  virtual void AddTriggerRegion(PVPTRType, Ptr<TriggerRegion>) {}
};

}  // namespace zarn
