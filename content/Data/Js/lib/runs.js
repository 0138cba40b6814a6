// Runs that were left: the lobby offers to go on with them. One leads through the fens, the other from there on down.

const codec = require('lib/codec');
const oils = require('lib/oils');
const saves = require('lib/saves');

const {WorldMgrUtils} = CS;
const type = 'STExploreDungeon';
const names = {fens: 'run', stairwell: 'descent'};  // by where they begin

const saved = (place = 'fens') => saves.active().get(names[place]);
const forget = (place = 'fens') => saves.active().set(names[place], undefined);

const packed = hero => oils.pack(hero).map(({Id, Quality}) => [Id, Quality]);
const silent = 0;  // an update may have taken some away
const unpacked = had => had.map(([id, quality]) => CS.Xlsx.BlessQualityConf.Get(id, quality, silent)).filter(Boolean);

// Further down he only has to know where he is, and which oils he has.
function descend(hero, where) { saves.active().set(names.stairwell, {...where, oils: packed(hero)}); }

function save({battle, hero, refuge, dark, nerves, heat, spring, events, offers, sign}) {
  const world = codec.decode(type, WorldMgrUtils.SerializeSTExploreDungeon(WorldMgrUtils.GetCurrentExploreDungeonRoomStatus(battle.WorldMgr)));
  const {HeroID, RandSeed} = battle.BattleContextBase;
  saves.active().set(names.fens, {
    hero: HeroID, seed: RandSeed, place: refuge, health: CS.BattleUtils.GetFloatForTS(hero.Attr.HP), dark: [...dark], world,
    oils: packed(hero), nerves: nerves.left, time: battle.AccumulatedFightTime, heat: heat.levels, spring: spring.left, events, offers: [...offers],
    sign: sign && {event: sign.event, x: sign.x, y: sign.y},
  });
}

const world = ({world: rooms}) => WorldMgrUtils.ParseSTExploreDungeon(codec.encode({...rooms, $type: type}));

function wake(hero, {health, oils: had}) {
  for (const oil of unpacked(had)) oils.pour(hero, oil);
  hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(health));
}

module.exports = {saved, save, descend, forget, unpacked, world, wake};
