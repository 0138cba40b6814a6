const {addBuff, forever} = require('lib/buffs');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {ActorFaction: {Monster}, ActorAttrResistance: {TargetIgnore}} = CS;

const wily = 0.5;  // how much harder those bite who know what to do when somebody dashes out of their way

// Makes a monster bite harder and live longer, by so many times of what it has; less than nothing spares those who meet it.
exports.harden = (monster, {bite, life}) => {
  const {Attr} = monster, more = Math.round(CS.BattleUtils.GetFloatForTS(Attr.HP) * life);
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
