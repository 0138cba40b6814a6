/*
 * Keeps both ends of a hold, the list of those held and the back pointer to the holder, which have
 * to change together. TryGrabStart opens a hold, UpdateGrab carries it on and ends it, and Clear
 * breaks it from either side.
 */
#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// Whom an actor holds, and who holds it.
class PlayerGrab : public Object {
 public:
  Ptr<PlayerObj> Owner;
  List<Ptr<PlayerObj>> Grabbings;
  Ptr<PlayerObj> GrabbedBy;
  // The latest fighter in the box who could not be seized; the time beside it is the Owner's.
  Ptr<PlayerObj> LastGrabResisted;
  Fp LastGrabResistedTime;
  uint64_t m_GrabBuffTag = 0;
  // What the last UpdateGrab was given; its change to null ends the hold.
  Ptr<ActionGrabTimeRange> CurGrabControl;
  // Limit each event to one notice until somebody is let go.
  bool m_hasNotifyedGrabHit = false, m_hasNotifyedGrabSucc = false;

  explicit PlayerGrab(Ptr<PlayerObj> owner);
  PROPERTY bool IsGrabbing() const { return !Grabbings.empty(); }
  PROPERTY bool IsGrabbed() const { return static_cast<bool>(GrabbedBy); }
  void TryGrabStart(Ptr<ActionGrabStart> conf);
  void UpdateGrab(Ptr<ActionGrabTimeRange> grab, Ptr<GameActionLogic> action, Fp frameStart, Fp frameEnd, bool procControl,
                  bool procDamage);
  void DoUpdate(Fp) {}
  void Clear();
  void Release() { Clear(); }

 private:
  List<Ptr<ActorBase>>& FindTargets(const ActionGrabStart& conf) const;
  void TellTriggers(const ActionGrabStart& conf, Ptr<PlayerObj> first);
  void Seize(Ptr<PlayerObj> target);
  void LetGo(Ptr<PlayerObj> target);
  void Control(ActionGrabControlFrame& frame);
  void Hurt(Fp multiply);
  void End(const Ref<ActionHitData>& hit);
};

struct PlayerGrabUtil {
  static Fp2 CalcGrabTargetOffset(Ptr<PlayerObj> attacker, Ptr<PlayerObj> target, Ptr<ActionGrabControlFrame> frame);
  // The offset that would lead to where both stand now.
  static Fp2 InverseCalcGrabOffset(Ptr<PlayerObj> attacker, Ptr<PlayerObj> target, ActionGrabXOffsetMode xOffset,
                                   ActionGrabYOffsetMode yOffset);
};

}  // namespace zarn
