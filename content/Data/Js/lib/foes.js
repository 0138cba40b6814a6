const {addBuff, forever} = require('lib/buffs');

// Makes a monster bite harder and live longer, by so many times of what it has; less than nothing spares those who meet it.
exports.harden = (monster, {bite, life}) => {
  const {Attr} = monster, more = Math.round(CS.BattleUtils.GetFloatForTS(Attr.HP) * life);
  if (bite !== 0) addBuff(monster, 'heated', forever, bite);
  if (more !== 0) addBuff(monster, 'hearty', forever, more);
  Attr.SetHPToMax();
};

exports.isAsleep = ({ActionMgr}) => ActionMgr.CurrentActionName === 'sleep';
