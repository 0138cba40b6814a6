#pragma once

#include "app/scripts/runtime/calls.h"

namespace zarn {

// A source for each, named like it. FillScripts calls them in this order.
void AddStatusHits(TriggerFuncs& f);        // A buff for whom a status is on
void AddKillsAndBalls(TriggerFuncs& f);     // Kills, balls, buffs for oneself
void AddSpawns(TriggerFuncs& f);            // Bullets, motions, other triggers
void AddThunder(TriggerFuncs& f);           // Blessings of thunder
void AddIce(TriggerFuncs& f);               // Blessings of ice
void AddFire(TriggerFuncs& f);              // Blessings of fire
void AddHeat(TriggerFuncs& f);              // Blessings of heat and movement
void AddBlades(TriggerFuncs& f);            // Balls, blades and blood
void AddPoison(TriggerFuncs& f);            // Blessings of poison
void AddShadow(TriggerFuncs& f);            // Blessings of shadow
void AddLight(TriggerFuncs& f);             // Blessings of light
void AddDamageRules(TriggerFuncs& f);       // More or less damage under a condition
void AddRewards(TriggerFuncs& f);           // For hits, kills and one's own state
void AddCharges(TriggerFuncs& f);           // MP by hits, bullets, links
void AddDamageFactors(TriggerFuncs& f);     // More or less damage
void AddConditionalBuffs(TriggerFuncs& f);  // Buffs under a condition
void AddChains(TriggerFuncs& f);            // Balls, attributes, triggers that fire others
void AddElites(TriggerFuncs& f);            // Bullets, elite monsters, the partner's distance

}  // namespace zarn
