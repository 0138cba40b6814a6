#pragma once

#include "app/scripts/runtime/calls.h"

namespace zarn {

// A source for each, named like it. FillScripts calls them in this order.
void AddStates(ActorFuncs& f);          // Tags, sides, parameters and what the AI remembers
void AddScans(ActorFuncs& f);           // Looking for targets
void AddConditions(ActorFuncs& f);      // Questions; false makes an action stop or go on
void AddEffects(ActorFuncs& f);         // Effects and sounds
void AddFeedback(ActorFuncs& f);        // Views, vibration, time and camera
void AddSingleHits(ActorFuncs& f);      // Bullets of passives that hit: one step each
void AddIceHits(ActorFuncs& f);         // Bullets of passives that hit: ice, slowness, thunder
void AddFireHits(ActorFuncs& f);        // Bullets of passives that hit: fire and poison
void AddBloodHits(ActorFuncs& f);       // Bullets of passives that hit: blood, blades, light
void AddSkillHits(ActorFuncs& f);       // Bullets of lent skills and of guests that hit
void AddScanBullets(ActorFuncs& f);     // A bullet for whoever is found
void AddAimedShots(ActorFuncs& f);      // Bullets that are aimed at whoever is found
void AddShots(ActorFuncs& f);           // Bullets in general
void AddSpreadShots(ActorFuncs& f);     // Bullets strewn over an area or set in a ring
void AddSummons(ActorFuncs& f);         // Monsters and things
void AddHeroCopies(ActorFuncs& f);      // Copies of the acting hero
void AddFixedShots(ActorFuncs& f);      // Single bullets and events
void AddPassiveBullets(ActorFuncs& f);  // What a passive lets actions create
void AddElements(ActorFuncs& f);        // Lightning, fire, poison and ice as objects
void AddOwnBullets(ActorFuncs& f);      // Steering one's own bullets
void AddTurnedBullets(ActorFuncs& f);   // Turning the enemy's bullets round
void AddBuffGrants(ActorFuncs& f);      // Giving buffs
void AddBuffRemovals(ActorFuncs& f);    // Asking for buffs, taking and passing them on
void AddHits(ActorFuncs& f);            // Blocking, dodging, staggering, killing
void AddHitStops(ActorFuncs& f);        // How long a hit stops both sides, and what is seen of it
void AddActions(ActorFuncs& f);         // Changing the action
void AddScannedActions(ActorFuncs& f);  // Changing the action when somebody is near, or nobody
void AddSkills(ActorFuncs& f);          // Starting, chaining and muting skills
void AddResources(ActorFuncs& f);       // MP, flasks, triggers
void AddMotions(ActorFuncs& f);         // Scripted motions
void AddPlaces(ActorFuncs& f);          // Putting actors somewhere else, and turning them
void AddVelocities(ActorFuncs& f);      // Speed and ground
void AddDashes(ActorFuncs& f);          // Motions towards whoever is found

}  // namespace zarn
