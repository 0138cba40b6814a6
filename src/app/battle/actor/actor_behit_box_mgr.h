#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// The boxes in which an actor can be hit. The first is its body.
class ActorBehitBoxMgr : public Object {
 public:
  Ptr<ActorBase> Owner;
  List<Ptr<BehitBox>> BehitBoxList;
  Ptr<Transform> m_folder;
  bool m_behitBoxEnabled = true;
  List<BehitCollisionItem> m_ListCollisionInCurFrame;

  explicit ActorBehitBoxMgr(Ptr<ActorBase> owner) : Owner(owner) {}
  void Init();
  void RefreshHitBoxs();
  void SetEnableBoxs(bool enabled);  // as of the next refresh
  void DisableAll();
  Ptr<BehitBox> GetFirstBehitBox() const;
  void AddBehitCollision(Ptr<HitBox> hitBox, Ptr<BehitBox> behitBox);
  void ProcBehitCollisionInFrame(Fp deltaTime);  // after the step of the physics that gathered them
  void OnDrawGizmos();
};

// Hits that an actor has taken, for those that count only so often.
class ActorBehitHistory : public Object {
 public:
  List<BehitRecWTime> m_list;
  int32_t HitCountInAction = 0;  // that it has landed

  bool CheckCanHit(Ptr<ActorBase> attacker, const std::string& attackerAction, const std::string& id) const;
  void AddBehitIdRec(Ptr<ActorBase> attacker, const std::string& attackerAction, const std::string& id, Fp time,
                     int32_t maxTimes);
  void DoUpdate(Fp dt);
  bool DeleteById(const std::string& id);
  void Clear();
};

class ActorBlackList : public Object {
 public:
  List<Ptr<ActorBase>> HitBlackList;  // whom the actor doesn't hit

  void ClearAll() { HitBlackList.clear(); }
};

}  // namespace zarn
