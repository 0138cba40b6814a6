const fight = require('lib/fight');
const places = require('lib/places');

exports.default = class BattleTeamBossRushRun {
  static CreateInstanceFreshStart() { fight.share(CS.ScenePvpBoss.Instance, places.bosses); }
};
