// Runs that were left: the lobby offers to go on with them. One leads through the fens, the other from there on down. Two at one
// screen have their own through the fens, and so has the host of a team.

const codec = require('lib/codec');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const oils = require('lib/oils');
const saves = require('lib/saves');

const {WorldMgrUtils} = CS;
const type = 'STExploreDungeon';
const names = {fens: 'run', stairwell: 'descent', team: 'runOfTeam'};  // by where they begin, or by who goes

const nameAt = place => (place === 'fens' && CS.GameInputManager.Instance.DualMode ? 'runOfTwo' : names[place]);

// Each of two gets whom he has chosen, also from the other seat.
function seat(run) {
  const {partner, hero, health, oils: had, offered} = run, chosen = [heroes.shared(), heroes.partner()];
  const countKept = team => team.filter((id, place) => id === chosen[place]).length;
  const isSwapped = countKept([partner.hero, hero]) > countKept([hero, partner.hero]);
  return isSwapped ? {...run, ...partner, partner: {hero, health, oils: had, offered}} : run;
}

function saved(place = 'fens') {
  const run = saves.active().get(nameAt(place));
  return run?.partner ? seat(run) : run;
}
// Those of another version may have heroes who are unknown here.
const isKnown = run => [run, run.partner, ...run.team ?? []].every(one => !one?.hero || heroes.all().includes(one.hero));
// Some keep only how far it went: whoever is chosen goes on with them.
const heroOf = run => run?.hero ?? (CS.GameInputManager.Instance.DualMode ? heroes.shared() : heroes.chosen());
const forget = (place = 'fens') => saves.active().set(nameAt(place), undefined);

const inPairs = some => some.map(({Id, Quality}) => [Id, Quality]);
const packed = hero => inPairs(oils.pack(hero));
const silent = 0;  // an update may have taken some away
const unpacked = had => [...new Map(had)].map(([id, quality]) => CS.Xlsx.BlessQualityConf.Get(id, quality, silent)).filter(Boolean);

// Further down he only has to know where he is, and which oils he has.
function descend(hero, where) { saves.active().set(names.stairwell, {...where, oils: packed(hero), offered: oils.offersOf(hero)}); }

// Whoever wins the fens stands at the top of the stairs; until he gets to a lamp down there, the next victory brings him as far.
const hasBegun = ({where, lamp}) => where !== 'stairwell' || Boolean(lamp);

const number = CS.BattleUtils.GetFloatForTS;
const lifeOfRisen = ({RebornHpRate, MaxHpBaseOri}) => number(RebornHpRate) * number(MaxHpBaseOri);

// Up to what he would have if he had fallen
function refresh({Attr}) {
  const life = lifeOfRisen(Attr);
  if (number(Attr.HP) < life) Attr.SetHP(CS.BattleUtils.GetFpForTS(life));
}

// Of two, one may have fallen. He will stand again.
function pack(hero) {
  const {Attr} = hero;
  return {
    hero: hero.BaseID, health: Attr.IsHPZero ? lifeOfRisen(Attr) : number(Attr.HP),
    oils: packed(hero), offered: oils.offersOf(hero),
  };
}

// How the fens are by now
function describe({battle, refuge, dark, nerves, heat, spring, events, met, signs, hasMetBrute, hasLearned, wound}) {
  const world = codec.decode(type, WorldMgrUtils.SerializeSTExploreDungeon(WorldMgrUtils.GetCurrentExploreDungeonRoomStatus(battle.WorldMgr)));
  return {
    seed: battle.BattleContextBase.RandSeed, place: refuge, dark: [...dark], world, nerves: nerves.left, time: battle.AccumulatedFightTime,
    heat: heat.levels, spring: spring.left, events, met: [...met], signs: signs.map(({event, x, y}) => ({event, x, y})), hasMetBrute, hasLearned, wound,
  };
}

function save(mode, packOne = pack) {
  const {hero, partner, offers} = mode;
  saves.active().set(nameAt('fens'), {...packOne(hero), partner: partner && packOne(partner), offers: [...offers], ...describe(mode)});
}

// Whoever has fallen may go back with all of his life. It costs him a level of the last oil in his lamp.
const spentBy = hero => oils.pack(hero).at(-1);
function spend(had) {
  const left = had.slice(0, -1), [id, quality] = had.at(-1);
  return quality > 1 ? [...left, [id, quality - 1]] : left;
}
const payToReturn = hero => ({...pack(hero), health: number(hero.Attr.MaxHpBaseOri), oils: spend(packed(hero))});
// The answer is what he still has.
function payFurtherDown(had) {
  const left = spend(inPairs(had)), way = saved('stairwell');
  if (way) saves.active().set(names.stairwell, {...way, oils: left});
  return unpacked(left);
}
const saveFallen = mode => save(mode, payToReturn);
const saveTeam = run => saves.active().set(names.team, run);

// By the host of a team: the run that he goes on with, or how he wants the next one
function brought() {
  const run = saved('team');
  return run && isKnown(run) ? run : {heat: heat.chosen()};
}

// An update may have taken stages away, and others lie behind one.
const isGone = ({ModelRes, ChildRoomIds}) => ChildRoomIds.length > 0 && !WorldMgrUtils.GetStageInfoModelByRes(ModelRes);

// No fens reach so far, or hold so many. A peer may have told it, and then maps and monsters would fill the memory.
const most = {rooms: 50, way: 2000, score: 500};
const isTooLarge = ({PositionX: x = 0, PositionY: y = 0, MonsterScoreBudget: score = 0, MonsterSpawnIncrease: more = 0}) =>
  !(Math.abs(x) < most.way && Math.abs(y) < most.way && score < most.score && more < most.score);

// Older versions knew a single sign. Where the fens can't be as they were, the hero goes on in new ones, with what he has.
function mend(run) {
  const {sign, signs = sign ? [sign] : [], world: {rooms}} = run;
  const isLost = rooms.length > most.rooms || rooms.some(room => isGone(room) || isTooLarge(room));
  return {...run, signs: signs.slice(0, rooms.length), ...isLost && {world: undefined, dark: undefined, place: undefined, signs: []}};
}

const world = ({world: rooms}) => WorldMgrUtils.ParseSTExploreDungeon(codec.encode({...rooms, $type: type}));

function wake(hero, {health, oils: had, offered}) {
  for (const oil of unpacked(had)) oils.add(hero, oil);
  oils.recall(hero, offered);
  hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(health));
}

module.exports = {
  saved, isKnown, heroOf, save, spentBy, saveFallen, payFurtherDown, saveTeam, brought, describe, pack, refresh, descend, hasBegun, forget, inPairs,
  unpacked, mend, world, wake,
};
