#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/event.h"
#include "engine/core/list.h"
#include "math/physics/actor_box2d.h"

namespace zarn {

// Where an actor hits. Boxes are reused; their number tells one use from the next.
class HitBox : public ActorBox2D {
 public:
  Ptr<ActorBase> Attacker;
  std::string ActionName;
  HitBoxConfigAndIndex Src;
  int32_t EffectiveHitCount = 0;
  int32_t UniqueId = 0;
  List<Ptr<ActorBase>> m_HitHistory;
  static inline int32_t s_UniqueIdGen = 0;

  void Init(Ptr<ActorBase> attacker, const std::string& actionName, Fp2 position, Fp2 size, Fp rotation);
  void DisableAndUnref();
  void AddHistory(Ptr<ActorBase> victim);
  bool HasHistory(Ptr<ActorBase> victim) const;
  PROPERTY Vector2 CenterPos() const;
};

// Where an actor can be hit.
class BehitBox : public ActorBox2D {
 public:
  Ptr<ActorBase> Owner;
  int32_t Index = 0;
  Event<Ptr<Component>, bool> OnWindTrigger;  // the wind, and whether it has come or gone

  void Init(Ptr<ActorBase> actor, Fp2 position, Fp2 size, int32_t layer);

  // Both physics tell of what comes and goes.
  HIDDEN void OnTriggerEnter2D(Collider2D& other) override;
  HIDDEN void OnTriggerExit2D(Collider2D& other) override;
  HIDDEN void OnTriggerB2Enter2D(B2Collider2D& other) override;
  HIDDEN void OnTriggerB2Exit2D(B2Collider2D& other) override;

 private:
  void Enter(Component& other);
  void Leave(Component& other);
};

}  // namespace zarn
