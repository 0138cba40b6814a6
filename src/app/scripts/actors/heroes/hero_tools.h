#pragma once

#include <string>

#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/script_kind.h"

namespace zarn {

// What several heroes do.

Fp2 Unit(Fp2 way);                             // of length 1; none stays none
Fp2 Steering(const Ptr<ActorBase>& actor);     // the way that its player steers, of length 1
// The nearest of them in that way, or else roughly in that way.
Ptr<ActorBase> PickAlong(const Ptr<ActorBase>& from, const List<Ptr<ActorBase>>& found, Fp2 way, ActorBindPos point);

bool EnterAt(const Ptr<ActorBase>& actor, const std::string& action, Fp time);  // false when it is refused
void ActWhenAlone(ActorCall& c);   // in that action when nobody stands in the box of the parameters
void SlideToHeight(ActorCall& c);  // of whom it has hit, in the action of the parameters
// Also before its pause is over. False.
bool SwitchSkill(const Ptr<PlayerObj>& player, const std::string& action, PlayerSkillGroup group);
bool RunOn(ActorCall& c, const std::string& action);  // in that action, at the speed of the parameters; false
// Two bullets with each repetition of a call, of those that were there at the first.
void SetOffInTurn(ActorCall& c, List<Held<BulletObj>>& bullets);
std::string Skinned(const Ptr<ActorBase>& actor, std::string effect);  // as the actor's skin has it

// A monster as the parameters want it, in its place and safe for a while. None when there is no such monster.
Ptr<PlayerObj> SummonAsTold(const ActorCall& c, const BattleUtilsJs::SummonMonsterParams& monster);
void SummonWithLimit(ActorCall& c);  // for the hero bl: the oldest ones make room

// ---- Skills that another hero has lent
Ptr<PlayerSkill> LentSkill(const Ptr<PlayerObj>& player, int32_t skillId);
Fp LentValue(const ActorCall& c, int32_t index, Fp otherwise = 1);  // of the skill that the player used last
void StopLentPause(ActorCall& c, const std::string& buff);          // for as long as this buff of the player lasts

// The longer the ultimate is charged, the wider it gets.
constexpr const char* ultraScale = "UltraBulletScale";
void ChargeUltra(ActorCall& c);

}  // namespace zarn
