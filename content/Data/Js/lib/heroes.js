// What the tables say about heroes.

const first = 103501;

// What counts as the most.
const limits = {life: 200, energy: 120, reach: 4, speed: 6, power: 25};

// From 0 to 1, in the order of the chart's directions.
function strengths(id) {
  const hero = CS.Xlsx.HeroConfig.Get(id);
  const attributes = [...CS.Xlsx.BaseActorAttrConf.Get(id).Attr];
  const attribute = type => attributes.find(one => one.Type === CS.EAttrType[type])?.Value ?? 0;
  const values = {life: attribute('MaxHp'), energy: hero.MaxMp, reach: hero.AttackDistance, speed: hero.MoveSpeed, power: attribute('AtkBase')};
  return Object.keys(limits).map(name => Math.min(1, values[name] / limits[name]));
}

module.exports = {first, strengths};
