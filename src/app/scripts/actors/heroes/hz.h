#pragma once

#include <string>

#include "app/battle/action/items/motion_items.h"
#include "app/battle/actor/modules/hang_modules.h"
#include "app/scripts/runtime/actor_js_kind.h"

namespace zarn {

// What the hero is seen to do while it hangs from its chain.
class ActorJs_hz_HangAnimController {
 public:
  enum class AnmState : int32_t { HangLoop = 0, Att1 = 1, AttLoop = 2, AttExit = 3, Count = 4 };
  struct AnmAndTime {
    std::string Anm;
    Fp Time;
  };

  AnmState CurSt = AnmState::HangLoop;
  Fp AnimEllaps;  // in this state

  ActorJs_hz_HangAnimController();
  void Tick(Ptr<PlayerObj> player, Fp dt);
  void hangLoopAnm(Ptr<PlayerObj> player);

 private:
  void Enter(const Ptr<PlayerObj>& player, AnmState state);
};

class ActorJs_hz : public ActorJs_kind {
 public:
  Ref<ActorBattleModule_RopeHingeAndDynamicMove> m_RopeDyna;
  HIDDEN ActorJs_hz_HangAnimController m_HangAnimController;  // goes on from one hang to the next, whoever hangs

  static bool checkMonsterCanBeDrag(Ptr<PlayerObj> monster);
  HIDDEN ActorBattleModule_RopeHingeAndDynamicMove& Rope();  // copies of the hero get theirs when they need it
  void Renew() override { m_RopeDyna = nullptr; }
};

// A chain, thrown and drawn between a bullet and an actor.
struct HzChain {
  struct Burst {
    const char* particles;
    float count;  // for a length of 5
  };

  static void Link(const Ptr<ActorBase>& bullet, const std::string& name, const Ptr<ActorBase>& to, ActorBindPos point);
  static Fp2 Aim(const Ptr<ActorBase>& hero);  // as the player steers, but not into the ground
  static AddMotionData Drag(Fp distance, Fp speed, Fp mostSpeed);  // to whom the moved one aims at
  // Somewhere along it all at once, in the skin of the hero.
  static void Flash(const Ptr<ActorBase>& hero, const std::string& name, Fp2 at, Fp2 way, const List<Burst>& bursts);
};

}  // namespace zarn
