#pragma once

#include <string>

namespace zarn {

class ActorBase;
class BattleBase;

// To compare two plays of a battle.

// All that it goes on from, as text: where two differ, they have fallen apart.
std::string StateOf(ActorBase& actor);
std::string StateOf(BattleBase& battle);
// Nothing of those who are there is drawn any more.
void HideActors(BattleBase& battle);

}  // namespace zarn
