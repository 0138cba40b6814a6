// The last lamps don't flare up as soon as nothing lives below them: the dark sends somebody else, each time in another way.

const {Sleep} = CS.WorldRoomLogicStatus;
const {addBuff, forever} = require('lib/buffs');
const {harden} = require('lib/foes');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const mossling = 900001, stumper = 900002, spider = 900005, moth = 900006;
const minds = {[mossling]: 'Mossling'};  // the others have their own
const height = {[moth]: 4};
const notice = 1.2;   // seconds, until they move
const edge = 4;       // of a room, where walls are
const ground = 2.05;

// By the lamps that burn. Each comes so far from the hero, with so many times more life than others have.
const trials = {
  5: {foes: [{id: stumper, at: 6, life: 2.5, isOld: true}]},
  6: {foes: [-6, -4.5, -3, 3, 4.5, 6, 7.5].map(at => ({id: mossling, at}))},
  7: {foes: [-7, -5, 5, 7].map(at => ({id: moth, at, life: 1})), isNight: true},
  8: {foes: [{id: spider, at: -6, life: 0.5}, {id: stumper, at: 6, life: 2, isOld: true}, {id: spider, at: 7, life: 0.5}]},
};
const hunters = [-7, 5, 7].map(at => ({id: moth, at}));  // who come where no lamp is to be lit

function send(mode, {id, at, life = 0, isOld}, {x, y, width}, group) {
  const fits = place => place > x + edge && place < x + width - edge, from = mode.hero.Position.x;
  const place = [from + at, from - 1.3 * at].find(fits) ?? x + width / 2 + at / 2;
  const {GetFp2ForTS, GetFpForTS, SpawnMonster} = CS.BattleUtils;
  const foe = SpawnMonster(id, GetFp2ForTS(place, y + (height[id] ?? ground)), GetFpForTS(Math.sign(from - place) || 1), 0, null, null, null, '', minds[id] ?? '', true);
  foe.GroupID = group;
  foe.TagMgr.AppendTag('thinks');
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
    const trial = trials[mode.wave];
    if (!trial || this.done.has(room)) return false;
    this.done.add(room);
    showTip(translate(`fens.trial.${mode.wave}`), 4);
    if (trial.isNight) mode.daylight.fall();
    const {GlobalRect} = mode.battle.WorldMgr.GetRoomModelById(room);
    for (const foe of trial.foes) send(mode, foe, GlobalRect, room);
    return true;
  }

  // Whoever runs away from them meets them again.
  second({battle, dark, daylight}) {
    for (const room of [...this.done].filter(id => dark.has(id) && battle.WorldMgr.GetRoomModelById(id).Status === Sleep)) {
      this.done.delete(room);
      daylight.calm();
    }
  }

  hunt(mode) {
    const {GlobalRect} = mode.battle.WorldMgr.CurrentRoom;
    for (const foe of hunters) send(mode, foe, GlobalRect, 0);
  }
};
