const fight = require('lib/fight');

// The run through the fens, as passives ask for it that grow with what the dark has done to a hero.
exports.default = {
  get SilentInstance() { return fight.mode?.nerves ?? null; },
  get ExploreDungeonData() { return {buffInfo: {sanBuffsRound: fight.mode.nerves.felt, sanDebuffsRound: []}}; },
};
