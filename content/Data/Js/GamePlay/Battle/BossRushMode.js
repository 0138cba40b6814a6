const FightMode = require('GamePlay/Battle/FightMode').default;

const endOfFight = 999;  // the command that ends it for all

// Players of several devices against the waves of a stage. All clients run this in the same steps, so it asks nothing that
// could differ: no clock, no chance but the battle's own, and the own hero only for what is seen.
exports.default = class BossRushMode extends FightMode {
  get hero() { return this.battle.PlayerSelf; }

  enterStage() {
    this.battle.ClearCamAndPlayerBoundsRegion();
    CS.PvpBossLogic.Instance.PreloadFinished = true;
  }

  tick() {
    if (this.isRunning) return;
    this.isRunning = true;
    CS.PvpBossLogic.Instance.BattleStart();
    this.battle.BllContainer.EnableTrigger('Fight');
    this.battle.BattleStart();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
  }

  // Whoever has fallen stands up again with each wave.
  beginWave(wave, waveCount) {
    super.beginWave(wave, waveCount);
    CS.PvpBossLogic.Instance.ReviveAllPlayer();
  }

  die(dead) {
    this.monsters = this.monsters.filter(monster => monster !== dead);
    this.deadCount++;
    if (dead === this.boss) this.boss = null;
    if (CS.LockStepManager.Instance.AllPlayerDie()) this.end(false);
    else CS.PvpBossLogic.Instance.ChangeWatchPlayer();
  }

  end(isWon) {
    super.end(isWon);
    CS.PVP.InputManager.Instance.AddCacheCmd(endOfFight, 0, 0, 0);
  }
};
