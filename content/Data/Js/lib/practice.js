// The fight to get to know one's hero: each wave is harder than the last, and one comes back to get further, or faster.

const {heal} = require('lib/buffs');
const {harden} = require('lib/foes');
const saves = require('lib/saves');
const {fill, later, list, translate} = require('lib/window');

const {BattleUtils} = CS;
const inSight = 7.5, gap = 1.3;  // of those that come, in units
const shore = 18;                // how far it goes, to both sides
const breath = 15;               // in hit points, between two waves
const growth = {bite: 3, life: 1};  // until the last wave
const leader = {id: 900002, life: 3};

// Where the next monster comes from: at first the right, then both sides; never from beyond the shore.
function wayIn({hero, wave}, place) {
  const way = (inSight + gap * place) * (wave > 1 && place % 2 === 1 ? -1 : 1), {x} = hero.Position;
  return Math.abs(x + way) < shore ? x + way : x - way;
}

const clock = seconds => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
const farthest = {bossRecords: 'fight.bestBoss', encoreRecords: 'fight.bestBoss'};  // where no waves come
const tell = ({isWon, wave, seconds}, records) => isWon ? fill('fight.best', clock(seconds)) : fill(farthest[records] ?? 'fight.bestWave', wave);

function isBetter(one, other) {
  if (one.isWon && other.isWon) return one.seconds < other.seconds;
  return one.isWon || (!other.isWon && one.wave > other.wave);
}

const idsOf = team => team.map(({BaseID}) => BaseID).join();

// The fastest victory of so many, where these haven't won yet.
function victory(records, count) {
  const won = Object.entries(records).filter(([who, {isWon}]) => isWon && who.split(',').length === count);
  const [best] = won.sort(([, one], [, other]) => one.seconds - other.seconds);
  return best && fill('fight.best', `${clock(best[1].seconds)} (${list(best[0].split(',').map(id => translate(`hero.${id}`)))})`);
}

module.exports = {
  clock,

  // Those of a wave, who have just come.
  send(mode) {
    const rage = (mode.wave - 1) / (mode.waveCount - 1);
    if (rage === 1) {
      mode.boss = mode.monsters.find(({BaseID}) => BaseID === leader.id);
      mode.playMusic('boss');  // at once, however soon he falls
    }
    mode.monsters.forEach((monster, place) => {
      monster.PositionFp = BattleUtils.GetFp2ForTS(wayIn(mode, place), monster.Position.y);
      mode.sendAt(monster, place);
      harden(monster, {bite: growth.bite * rage, life: monster === mode.boss ? leader.life : growth.life * rage});
    });
  },

  rest({team}) {
    for (const hero of team) if (!hero.Attr.IsHPZero) heal(hero, breath);
  },

  hasWon: (team, records) => Boolean(saves.active().get(records, {})[idsOf(team)]?.isWon),

  // What these have to beat, before they begin.
  best({team, records}) {
    const best = records && saves.active().get(records, {})[idsOf(team)];
    return best ? tell(best, records) : '';
  },

  // Tells how this one compares with the best of those kept there. Each hero has one, and so have pairs.
  record({team, isWon, wave, seconds, records}) {
    const who = idsOf(team), all = saves.active().get(records, {}), best = all[who];
    const now = {isWon, wave, seconds}, isBest = !best || isBetter(now, best);
    if (isBest) saves.active().set(records, {...all, [who]: now});
    return later(() => {
      if (isBest && best?.isWon) return fill('fight.newBestTime', clock(best.seconds));
      if (isBest && (best || isWon)) return translate('fight.newBest');
      return (!isWon && !best?.isWon && victory(all, team.length)) || tell(best ?? now, records);
    });
  },
};
