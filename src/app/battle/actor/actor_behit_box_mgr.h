#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn {

// The boxes in which an actor can be hit. The first is its body, the others are there while its action wants them.
class ActorBehitBoxMgr : public Object {
 public:
  Ptr<ActorBase> Owner;
  List<Ptr<BehitBox>> BehitBoxList;
  Ptr<Transform> m_folder;
  bool m_behitBoxEnabled = true;
  List<BehitCollisionItem> m_ListCollisionInCurFrame;

  explicit ActorBehitBoxMgr(Ptr<ActorBase> owner);
  void Init();
  void RefreshHitBoxs();
  void SetEnableBoxs(bool enabled);  // the body alone, as of the next refresh
  void DisableAll();
  HIDDEN void KeepOnlyBody();
  Ptr<BehitBox> GetFirstBehitBox() const;
  void AddBehitCollision(Ptr<HitBox> hitBox, Ptr<BehitBox> behitBox);
  void ProcBehitCollisionInFrame(Fp deltaTime);  // after the step of the physics that gathered them
  void OnDrawGizmos();

 private:
  void tryCreateBox(int32_t count);
  void refreshBox0();
  void refreshExtraBoxs();
  void PlaceAs(BehitBox& box, const ActionBehitBox& shape);
  void sortBehitCollisions();
  void procOneBehitCol(const BehitCollisionItem& contact);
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

  void ClearAll();
};

}  // namespace zarn
