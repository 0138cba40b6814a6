#pragma once

#include "app/scripts/actors/guests.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"

namespace zarn {

constexpr int drillObject = 3554;  // the action it starts with tells what it is

// From wall to wall around somebody, at most 16 to each side, less a margin.
struct Span {
  Fp left, right;

  explicit Span(const Ptr<ActorBase>& actor, Fp margin = {});
};

// Missiles for a MissileBoss: "DetermineMissileLeftOrRight", "ResetMissileIndex", "GenerateMissile". In a fixed room
// they only fly straight; elsewhere "InitRoom" measures it.
ScriptKind Missiles(bool isFixedRoom = false);

// An arrow or spear that was shot with this force ("", "Pierce") turns back. False for all others.
bool RepelShaft(const Ptr<ActorBase>& shaft, const std::string& force);

}  // namespace zarn
