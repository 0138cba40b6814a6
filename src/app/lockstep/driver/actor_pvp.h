#pragma once

#include <string>

#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/fwd.h"
#include "app/input/online_commands.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

class PlayerInput;

enum class CustomActorPVPActionType : int32_t { Stand = 0, Move = 1, Jump = 2, Attack = 3 };

// The hero of one player of an online fight, on the hero's own object. It does what that player's commands say once they
// have come back from the relay.
class ActorPVP : public Moxa::Core::DelegatedBehaviour {
 public:
  UNSAVED Ptr<PlayerObj> m_playerObj;
  UNSAVED Ptr<PlayerInput> m_input;
  std::string m_name;
  int32_t m_index = 0;  // in the room
  int32_t m_uid = 0;    // the hero's unique id
  // Of the step before and of this one. For scripts
  Fp3 m_logicLastPosition, m_logicPosition;
  QuaternionFp m_logicQuaternion;
  bool m_logicFlash = false;
  Fp3 m_blinkPosition;

  void Init(Ptr<PlayerObj> playerObj);
  void AddCommand(const InputCommandData& data);

  int32_t GetUniqueId() const { return m_uid; }
  Fp GetHp() const;
  void SyncPosition(Fp2 pos) { SetPosition(pos); }
  void SetPosition(Fp2 pos);
  void SetDir(Fp dir);
  void SyncRotation(Fp rot) { SetDir(rot); }
  PROPERTY Ptr<Transform> RenderTransform() const;
  PROPERTY Ptr<Transform> LogicTransform() const { return &transform(); }
  PROPERTY Ptr<zarn::VisualObject> VisualObject() const { return visual; }
  static CustomActorPVPActionType GetPVPActionType(Ptr<PlayerObj> plo);

  virtual void Tick(Fp delta);
  virtual void LateTick(Fp) {}

 private:
  void OpenBox(int32_t uid);
  void HelpUp(int32_t uid);
  void MoveThroughWormHole(int32_t from, int32_t to, int32_t room);

  Own<zarn::VisualObject> visual;
};

}  // namespace zarn
