// The last phase of a run: tables draw a room for each round, and what a fight there brings.

const {draw} = require('lib/chance');
const oils = require('lib/oils');
const {later, translate} = require('lib/window');

const {EBreedDungeonRoomRewardType: Reward, EHeatEffectType: Grant, Xlsx} = CS;
const dungeon = 1, theme = 1;
const mostOils = 3;  // at one place, where each has to be chosen

function stage(round) {
  const {FixedType, RoomWeight} = Xlsx.FinalPhaseRoomRandomConf.Get(dungeon, round);
  const type = FixedType[0] ?? draw(RoomWeight, ({Value}) => Value).Type;
  return draw(Xlsx.BreedDungeonRoomConf.Get(type, theme, round).StageList, () => 1);
}

// How many oils lie there after it. A harder night brings more.
function drawOils(heat) {
  const {Type, ValueWeight} = draw(Xlsx.FinalPhaseFightRewardConf.All, ({Weight}) => Weight);
  const {Value} = draw(ValueWeight, ({Weight}) => Weight);
  return Type === Reward.Bless ? Math.min(Value + heat.grant(Grant.MoreEvent), mostOils) : 0;
}

// Whoever goes on without choosing them gets any, as the result tells.
function reward(hero, count) {
  const found = oils.offer(hero).slice(0, count);
  for (const oil of found) oils.pour(hero, oil);
  return found.length > 0 ? [later(() => translate('fight.oilsFound')), ...found.map(oil => later(() => oils.tellGain(oil)))] : [];
}

module.exports = {stage, drawOils, reward};
