// Players of several devices against one boss after the other. All clients run this in the same steps, so it asks nothing
// that could differ: no clock, no chance but the battle's own.

const bosses = [{id: 900001, x: 6}, {id: 900002, x: 7}, {id: 900001, x: -7}, {id: 900002, x: 0}];
const trees = {900001: 'Mossling', 900002: 'Stumper'};
const endOfFight = 999;  // the command that ends it for all

exports.default = class BossRushMode {
  next = 0;

  enterStage() {
    this.battle.ClearCamAndPlayerBoundsRegion();
    CS.PvpBossLogic.Instance.PreloadFinished = true;
  }

  tick() {
    if (this.boss || this.isOver) return;
    if (this.next === 0) {
      CS.PvpBossLogic.Instance.BattleStart();
      this.battle.BattleStart();
    }
    const {id, x} = bosses[this.next++];
    this.boss = this.battle.CreateNpc(id, 'Boss', x, 0.05);
    this.boss.TagMgr.AppendTag('thinks');  // what its actions would do by themselves, its tree decides
    this.boss.StartAI(trees[id], true, true, null);
  }

  die(dead) {
    if (dead === this.boss) {
      this.boss = null;
      if (this.next === bosses.length) this.end();
      else CS.PvpBossLogic.Instance.ReviveAllPlayer();
    } else if (CS.LockStepManager.Instance.AllPlayerDie()) {
      this.end();
    } else {
      CS.PvpBossLogic.Instance.ChangeWatchPlayer();
    }
  }

  end() {
    this.isOver = true;
    CS.PVP.InputManager.Instance.AddCacheCmd(endOfFight, 0, 0, 0);
  }
};
