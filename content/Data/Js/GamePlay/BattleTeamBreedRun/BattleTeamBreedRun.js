const fight = require('lib/fight');
const places = require('lib/places');

exports.default = class BattleTeamBreedRun {
  static CreateInstanceFreshStart() { fight.share(CS.ScenePvpBreed.Instance, places.fens); }
};
