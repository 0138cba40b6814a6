// Runs that were left: the lobby offers to go on with them. One leads through the fens, the other from there on down. Two at one
// screen have their own through the fens.

const codec = require('lib/codec');
const heroes = require('lib/heroes');
const oils = require('lib/oils');
const saves = require('lib/saves');

const {WorldMgrUtils} = CS;
const type = 'STExploreDungeon';
const names = {fens: 'run', stairwell: 'descent'};  // by where they begin

const nameAt = place => (place === 'fens' && CS.GameInputManager.Instance.DualMode ? 'runOfTwo' : names[place]);

// Each of two gets whom he has chosen, also from the other seat.
function seat(run) {
  const {partner, hero, health, oils: had, offered} = run, chosen = [heroes.chosen(), heroes.partner()];
  const countKept = team => team.filter((id, place) => id === chosen[place]).length;
  const isSwapped = countKept([partner.hero, hero]) > countKept([hero, partner.hero]);
  return isSwapped ? {...run, ...partner, partner: {hero, health, oils: had, offered}} : run;
}

function saved(place = 'fens') {
  const run = saves.active().get(nameAt(place));
  return run?.partner ? seat(run) : run;
}
// Those of another version may have heroes who are unknown here.
const isKnown = run => [run, run.partner].every(one => !one?.hero || heroes.all().includes(one.hero));
const forget = (place = 'fens') => saves.active().set(nameAt(place), undefined);

const packed = hero => oils.pack(hero).map(({Id, Quality}) => [Id, Quality]);
const silent = 0;  // an update may have taken some away
const unpacked = had => had.map(([id, quality]) => CS.Xlsx.BlessQualityConf.Get(id, quality, silent)).filter(Boolean);

// Further down he only has to know where he is, and which oils he has.
function descend(hero, where) { saves.active().set(names.stairwell, {...where, oils: packed(hero), offered: oils.offersOf(hero)}); }

// Of two, one may have fallen. He will stand again.
function pack(hero) {
  const number = CS.BattleUtils.GetFloatForTS, {HP, IsHPZero, RebornHpRate, MaxHpBaseOri} = hero.Attr;
  return {
    hero: hero.BaseID, health: IsHPZero ? number(RebornHpRate) * number(MaxHpBaseOri) : number(HP),
    oils: packed(hero), offered: oils.offersOf(hero),
  };
}

function save({battle, hero, partner, refuge, dark, nerves, heat, spring, events, met, offers, signs, hasMetBrute}) {
  const world = codec.decode(type, WorldMgrUtils.SerializeSTExploreDungeon(WorldMgrUtils.GetCurrentExploreDungeonRoomStatus(battle.WorldMgr)));
  saves.active().set(nameAt('fens'), {
    ...pack(hero), partner: partner && pack(partner), seed: battle.BattleContextBase.RandSeed, place: refuge, dark: [...dark],
    world, nerves: nerves.left, time: battle.AccumulatedFightTime, heat: heat.levels, spring: spring.left, events, met: [...met], offers: [...offers],
    signs: signs.map(({event, x, y}) => ({event, x, y})), hasMetBrute,
  });
}

const world = ({world: rooms}) => WorldMgrUtils.ParseSTExploreDungeon(codec.encode({...rooms, $type: type}));

function wake(hero, {health, oils: had, offered}) {
  for (const oil of unpacked(had)) oils.pour(hero, oil);
  oils.recall(hero, offered);
  hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(health));
}

module.exports = {saved, isKnown, save, descend, forget, unpacked, world, wake};
