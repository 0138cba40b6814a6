#pragma once

#include <functional>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {

// What only functions of passives need.

// The owner stands behind the actor. Some can't be taken from behind.
bool IsBehind(const TriggerCall& c, const Ptr<ActorBase>& actor);
bool StrikesFromBehind(const TriggerCall& c);
bool CantBeTakenFromBehind(const Ptr<ActorBase>& actor);

// A function that takes the share "v0" from hits of those with this tag.
std::function<bool(TriggerCall&)> ResistTag(const char* tag);
// More damage by "v0" to a shield; what goes beyond it loses the bonus.
bool HitShieldHarder(TriggerCall& c);
// No hit takes more than "v0" of the hit points that the owner began with.
bool CapByHealth(TriggerCall& c);

// Each n-th time that the passive succeeds; never for 0.
bool Succeeds(const TriggerCall& c, int n);
// One talent gives all passives of a kind its own pause in place of theirs.
bool RestShared(const TriggerCall& c, Fp cd, int talent = 9000);
// A buff that grows with the blessings of a series, beyond the first "v1", up to "v2".
bool GiveForSeries(const TriggerCall& c, int series, const char* buff);

// Once for a target at a time: a buff for the player behind the owner, and a mark for the target.
bool MarkPair(const TriggerCall& c, const char* own, const char* mark);

// A body that isn't a boss's vanishes at once.
bool ClearBody(const Ptr<PlayerObj>& dead);

// After a change of passives that bring skills.
void RefreshSkills(const Ptr<PlayerObj>& player);

}  // namespace zarn
