// A run through the fens that was left: the lobby offers to go on with it.

const codec = require('lib/codec');
const oils = require('lib/oils');
const saves = require('lib/saves');

const {WorldMgrUtils} = CS;
const type = 'STExploreDungeon';

const saved = () => saves.active().get('run');
const forget = () => saves.active().set('run', undefined);

function save({battle, hero, refuge, dark, nerves, heat, spring, events, offers}) {
  const world = codec.decode(type, WorldMgrUtils.SerializeSTExploreDungeon(WorldMgrUtils.GetCurrentExploreDungeonRoomStatus(battle.WorldMgr)));
  const {HeroID, RandSeed} = battle.BattleContextBase;
  saves.active().set('run', {
    hero: HeroID, seed: RandSeed, place: refuge, health: CS.BattleUtils.GetFloatForTS(hero.Attr.HP), dark: [...dark], world,
    oils: oils.pack(hero).map(({Id, Quality}) => [Id, Quality]), nerves: nerves.left, time: battle.AccumulatedFightTime, heat: heat.levels, spring: spring.left, events, offers: [...offers],
  });
}

const world = ({world: rooms}) => WorldMgrUtils.ParseSTExploreDungeon(codec.encode({...rooms, $type: type}));

function wake(hero, {health, oils: had}) {
  for (const [id, quality] of had) oils.pour(hero, CS.Xlsx.BlessQualityConf.Get(id, quality));
  hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(health));
}

module.exports = {saved, save, forget, world, wake};
