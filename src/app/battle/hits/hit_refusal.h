#pragma once

#include "app/battle/fwd.h"
#include "engine/core/pointers.h"

namespace zarn {

// Why an attack that touched somebody, or was forced on him, cost him nothing.
enum class HitRefusal {
  // Nobody was hit
  BattleHolds,
  SameFaction,
  TreasureBox,
  Spared,
  AttackIsOver,
  AlreadyHit,
  ExcludedTag,
  InteractOnly,
  EnoughInAction,
  TooSoonAgain,
  NoPlayerBehind,
  UnknownHitData,
  NotAttackable,
  Invincible,
  AttackerMayNot,
  TakenByAction,
  NothingByScript,
  // The hit has landed
  ElementResisted,
  NoDamage,
  ShieldTookIt,
  KeepsHitPoints,
};

// Tells it in the log of the victim, when reasons are told. Always false, for those who answer whether a hit has landed.
HIDDEN bool RefuseHit(const Ptr<ActorBase>& attacker, const Ptr<ActorBase>& victim, HitRefusal why);

}  // namespace zarn
