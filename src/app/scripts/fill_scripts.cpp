/*
 * Builds the tables through which functions are found by name, once per process. Actor, buff and
 * trigger functions are first gathered in local tables by lists of adder functions. What each
 * table notes as spawned is then copied into the preload configuration, and the functions
 * themselves are moved into the registries of ActorFuncsJs, BuffFuncsJs and TriggerFuncsJs. The
 * script kinds take another path: their adders write straight into the shared AllScriptKinds(),
 * whose spawns are read afterwards. Joining the kinds and adding the level functions come last.
 */
#include "app/scripts/fill_scripts.h"

#include <initializer_list>

#include "app/battle/preload/cs_script_preload_config.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/buff_funcs/themes.h"
#include "app/scripts/level_funcs/level_funcs.h"
#include "app/scripts/trigger_funcs/themes.h"

namespace zarn {
namespace {

// Plain function pointers, so an adder has to be a free function or a lambda without captures.
// Alias and table type together decide which overload a bare name in a list stands for.
template <class Table> using Themes = std::initializer_list<void (*)(Table&)>;

// Runs the adders in the order in which they are listed, all on the same table, so a later one
// sees what earlier ones have put there. Callers name Table explicitly, because names such as
// AddHeroesHz stand both in the buff list and in the list of kinds.
template <class Table> void Fill(Table& table, Themes<Table> themes) {
  for (const auto add : themes) add(table);
}

// Both maps must have the same type, since Funcs is deduced from each of them. A name that the
// target already holds gets the new function, and other entries there stay. The source keeps its
// names, but their functions are moved from, so it must not be called through afterwards.
template <class Funcs> void Move(Funcs& from, Funcs& to) {
  for (auto& [name, function] : from) to[name] = std::move(function);
}

// Files each entry under two keys, first the module, then the function, so equal function names in
// two modules don't collide. The same pair given twice keeps the later value. With no spawns the
// loop doesn't run, and the module gets no entry here.
void AddSpawns(const std::string& module, const OrderedMap<std::string, std::string_view>& spawns) {
  for (const auto& [function, spawned] : spawns) CsScriptPreloadConfig::Spawns[module][function] = spawned;
}

}  // namespace

void FillScripts() {
  static bool areFilled = false;
  // The exchange sets the flag and hands back its old value in one step: the first call reads
  // false and goes on, the second reads true and returns. As the flag is set before the work, a
  // call made from within one of the adders returns at once too.
  if (std::exchange(areFilled, true)) return;

  ActorFuncs actors;
  // An adder takes part only by being listed; one that is declared in a theme header but left out
  // here still compiles, yet its functions don't reach the table through this call.
  Fill<ActorFuncs>(
      actors,
      {AddStates,     AddScans,        AddConditions, AddEffects,        AddFeedback,   AddSingleHits,     AddIceHits,
       AddFireHits,   AddBloodHits,    AddSkillHits,  AddScanBullets,    AddAimedShots, AddShots,          AddSpreadShots,
       AddSummons,    AddHeroCopies,   AddFixedShots, AddPassiveBullets, AddElements,   AddOwnBullets,     AddTurnedBullets,
       AddBuffGrants, AddBuffRemovals, AddHits,       AddHitStops,       AddActions,    AddScannedActions, AddSkills,
       AddResources,  AddMotions,      AddPlaces,     AddVelocities,     AddDashes});
  BuffFuncs buffs;
  // The prefixes name themes but don't group the list: the order written here is the order of the
  // calls. Check for names that two themes share before moving an entry.
  Fill<BuffFuncs>(buffs, {AddGenericGrants,
                          AddGenericResources,
                          AddHeroesShadows,
                          AddHeroesHbRg,
                          AddElementsLightning,
                          AddTalentsThresholds,
                          AddTalentsBlocks,
                          AddElementsFrost,
                          AddTalentsTimedRewards,
                          AddGenericLinks,
                          AddGenericActions,
                          AddElementsAuras,
                          AddElementsIceSpikes,
                          AddElementsFireRoads,
                          AddElementsFireSpirits,
                          AddElementsBurns,
                          AddElementsBindings,
                          AddElementsPoisonPower,
                          AddElementsBladeRings,
                          AddElementsPoisonZones,
                          AddElementsSprites,
                          AddElementsDarkBlades,
                          AddElementsDarkChains,
                          AddElementsLight,
                          AddTalentsHits,
                          AddTalentsAffixes,
                          AddTalentsDodges,
                          AddBossesEliteCountdown,
                          AddTalentsStreaks,
                          AddHeroesLentSkills,
                          AddTalentsFamilies,
                          AddGenericFeedback,
                          AddGenericTeamSkills,
                          AddBossesRecovery,
                          AddHeroesFrogs,
                          AddBossesStaggers,
                          AddHeroesFreezes,
                          AddBossesWeakness,
                          AddHeroesRc,
                          AddGenericMotions,
                          AddHeroesUseLimits,
                          AddHeroesTk,
                          AddHeroesSlimes,
                          AddHeroesHz,
                          AddGuestsSelka,
                          AddGenericTrails,
                          AddGuestsStories,
                          AddGuestsLastStory,
                          AddBossesLeiji,
                          AddBossesTasks,
                          AddGenericSpawns,
                          AddElementsPoisonDragon,
                          AddBossesMi,
                          AddElementsTotemChain,
                          AddBossesSpider,
                          AddGuestsMorveHover,
                          AddGuestsMorve,
                          AddGuestsMorveSkills});
  TriggerFuncs triggers;
  // AddSpawns here is the overload that takes a TriggerFuncs&, chosen by the pointer type of the
  // list. It is not the helper above, which takes a module name and a map.
  Fill<TriggerFuncs>(triggers, {AddStatusHits, AddKillsAndBalls, AddSpawns, AddThunder, AddIce, AddFire, AddHeat, AddBlades,
                                AddPoison, AddShadow, AddLight, AddDamageRules, AddRewards, AddCharges, AddDamageFactors,
                                AddConditionalBuffs, AddChains, AddElites});
  // The module names are plain strings that become keys of the configuration, so whoever looks
  // spawns up must use the same spelling. These calls read only the spawns of each table and the
  // moves below touch only its map, so neither disturbs the other.
  AddSpawns("ActorFuncs", actors.spawns);
  AddSpawns("BuffFuncs", buffs.spawns);
  AddSpawns("TriggerFuncs", triggers.spawns);
  // From here on the local tables hold empty shells of functions. Anything that still needs to
  // call or copy a function from them belongs above this line.
  Move(actors.map, ActorFuncsJs::AllFuncs());
  Move(buffs.map, BuffFuncsJs::AllFuncs());
  Move(triggers.map, TriggerFuncsJs::AllFuncs());

  // No local table and no Move here: the adders work on the shared registry itself, so what they
  // enter is visible in it at once.
  Fill<ScriptKinds>(AllScriptKinds(), {AddHeroesBl,
                                       AddHeroesBlBullets,
                                       AddHeroesHb,
                                       AddHeroesHbClones,
                                       AddHeroesHz,
                                       AddHeroesHzBullet,
                                       AddBlessingsIce,
                                       AddBlessingsBullets,
                                       AddHeroesKk,
                                       AddHeroesKkBullet,
                                       AddHeroesKkLaser,
                                       AddHeroesEsHa,
                                       AddHeroesJn,
                                       AddHeroesRc,
                                       AddHeroesRcAttacks,
                                       AddHeroesRcBullets,
                                       AddHeroesRcFrog,
                                       AddBlessingsPoison,
                                       AddHeroesRm,
                                       AddHeroesTk,
                                       AddHeroesTkBalls,
                                       AddHeroesRg,
                                       AddBlessingsThunder,
                                       AddBlessingsLight,
                                       AddHeroesMa,
                                       AddHeroesNo,
                                       AddHeroesLentBullets,
                                       AddHeroesHzLent,
                                       AddMonstersAr,
                                       AddMonstersBigtree,
                                       AddMonstersMagnet,
                                       AddMonstersDrill,
                                       AddMonstersGuards,
                                       AddMonstersLeiji,
                                       AddMonstersLeijiBullets,
                                       AddMonstersSmall,
                                       AddMonstersMi,
                                       AddMonstersMiHits,
                                       AddMonstersNan,
                                       AddMonstersNanBullets,
                                       AddMonstersRotating,
                                       AddMonstersOre,
                                       AddMonstersTraps,
                                       AddMonstersSearchlights,
                                       AddMonstersSandworms,
                                       AddMonstersSu,
                                       AddMonstersUnknown,
                                       AddMonstersUkboss,
                                       AddMonstersSpiderWeb,
                                       AddMonstersSpiderHunt,
                                       AddGuestsMorve,
                                       AddGuestsMorveMoves,
                                       AddGuestsMorveAttacks,
                                       AddGuestsMorveDefence,
                                       AddGuestsMorveHits,
                                       AddGuestsMorveSkills,
                                       AddGuestsMorveBullet,
                                       AddGuestsDrillBoss,
                                       AddGuestsDrillMissiles,
                                       AddGuestsDrillRocks,
                                       AddGuestsDrillBarrages,
                                       AddGuestsDrillBody,
                                       AddGuestsPlainDrill,
                                       AddGuestsDrillDrones,
                                       AddGuestsSelka,
                                       AddGuestsSelkaSkills,
                                       AddGuestsSelkaBullet,
                                       AddGuestsSelkaLent,
                                       AddGuestsMonsters});
  // Has to follow the Fill above, since it walks the kinds that the adders have entered; before
  // it, their spawns would be missed. Each kind becomes a module of its own: one named "x" is
  // filed as "ActorJs_x".
  for (const auto& [name, kind] : AllScriptKinds()) AddSpawns("ActorJs_" + name, kind.functions.spawns);
  // Called when every adder in the list above has run, and after the spawns of the kinds were read
  // as those adders left them.
  JoinScriptKinds();
  // Independent of the tables above: it writes directly to BattleJsExternCall::AllFuncs() and
  // records no spawns.
  AddLevelFuncs();
}

}  // namespace zarn
