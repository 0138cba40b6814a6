// Buffs that an actor has from itself.

const forever = 9999;  // seconds

function addBuff(actor, name, seconds, strength = 1) {
  actor.BuffMgr.AddBuff(name, seconds, strength, 1, actor, null, 0, null);
}

const heal = (actor, points) => addBuff(actor, '1100', 0.1, points);

module.exports = {forever, addBuff, heal};
