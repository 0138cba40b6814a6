// The fight to get to know one's hero: each wave is harder than the last, and one comes back to get further, or faster.

const saves = require('lib/saves');
const {translate} = require('lib/window');

const {BattleUtils} = CS;
const inSight = 7.5, gap = 1.3;  // of those that come, in units
const shore = 18;                // how far it goes, to both sides
const breath = 15;               // in hit points, between two waves
const leader = {id: 900002, life: 160, bite: 0.5};

const buff = (actor, id, seconds, strength) => actor.BuffMgr.AddBuff(id, seconds, strength, 1, actor, null, 0, null);

// Where the next monster comes from: at first the right, then both sides; never from beyond the shore.
function wayIn({hero, wave}, place) {
  const way = (inSight + gap * place) * (wave > 1 && place % 2 === 1 ? -1 : 1), {x} = hero.Position;
  return Math.abs(x + way) < shore ? x + way : x - way;
}

function lead(monster) {
  buff(monster, 'hearty', 9999, leader.life);
  buff(monster, 'heated', 9999, leader.bite);
  monster.Attr.SetHPToMax();
  return monster;
}

const clock = seconds => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
const tell = ({isWon, wave, seconds}) => isWon ? clock(seconds) : `${translate('fight.wave')} ${wave}`;

function isBetter(one, other) {
  if (one.isWon && other.isWon) return one.seconds < other.seconds;
  return one.isWon || (!other.isWon && one.wave > other.wave);
}

module.exports = {
  clock,

  // Those of a wave, who have just come.
  send(mode) {
    mode.monsters.forEach((monster, place) => {
      monster.PositionFp = BattleUtils.GetFp2ForTS(wayIn(mode, place), monster.Position.y);
      monster.TargetMgr.SetTarget(mode.hero);
    });
    if (mode.wave === mode.waveCount) mode.boss = lead(mode.monsters.find(({BaseID}) => BaseID === leader.id));
  },

  rest({team}) { for (const hero of team) if (!hero.Attr.IsHPZero) buff(hero, '1100', 0.1, breath); },

  // Tells how this one compares with the best. Each hero has one, and so have pairs.
  record({team, isWon, wave, seconds}) {
    const who = team.map(({BaseID}) => BaseID).join(), all = saves.active().get('records') ?? {}, best = all[who];
    const now = {isWon, wave, seconds};
    if (best && !isBetter(now, best)) return translate('fight.best').replace('{0}', tell(best));
    saves.active().set('records', {...all, [who]: now});
    return best ? translate('fight.newBest') : '';
  },
};
