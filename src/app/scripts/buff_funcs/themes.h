#pragma once

#include "app/scripts/runtime/calls.h"

namespace zarn {

// A source for each, named like it. FillScripts calls them in this order.
void AddGenericGrants(BuffFuncs& f);         // Giving and removing buffs
void AddGenericResources(BuffFuncs& f);      // MP, cooldowns, effects
void AddHeroesShadows(BuffFuncs& f);         // Shadows of the carrier
void AddHeroesHbRg(BuffFuncs& f);            // The heroes hb and rg
void AddElementsLightning(BuffFuncs& f);     // Lightning, cooldowns, most hit points
void AddTalentsThresholds(BuffFuncs& f);     // Buffs above or below a limit
void AddTalentsBlocks(BuffFuncs& f);         // Balls, blocks and damage
void AddElementsFrost(BuffFuncs& f);         // Frost
void AddTalentsTimedRewards(BuffFuncs& f);   // Challenges against the clock, lent skills
void AddGenericLinks(BuffFuncs& f);          // Links, revival, teleports
void AddGenericActions(BuffFuncs& f);        // Changing actions, sending bullets
void AddElementsAuras(BuffFuncs& f);         // Poison, thunder and MP around the carrier
void AddElementsIceSpikes(BuffFuncs& f);     // Ice spikes, crystals, shields
void AddElementsFireRoads(BuffFuncs& f);     // Fireballs and burning roads
void AddElementsFireSpirits(BuffFuncs& f);   // Fire spirits, mines, spreading fire
void AddElementsBurns(BuffFuncs& f);         // Burning, bubbles, slimes, darkness
void AddElementsBindings(BuffFuncs& f);      // Being bound, struck or steered
void AddElementsPoisonPower(BuffFuncs& f);   // Stronger poison, slowness, shields
void AddElementsBladeRings(BuffFuncs& f);    // Damage by moving, rings of blades
void AddElementsPoisonZones(BuffFuncs& f);   // Poison zones, balls, lethal poison
void AddElementsSprites(BuffFuncs& f);       // Slimes, fire sprites, ice thorns
void AddElementsDarkBlades(BuffFuncs& f);    // Dark blades and shadows
void AddElementsDarkChains(BuffFuncs& f);    // Shadow monsters and the dark chain
void AddElementsLight(BuffFuncs& f);         // Light
void AddTalentsHits(BuffFuncs& f);           // Talents at hits and shields
void AddTalentsAffixes(BuffFuncs& f);        // Affixes
void AddTalentsDodges(BuffFuncs& f);         // Dodging
void AddBossesEliteCountdown(BuffFuncs& f);  // Elites that come when the time is up
void AddTalentsStreaks(BuffFuncs& f);        // Combos and rows of kills
void AddHeroesLentSkills(BuffFuncs& f);      // Lent skills
void AddTalentsFamilies(BuffFuncs& f);       // Buffs of single passives
void AddGenericFeedback(BuffFuncs& f);       // Stacks, scans, slow motion, vibration
void AddGenericTeamSkills(BuffFuncs& f);     // Skills for the team, displays
void AddBossesRecovery(BuffFuncs& f);        // Bosses that recover, armour, summoned gi
void AddHeroesFrogs(BuffFuncs& f);           // Summoned frogs
void AddBossesStaggers(BuffFuncs& f);        // Guides to weakness, passed on damage
void AddHeroesFreezes(BuffFuncs& f);         // Freezing the caster, drag
void AddBossesWeakness(BuffFuncs& f);        // Weak bosses and the camera on them
void AddHeroesRc(BuffFuncs& f);              // The hero rc
void AddGenericMotions(BuffFuncs& f);        // Motions, AI, sizes
void AddHeroesUseLimits(BuffFuncs& f);       // How often an attack may be used in the air
void AddHeroesTk(BuffFuncs& f);              // The hero tk
void AddHeroesSlimes(BuffFuncs& f);          // Slimes, and the hero kk's transmission
void AddHeroesHz(BuffFuncs& f);              // The hero hz
void AddGuestsSelka(BuffFuncs& f);           // The guest selka
void AddGenericTrails(BuffFuncs& f);         // Trails, teleports, heads
void AddGuestsStories(BuffFuncs& f);         // What guests say in levels 1 to 15
void AddGuestsLastStory(BuffFuncs& f);       // What guests say in level 31
void AddBossesLeiji(BuffFuncs& f);           // The thunder boss
void AddBossesTasks(BuffFuncs& f);           // Tasks in fights with bosses
void AddGenericSpawns(BuffFuncs& f);         // Copies, ends, parameters
void AddElementsPoisonDragon(BuffFuncs& f);  // Poison dragon, bubbles, totems
void AddBossesMi(BuffFuncs& f);              // The boss that blocks
void AddElementsTotemChain(BuffFuncs& f);    // Light between totems
void AddBossesSpider(BuffFuncs& f);          // The elite spider
void AddGuestsMorve(BuffFuncs& f);           // The guest morve: wounds, bullets, teleports
void AddGuestsMorveHover(BuffFuncs& f);      // The guest morve: hovering
void AddGuestsMorveSkills(BuffFuncs& f);     // The guest morve: skills, and the drill boss of the guests

}  // namespace zarn
