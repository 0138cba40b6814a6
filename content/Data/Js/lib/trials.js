// Where it is dangerous, a lamp doesn't flare up as soon as nothing lives below it: the dark sends somebody else. At the last one
// stands who has drunk from all of them, and wakes.

const {Sleep} = CS.WorldRoomLogicStatus;
const {addBuff, forever} = require('lib/buffs');
const {draw} = require('lib/chance');
const {harden, isAsleep, spawn} = require('lib/foes');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {BattleUtils, Xlsx} = CS;
const number = BattleUtils.GetFloatForTS;
const pool = 'fens';
const wings = 2;     // above the ground
const notice = 1.2;  // seconds, until they move
const near = 2.5;    // to the hero nobody comes

// Each comes so far from the hero, with so many times more life than others have. Tables tell who is of a kind.
const trials = [
  {name: 'old', foes: [{cate: 'big', at: 6, life: 1.6, isOld: true}]},
  {name: 'swarm', foes: [-6, -4.5, -3, 3, 4.5, 6, 7.5].map(at => ({cate: 'small', at}))},
  {name: 'night', foes: [-7, -5, 5, 7].map(at => ({cate: 'fly', at, life: 1})), isNight: true},
  {name: 'hunt', foes: [{cate: 'web', at: -6, life: 0.5}, {cate: 'big', at: 6, life: 1}, {cate: 'web', at: 7, life: 0.5}]},
];
const guard = {near: 11, mind: 'Willow', wakes: 2.6, life: 2.6};  // of the last lamp: from how near he hears somebody, how long he takes, and how he is then
const hunters = [-7, 5, 7].map(at => ({cate: 'fly', at}));  // who come where no lamp is to be lit

// Where somebody can stand in a room, nearest to there; between rooms it may be nowhere, and he comes through the air.
function findGround({GlobalRect: {x: left, y: bottom}, Model: {Logic}}, wanted, {x: hero, y}) {
  const points = [...Logic.GetComponentInChildren(CS.StageBoundaryGenComp).SpawnPoints].map(({Pos: {x, y}}) => ({x: left + number(x), y: bottom + number(y)}));
  const free = points.filter(({x}) => Math.abs(x - hero) > near);
  return (free.length > 0 ? free : points).sort((one, other) => Math.abs(one.x - wanted) - Math.abs(other.x - wanted))[0] ?? {x: wanted, y};
}

function send(mode, {cate, at, life = 0, isOld}, room, group) {
  const row = draw(Xlsx.MonsterInExploreConfig.All.filter(({Pool, Cate}) => Pool === pool && Cate === cate), ({RandomWeight}) => RandomWeight);
  const visitor = mode.visitorOf(room), from = visitor.Position.x, {x, y} = findGround(room, from + at, visitor.Position);
  const height = (cate === 'fly' ? wings : 0) + 0.05;
  const foe = spawn(row.MonsterId, {x, y: y + height}, Math.sign(from - x) || 1, row.AiRes);
  foe.GroupID = group;
  harden(foe, {bite: 0, life});
  addBuff(foe, 'unaware', notice);
  mode.playEffect('common/gloom', foe.ActorModel);
  if (!isOld) return;
  addBuff(foe, 'steadfast', forever);
  mode.boss = foe;
}

exports.Trials = class Trials {
  done = new Set();  // rooms

  // Whether somebody comes.
  begin(mode, room) {
    const {RoomDetailType: kind} = mode.battle.WorldMgr.GetRoomModelById(room), {EliteJump, BigBossJump} = CS.EExploreDungeonRoomDetailType;
    if (![EliteJump, BigBossJump].includes(kind) || this.done.has(room)) return false;
    if (kind === BigBossJump) return this.wake(mode, room);
    this.done.add(room);
    const trial = draw(trials, () => 1);
    showTip(translate(`fens.trial.${trial.name}`), 4);
    this.send(mode, trial, room);
    return true;
  }

  // Not before somebody is near; then he is one of those who live there.
  wake(mode, room) {
    const {PlayerObjMgr, WorldMgr} = mode.battle, sleeper = PlayerObjMgr.ActorList.find(actor => actor.GroupID === room && isAsleep(actor));
    if (!sleeper) return false;
    if (Math.abs(sleeper.Position.x - mode.visitorOf(WorldMgr.GetRoomModelById(room)).Position.x) > guard.near) return true;
    this.done.add(room);
    showTip(translate('fens.trial.last'), 4);
    harden(sleeper, {bite: mode.bite, life: guard.life * mode.crowd - 1});
    sleeper.ActionMgr.ChangeAction('wake');
    addBuff(sleeper, 'unaware', guard.wakes);
    sleeper.StartAI(guard.mind, false, true);
    mode.boss = sleeper;
    mode.lookAround();
    return true;
  }

  send(mode, {foes, isNight}, room) {
    if (isNight) mode.daylight.fall();
    for (const foe of foes) send(mode, foe, mode.battle.WorldMgr.GetRoomModelById(room), room);
  }

  // Whoever runs away from them meets them again.
  second(mode) {
    const {battle, dark, daylight} = mode;
    for (const room of [...this.done].filter(id => dark.has(id) && battle.WorldMgr.GetRoomModelById(id).Status === Sleep)) {
      this.done.delete(room);
      daylight.calm();
    }
  }

  hunt(mode) {
    for (const foe of hunters) send(mode, foe, mode.rooms[0], 0);
  }
};
