const FightMode = require('GamePlay/Battle/FightMode').default;
const inRounds = require('GamePlay/Battle/rounds');
const inTeam = require('GamePlay/Battle/team');
const flow = require('lib/flow');

const {BossrushMode} = CS.ScenePvpBoss;

// In the lantern room. Each round that is won brings back who has fallen.
exports.default = class BossRushMode extends inRounds(inTeam(FightMode)) {
  restore = {code: CS.FightExDataType.TsBossReconRestoreRooms, type: 'FightExDataBossRushReconRestore'};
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

  get reached() { return {roomIndex: this.place}; }
  get memory() { return {...super.memory, round: this.describeRound()}; }

  get loss() { return this.unfinished ? '.boss' : ''; }  // the same ones are there again, as wounded as they were

  // It is a peer's word: with a round that doesn't exist, the fight would never end for anybody.
  goOnFrom(told, memory) {
    this.place = Math.max(0, Math.min(told.roomIndex ?? 0, this.placeCount - 1));
    this.resumeRound(memory.round);
    super.goOnFrom(told, memory);
  }

  rest() { this.pass(new CS.GamePlay.BattleProcess_TeamBossEndStage(), () => {}); }
};
