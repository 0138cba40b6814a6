const fight = require('lib/fight');

// Makes the fight once this client knows its room. Everybody begins it in the same step: the relay waits until all have
// loaded.
exports.default = class BattleTeamBossRushRun {
  static CreateInstanceFreshStart() {
    const scene = CS.ScenePvpBoss.Instance;
    fight.begin(scene.CreateBattleBase(new CS.BattleContextBase()));
    scene.CreatePlayerList();
  }
};
