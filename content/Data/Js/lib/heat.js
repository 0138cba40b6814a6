// Heat: what a player lets the fens do to him, once he has lit all their lamps. It brings something in return.

const saves = require('lib/saves');

const {Xlsx} = CS;

const isOpen = () => saves.active().get('fens') === 'lit';
const kinds = () => [...Xlsx.HeatConf.All].sort((a, b) => a.Sort - b.Sort);
// By kind. An update may have taken away some that were saved, and a peer may tell others than there are.
const within = (levels = {}) => Object.fromEntries(kinds().map(({Id, MaxLevel}) => [Id, Math.max(0, Math.min(Math.trunc(levels[Id]) || 0, MaxLevel))]));
const chosen = () => within(isOpen() ? saves.active().get('heat') : undefined);
const levelOf = ({Id}) => chosen()[Id];

// After the highest level comes none.
function raise(kind, step) {
  const count = kind.MaxLevel + 1;
  saves.active().set('heat', {...chosen(), [kind.Id]: (levelOf(kind) + step + count) % count});
}

class Heat {
  constructor(levels = chosen()) {
    this.levels = within(levels);
    this.punishments = Object.entries(this.levels).filter(([, level]) => level > 0).map(([id, level]) => Xlsx.HeatPunishConf.Get(+id, level));
    this.sum = this.punishments.reduce((sum, {San}) => sum + San, 0);
  }

  // How much, 0 without it.
  punish(type) { return this.punishments.find(row => row.Type === type)?.Effects[0] ?? 0; }
  grant(type) {
    const levels = Xlsx.HeatEffectConf.All.filter(row => row.Type === type).flatMap(row => row.Level);
    return levels.filter(({ActiveSan}) => ActiveSan <= this.sum).pop()?.Effects[0] ?? 0;
  }
}

module.exports = {isOpen, kinds, chosen, levelOf, raise, Heat};
