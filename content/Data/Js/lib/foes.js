const {addBuff, forever} = require('lib/buffs');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {ActorFaction: {Monster}, ActorAttrResistance: {TargetIgnore}} = CS;

const number = CS.BattleUtils.GetFloatForTS;
const wily = 0.5;  // how much harder those bite who know what to do when somebody dashes out of their way

// Makes a monster bite harder and live longer, by so many times of what it has; less than nothing spares those who meet it.
exports.harden = (monster, {bite, life}) => {
  const {Attr} = monster, more = Math.round(number(Attr.HP) * life);
  if (bite !== 0) addBuff(monster, 'heated', forever, bite);
  if (more !== 0) addBuff(monster, 'hearty', forever, more);
  if (bite >= wily) monster.TagMgr.AppendTag('wily');
  Attr.SetHPToMax();
};

// One comes in the midst of a fight, looks along `way` and thinks by this tree.
exports.spawn = (id, {x, y}, way, mind) => {
  const {BattleUtils} = CS, place = BattleUtils.GetFp2ForTS(x, y), summoner = null, attributes = null, params = null;
  const foe = BattleUtils.SpawnMonster(id, place, BattleUtils.GetFpForTS(way), 0, summoner, attributes, params, '', mind, true);
  foe.TagMgr.AppendTag('thinks');
  return foe;
};

// Whoever is large comes back with half of his wounds: a share of his life that he lacks.
exports.woundOf = ({Attr}) => (1 - number(Attr.HP) / number(Attr.MaxHp)) / 2;
exports.wound = ({Attr}, share) => Attr.SetHP(CS.BattleUtils.GetFpForTS(number(Attr.MaxHp) * (1 - share)));

// Several who shoot from afar take turns, and nobody begins while one still reads where he is.
const shooters = 2, untilShots = 4;  // at once; seconds
exports.maySpit = ({AccumulatedFightTime, PlayerObjMgr: {ActorList}}) => AccumulatedFightTime >= untilShots &&
  [...ActorList].filter(({ActionMgr}) => ActionMgr.CurrentActionName === 'spit').length < shooters;

// Above his head. What he has lost before is no news there.
exports.setBar = (actor, mode) => {
  if (!actor) return;
  actor.InfoBoardSettings = Object.assign(actor.InfoBoardSettings, {HPMode: mode});
  actor.RecheckInfoBoard(false)?.Reset();
};

exports.isAsleep = ({ActionMgr}) => ['sleep', 'rest'].includes(ActionMgr.CurrentActionName);

// Oils ask for these tags: what kills others only hurts a boss. Stages tag whom they bring; some are called, or come in another way.
exports.crown = boss => boss.TagMgr.AppendTag('Boss');
const isFoe = ({IsMonster, Faction, Attr}) => IsMonster && Faction === Monster && !Attr.GetResistance(TargetIgnore);
const told = new Set(), rest = 4;  // foes between one lesson and the next
let fallen = 0;
exports.hear = {
  spawn(actor) { if (isFoe(actor) && !actor.TagMgr.HasTag('Monster')) actor.TagMgr.AppendTag('Monster'); },
  // What blows are worth, told when there is a moment for it
  die(dead) {
    if (!isFoe(dead) || fallen++ % rest > 0) return;
    const hero = CS.BattleBase.Cur.PlayerSelf;
    const lesson = ['foe.timing', ...hero ? [`edge.${hero.BaseID}`] : []].find(text => !told.has(text));
    if (!lesson) return;
    told.add(lesson);
    showTip(translate(lesson), 7);
  },
};
