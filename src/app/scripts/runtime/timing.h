#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "app/scripts/runtime/calls.h"

namespace zarn {

// One draw each. Draws are part of the battle's state: never more of them on one client than on another.
bool Chance(Fp probability);         // a draw below it
bool ChanceOrEqual(Fp probability);  // a draw up to it

inline bool Every(int count, int n) { return n > 0 && count % n == 0; }  // each n-th; never for 0
// Which repetition of its timed item has called, from 0. Ask before you do anything: calls nest.
int FiringIndex(const ActorCall& c);

// Calls a function of the actor by its name, after so many seconds. Nothing else can be put off.
void Later(const Ptr<ActorBase>& actor, Fp seconds, const std::string& function,
           std::initializer_list<std::pair<const char*, Any>> params = {});

}  // namespace zarn
