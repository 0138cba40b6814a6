const fight = require('lib/fight');

exports.default = class BattleTeamBossRushRun {
  static CreateInstanceFreshStart() { fight.share(CS.ScenePvpBoss.Instance); }
};
