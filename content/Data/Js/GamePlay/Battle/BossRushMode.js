const TeamMode = require('GamePlay/Battle/TeamMode').default;
const flow = require('lib/flow');

const rounds = [[1], [2, 3], [4]];  // rows of MonsterInBossRushConfig
const breath = 2;                   // seconds between them
const healed = 3000;                // of 10000 hit points

const {EBossRushRewardType} = CS;
const {BossrushMode} = CS.ScenePvpBoss;

// One round of bosses after the other, in the lantern room. Each that is won heals, and brings back who has fallen.
exports.default = class BossRushMode extends TeamMode {
  stage = 'Lantern/Room';
  restore = {code: CS.FightExDataType.TsBossReconRestoreRooms, type: 'FightExDataBossRushReconRestore', field: 'room_index'};
  place = 0;  // the round
  calm = 0;   // seconds since the last one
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

  beginStage() { this.calm = 0; }

  second(seconds) {
    super.second(seconds);
    if (this.isOver || this.passage || this.monsters.length > 0 || ++this.calm < breath) return;
    const bosses = rounds[this.place].map(row => CS.PvpBossLogic.CreateMonster(row));
    this.beginWave(this.place + 1, rounds.length);
    this.boss = bosses[0];
  }

  die(dead) {
    super.die(dead);
    this.boss ??= this.monsters[0] ?? null;
    if (this.isOver || !dead.IsMonster || this.monsters.length > 0) return;
    if (this.place + 1 === rounds.length) return this.end(true);
    this.calm = 0;
    this.place++;
    for (const hero of this.heroes.filter(one => !one.Attr.IsHPZero)) CS.PvpBossLogic.ApplyReward(EBossRushRewardType.HpRecover, healed, hero);
    this.pass(new CS.GamePlay.BattleProcess_TeamBossEndStage(), () => {});
  }
};
