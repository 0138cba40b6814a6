const TeamMode = require('GamePlay/Battle/TeamMode').default;
const inRounds = require('GamePlay/Battle/rounds');
const flow = require('lib/flow');

const {BossrushMode} = CS.ScenePvpBoss;

// In the lantern room. Each round that is won brings back who has fallen.
exports.default = class BossRushMode extends inRounds(TeamMode) {
  restore = {code: CS.FightExDataType.TsBossReconRestoreRooms, type: 'FightExDataBossRushReconRestore', field: 'roomIndex'};
  Entry = CS.GamePlay.BattleProcess_TeamBossEnterFight;

  get rules() { return CS.PvpBossLogic.Instance; }

  exit() {
    super.exit();
    if (!this.isRepeated) CS.ScenePvpBoss.ClearFakeFighterInfo();  // the next one may have others
  }

  get isAlone() { return CS.ScenePvpBoss.s_BossrushMode === BossrushMode.Single; }

  repeat() {
    this.isRepeated = true;
    flow.enter('ScenePvpBoss');
  }

  goTo(place) { this.place = place; }

  rest() { this.pass(new CS.GamePlay.BattleProcess_TeamBossEndStage(), () => {}); }
};
