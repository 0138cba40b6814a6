#pragma once

#include "app/ai/ai_task.h"
#include "app/battle/player/behit_splitter.h"

namespace zarn::GamePlay::AINodes {

// The first connection leads to what the actor usually does, the others to how it takes a hit. A reaction begins within
// the hit and goes on until the node is reset.
class AIPlayerPassiveSpliter : public BehitSplitter {
 public:
  // Which connection it is, and how long no other hit counts then. 0: none.
  BBParameter<int32_t> HitBackPort{1};
  BBParameter<Fp> HitBackCD{1};
  BBParameter<int32_t> HitFlyPort{2};
  BBParameter<Fp> HitFlyCD{1};
  BBParameter<int32_t> HitArmorPort{3};
  BBParameter<Fp> HitArmorCD{1};
  UNSAVED int32_t m_runningPassivePort = -1;

  int MaxOut() const override { return 4; }
  PROPERTY bool IsHitbackPortValid() const { return IsPort(HitBackPort.Get()); }
  PROPERTY bool IsHitflyPortValid() const { return IsPort(HitFlyPort.Get()); }
  PROPERTY bool IsHitArmorPortValid() const { return IsPort(HitArmorPort.Get()); }

  HIDDEN void ExecuteBeHit(PlayerAI_Treelet& runner, Treelet::Blackboard& blackboard,
                           Ptr<ActorHitResult> hitResult) override;

 protected:
  Treelet::Status Perform(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) override;
  void OnReset() override;

 private:
  struct Reaction {
    int32_t port = 0;
    Fp cooldown;
  };

  bool IsPort(int32_t port) const { return port >= 0 && port < out.Count(); }
  Reaction ReactionTo(const ActorHitResult& hit, const PlayerObj& owner) const;
  const Treelet::Connection& To(int32_t port) const { return out[static_cast<size_t>(port)]; }
};

}  // namespace zarn::GamePlay::AINodes
