#pragma once

#include "app/scripts/runtime/script_kind.h"

namespace zarn {

// A source for each, named like it. FillScripts calls them in this order.
void AddHeroesBl(ScriptKinds& k);              // The hero bl
void AddHeroesBlBullets(ScriptKinds& k);       // Bullets of the hero bl, and of blades
void AddHeroesHb(ScriptKinds& k);              // The hero hb
void AddHeroesHbClones(ScriptKinds& k);        // Clones of the hero hb
void AddHeroesHz(ScriptKinds& k);              // The hero hz
void AddHeroesHzBullet(ScriptKinds& k);        // The chain of the hero hz
void AddBlessingsIce(ScriptKinds& k);          // Bullets of ice
void AddBlessingsBullets(ScriptKinds& k);      // Bullets of fire, darkness, summons and pickups
void AddHeroesKk(ScriptKinds& k);              // The hero kk
void AddHeroesKkBullet(ScriptKinds& k);        // Bullets of the hero kk
void AddHeroesKkLaser(ScriptKinds& k);         // Linked lasers of the hero kk
void AddHeroesEsHa(ScriptKinds& k);            // The heroes es and ha
void AddHeroesJn(ScriptKinds& k);              // The hero jn
void AddHeroesRc(ScriptKinds& k);              // The hero rc and its companions
void AddHeroesRcAttacks(ScriptKinds& k);       // Attacks of the hero rc
void AddHeroesRcBullets(ScriptKinds& k);       // Bullets of the hero rc
void AddHeroesRcFrog(ScriptKinds& k);          // The frog of the hero rc, and its lent skill
void AddBlessingsPoison(ScriptKinds& k);       // Bullets of poison
void AddHeroesRm(ScriptKinds& k);              // The hero rm and its bullets
void AddHeroesTk(ScriptKinds& k);              // The hero tk
void AddHeroesTkBalls(ScriptKinds& k);         // Balls of the hero tk
void AddHeroesRg(ScriptKinds& k);              // The hero rg and its bullets
void AddBlessingsThunder(ScriptKinds& k);      // Bullets of thunder, and the totem
void AddBlessingsLight(ScriptKinds& k);        // Bullets of light
void AddHeroesMa(ScriptKinds& k);              // The hero ma and its bullets
void AddHeroesNo(ScriptKinds& k);              // The hero no and its bullet
void AddHeroesLentBullets(ScriptKinds& k);     // Lent skills of bl, jn and kk
void AddHeroesHzLent(ScriptKinds& k);          // The lent skill of the hero hz
void AddMonstersAr(ScriptKinds& k);            // The boss ar and all that belong to it
void AddMonstersBigtree(ScriptKinds& k);       // The big tree
void AddMonstersMagnet(ScriptKinds& k);        // The magnet, and bullets that rebound
void AddMonstersDrill(ScriptKinds& k);         // The drill and its boss
void AddMonstersGuards(ScriptKinds& k);        // Conductor, shield bearer, thorns
void AddMonstersLeiji(ScriptKinds& k);         // The thunder boss
void AddMonstersLeijiBullets(ScriptKinds& k);  // Bullets of the thunder boss
void AddMonstersSmall(ScriptKinds& k);         // Small monsters
void AddMonstersMi(ScriptKinds& k);            // The boss mi
void AddMonstersMiHits(ScriptKinds& k);        // The boss mi when it is hit
void AddMonstersNan(ScriptKinds& k);           // The boss nan
void AddMonstersNanBullets(ScriptKinds& k);    // Bullets of the boss nan
void AddMonstersRotating(ScriptKinds& k);      // Hammers and rays that turn
void AddMonstersOre(ScriptKinds& k);           // Ore, heads, rinko
void AddMonstersTraps(ScriptKinds& k);         // Electric traps, gates, totems
void AddMonstersSearchlights(ScriptKinds& k);  // Searchlights
void AddMonstersSandworms(ScriptKinds& k);     // Sandworms and slimes
void AddMonstersSu(ScriptKinds& k);            // The boss su, and tentacles
void AddMonstersUnknown(ScriptKinds& k);       // Unknown ones, chests, small spiders
void AddMonstersUkboss(ScriptKinds& k);        // The boss that splits
void AddMonstersSpiderWeb(ScriptKinds& k);     // The elite spider: its web
void AddMonstersSpiderHunt(ScriptKinds& k);    // The elite spider: climbing, biting, breeding
void AddGuestsMorve(ScriptKinds& k);           // The guest morve
void AddGuestsMorveMoves(ScriptKinds& k);      // The guest morve: movement
void AddGuestsMorveAttacks(ScriptKinds& k);    // The guest morve: attacks
void AddGuestsMorveDefence(ScriptKinds& k);    // The guest morve: defence
void AddGuestsMorveHits(ScriptKinds& k);       // The guest morve: what its hits do
void AddGuestsMorveSkills(ScriptKinds& k);     // The guest morve: skills
void AddGuestsMorveBullet(ScriptKinds& k);     // Bullets of the guest morve
void AddGuestsDrillBoss(ScriptKinds& k);       // The drill boss of the guests, and its phases
void AddGuestsDrillMissiles(ScriptKinds& k);   // The drill boss of the guests: missiles
void AddGuestsDrillRocks(ScriptKinds& k);      // The drill boss of the guests: rocks
void AddGuestsDrillBarrages(ScriptKinds& k);   // The drill boss of the guests: barrages
void AddGuestsDrillBody(ScriptKinds& k);       // The drill boss of the guests: body, hands, pillars
void AddGuestsPlainDrill(ScriptKinds& k);      // The plain drill boss among guests
void AddGuestsDrillDrones(ScriptKinds& k);     // The drill boss of the guests: drones
void AddGuestsSelka(ScriptKinds& k);           // The guest selka
void AddGuestsSelkaSkills(ScriptKinds& k);     // The guest selka: skills
void AddGuestsSelkaBullet(ScriptKinds& k);     // Bullets of the guest selka
void AddGuestsSelkaLent(ScriptKinds& k);       // The lent skill of the guest selka
void AddGuestsMonsters(ScriptKinds& k);        // Monsters and things of the guests' levels

}  // namespace zarn
