// Makes a monster bite harder and live longer, by so many times of what it has; less than nothing spares those who meet it.
exports.harden = (monster, {bite, life}) => {
  const {Attr, BuffMgr} = monster, add = (buff, strength) => strength !== 0 && BuffMgr.AddBuff(buff, 9999, strength, 1, monster, null, 0, null);
  add('heated', bite);
  add('hearty', Math.round(CS.BattleUtils.GetFloatForTS(Attr.HP) * life));
  Attr.SetHPToMax();
};
