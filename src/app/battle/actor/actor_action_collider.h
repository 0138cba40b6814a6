#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/physics2d/collider2d.h"
#include "math/physics/b2_collider2d.h"

namespace zarn {

// A piece of wall or ground that an action sets up for a while.
class ActorActionCollider : public Component {
 public:
  Ptr<ActorBase> Owner;
  Fp TimeRemain;
  Ptr<BoxCollider2D> ColFloat;
  Ptr<CorvexPhysics::Hybrid::B2BoxCollider2D> ColFp;  // only where battles use the fixed-point world
  std::string Tag;
  bool Bind = false;  // it moves with its actor
  Fp2 m_bindLocalPos;

  void InitWithOwner(Ptr<ActorBase> owner, Fp duration, Fp2 localCenter, Fp2 size, int32_t layer, bool bind);
  void setGlobalPos(Fp2 center);
  void DoUpdate(Fp dt);
  bool ShouldDestroy() const;
  void SetDisable();
};

class ActorActionColliderMgr : public Object {
 public:
  Ptr<ActorBase> Owner;
  List<Ptr<ActorActionCollider>> BoxList;
  Ptr<GameObject> Folder;  // below the actor's object

  explicit ActorActionColliderMgr(Ptr<ActorBase> owner);
  void ensureFolder();
  Ptr<ActorActionCollider> AddBoxByConf(Ptr<ActionCollideBox> conf);  // none when one with its tag is there
  Ptr<ActorActionCollider> AddBox(Fp2 localCenter, Fp2 size, Fp duration, int32_t layer, bool bind);
  Ptr<ActorActionCollider> FindByTag(const std::string& tag) const;
  void UpdateBoxs(Fp dt);
  void DisableAll();
  void DebugDump(std::string& sb);
};

}  // namespace zarn
