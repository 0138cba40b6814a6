// Heat: what a player lets the fens do to him, once he has lit all their lamps. It brings something in return, and the hardest night
// that each hero has won is kept.

const heroes = require('lib/heroes');
const saves = require('lib/saves');
const {fill, translate} = require('lib/window');

const {Xlsx} = CS;

const isOpen = () => saves.active().get('fens') === 'lit';
const kinds = () => [...Xlsx.HeatConf.All].sort((a, b) => a.Sort - b.Sort);
// By kind. An update may have taken away some that were saved, and a peer may tell others than there are.
const within = (levels = {}) => Object.fromEntries(kinds().map(({Id, MaxLevel}) => [Id, Math.max(0, Math.min(Math.trunc(levels[Id]) || 0, MaxLevel))]));
const nightsAhead = () => saves.active().get('heats', {});  // of each hero
const chosen = () => within(isOpen() ? nightsAhead()[heroes.chosen()] : undefined);
const levelOf = ({Id}) => chosen()[Id];

// After the highest level comes none.
function raise(kind, step) {
  const count = kind.MaxLevel + 1;
  const levels = {...chosen(), [kind.Id]: (levelOf(kind) + step + count) % count};
  saves.active().set('heats', {...nightsAhead(), [heroes.chosen()]: levels});
}

const most = () => kinds().reduce((sum, {MaxLevel}) => sum + MaxLevel, 0);
const nights = () => saves.active().get('nights', {});
const hardest = hero => nights()[hero] ?? 0;
const nameNight = level => (level > 0 ? fill('night.hard', level, most()) : translate('night.calm'));
const tellHardest = hero => (isOpen() && hardest(hero) > 0 ? fill('heat.hardest', nameNight(hardest(hero))) : '');

// Whether it was harder than all that he had won.
function win({BaseID: hero}, {level}) {
  if (level <= hardest(hero)) return false;
  saves.active().set('nights', {...nights(), [hero]: level});
  return true;
}

// The tower is lit for all heroes.
const hardestTower = () => saves.active().get('towerNight', 0);
const isBeaconLit = () => hardestTower() === most();  // it turns over the lake from then on
function keepTower({level}) { saves.active().set('towerNight', Math.max(level, hardestTower())); }
const tellHardestTower = () => (isBeaconLit() ? translate('plot.end.beacon') : fill('heat.hardest', nameNight(hardestTower())));

class Heat {
  constructor(levels = chosen()) {
    this.levels = within(levels);
    this.punishments = Object.entries(this.levels).filter(([, level]) => level > 0).map(([id, level]) => Xlsx.HeatPunishConf.Get(+id, level));
    this.sum = this.punishments.reduce((sum, {San}) => sum + San, 0);
  }

  get level() { return Object.values(this.levels).reduce((sum, level) => sum + level, 0); }

  // How much, 0 without it.
  punish(type) { return this.punishments.find(row => row.Type === type)?.Effects[0] ?? 0; }
  grant(type) {
    const levels = Xlsx.HeatEffectConf.All.filter(row => row.Type === type).flatMap(row => row.Level);
    return levels.filter(({ActiveSan}) => ActiveSan <= this.sum).pop()?.Effects[0] ?? 0;
  }
}

module.exports = {
  isOpen, kinds, chosen, levelOf, raise, most, hardest, nameNight, tellHardest, win, hardestTower, isBeaconLit, keepTower, tellHardestTower, Heat,
};
