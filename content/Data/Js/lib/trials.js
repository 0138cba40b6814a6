// Where it is dangerous, a lamp doesn't flare up as soon as nothing lives below it: the dark sends somebody else. At the last one
// stands who has drunk from all of them, and wakes; once he is at rest, others come for it.

const {Sleep} = CS.WorldRoomLogicStatus;
const book = require('lib/book');
const {addBuff, forever} = require('lib/buffs');
const {draw} = require('lib/chance');
const {harden, isAsleep, setBar, spawn, wound} = require('lib/foes');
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
const guard = {near: 11, wakes: 2.6};  // of the last lamp: from how near he hears somebody, and how long he takes
const guards = [  // one for each night, with so many times the life that he has elsewhere
  {id: 900021, mind: 'Willow', life: 2.6},
  {id: 900023, mind: 'Captain', life: 2.6, at: 6},
  {id: 900022, mind: 'Beacon', life: 1.8, at: 6, height: wings},
];
const hunters = {kinds: ['fly', 'small', 'pond'], from: [6, -6, 7.5], few: 2, late: 6};  // who come where no lamp is to be lit: more of them once so many burn

// Where somebody can stand in a room, nearest to there; between rooms it may be nowhere, and he comes through the air.
function findGround({GlobalRect: {x: left, y: bottom}, Model: {Logic}}, wanted, {x: hero, y}) {
  const points = [...Logic.GetComponentInChildren(CS.StageBoundaryGenComp).SpawnPoints].map(({Pos: {x, y}}) => ({x: left + number(x), y: bottom + number(y)}));
  const free = points.filter(({x}) => Math.abs(x - hero) > near);
  return (free.length > 0 ? free : points).sort((one, other) => Math.abs(one.x - wanted) - Math.abs(other.x - wanted))[0] ?? {x: wanted, y};
}

function bring(mode, {id, mind, at, height = 0}, room, group) {
  const visitor = mode.visitorOf(room), from = visitor.Position.x, {x, y} = findGround(room, from + at, visitor.Position);
  const foe = spawn(id, {x, y: y + height + 0.05}, Math.sign(from - x) || 1, mind);
  foe.GroupID = group;
  mode.playEffect('common/gloom', foe.ActorModel);
  return foe;
}

function send(mode, {cate, at, life = 0, isOld}, room, group) {
  const row = draw(Xlsx.MonsterInExploreConfig.All.filter(({Pool, Cate}) => Pool === pool && Cate === cate), ({RandomWeight}) => RandomWeight);
  const foe = bring(mode, {id: row.MonsterId, mind: row.AiRes, at, height: cate === 'fly' ? wings : 0}, room, group);
  harden(foe, {bite: 0, life: isOld ? (1 + life) * mode.lead - 1 : life});
  addBuff(foe, 'unaware', notice);
  if (!isOld) return;
  addBuff(foe, 'steadfast', forever);
  mode.boss = foe;
}

// Each night may have another one, whom its seed decides.
const guardOf = ({battle}) => guards[Math.abs(battle.BattleContextBase.RandSeed) % guards.length];

// Who hasn't been beaten yet comes first.
const newGuards = () => {
  const {beaten} = book.read();
  return guards.filter(({id}) => !beaten[id]);
};
exports.newGuards = newGuards;

exports.Trials = class Trials {
  done = new Set();  // rooms

  constructor(mode) { this.guard = (!mode.isShared && newGuards()[0]) || guardOf(mode); }

  isGuard({BaseID}) { return BaseID === this.guard.id; }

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
    const model = WorldMgr.GetRoomModelById(room);
    if (Math.abs(sleeper.Position.x - mode.visitorOf(model).Position.x) > guard.near) return true;
    this.done.add(room);
    showTip(translate(`fens.last.${this.guard.id}`), 4);
    const boss = this.isGuard(sleeper) ? sleeper : bring(mode, this.guard, model, room);
    harden(boss, {bite: mode.bite, life: this.guard.life * mode.crowd * mode.lead - 1});
    wound(boss, mode.wound);
    addBuff(boss, 'unaware', guard.wakes);
    if (boss === sleeper) {
      sleeper.ActionMgr.ChangeAction('wake');
      sleeper.StartAI(this.guard.mind, false, true);
    } else {
      setBar(sleeper, CS.PlayerShowHPMode.none);  // blows that are meant for the other cost him nothing that counts
    }
    mode.boss = boss;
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
    const cate = draw(hunters.kinds, () => 1), count = mode.wave < hunters.late ? hunters.few : hunters.from.length;
    for (const at of hunters.from.slice(0, count)) send(mode, {cate, at}, mode.rooms[0], 0);
  }
};
