const fight = require('lib/fight');

exports.default = class BattleTeamBreedRun {
  static CreateInstanceFreshStart() { fight.share(CS.ScenePvpBreed.Instance); }
};
