/*
 * Declares stateless handlers for groups of action types, looked up by type through
 * ActionTypeSpecificProcListHolder. The ActionMgr passes itself in: OnActionUpdate gets the action
 * time that has passed, and OnActionTimeEnd gets the part of the frame left over once the action
 * has run out. A subclass overrides only what differs from the base, which lets updates go on and
 * looks for a successor at the end.
 */
#pragma once

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"
#include "fixed/fp_vector.h"

namespace zarn {

// What the kinds of actions do by themselves: stand, walk, fall, lie. They have no state of their own.
class ActionTypeSpecificProc_Base : public Object {
 public:
  virtual void OnActionStarted(Ptr<ActionMgr> owner);
  virtual bool OnActionUpdate(Ptr<ActionMgr> owner, Fp dt);  // false ends the actor's frame here
  // ActionMgr passes no negative dtRemain. An override that does not call the base has to settle
  // itself what follows the action.
  virtual void OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain);
};

class ActionTypeSpecificProc_Default : public ActionTypeSpecificProc_Base {
 public:
  bool OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) override;
};

class ActionTypeSpecificProc_Stand : public ActionTypeSpecificProc_Base {
 public:
  bool OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) override;
};

class ActionTypeSpecificProc_Move : public ActionTypeSpecificProc_Base {
 public:
  bool OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) override;
  void OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) override;
};

class ActionTypeSpecificProc_MoveAir : public ActionTypeSpecificProc_Base {
 public:
  bool OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) override;
  void OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) override;
};

class ActionTypeSpecificProc_Drop : public ActionTypeSpecificProc_Base {
 public:
  bool OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) override;
};

class ActionTypeSpecificProc_PassiveLie : public ActionTypeSpecificProc_Base {
 public:
  void OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) override;
};

class ActionTypeSpecificProc_Dead : public ActionTypeSpecificProc_Base {
 public:
  void OnActionTimeEnd(Ptr<ActionMgr> owner, Fp dtRemain) override;
};

class ActionTypeSpecificProc_Squat : public ActionTypeSpecificProc_Base {
 public:
  bool OnActionUpdate(Ptr<ActionMgr> owner, Fp dt) override;
};

struct ActionTypeSpecificProcListHolder {
  // The instances are static, so the pointer stays valid and must not be deleted.
  static Ptr<ActionTypeSpecificProc_Base> Get(ActionType type);
};

}  // namespace zarn
