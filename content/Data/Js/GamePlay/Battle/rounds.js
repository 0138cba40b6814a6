// One round of bosses after the other. Each that is won heals.

const rounds = [[1], [2, 3], [4]];  // rows of MonsterInBossRushConfig
const breath = 2;                   // seconds between them
const healed = 3000;                // of 10000 hit points

const {EBossRushRewardType, PvpBossLogic} = CS;

module.exports = Mode => class extends Mode {
  stage = 'Lantern/Room';
  place = 0;  // the round
  calm = 0;   // seconds since the last one

  beginStage() { this.calm = 0; }

  second(seconds) {
    super.second(seconds);
    if (this.isOver || this.passage || this.monsters.length > 0 || ++this.calm < breath) return;
    const bosses = rounds[this.place].map(row => PvpBossLogic.CreateMonster(row));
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
    for (const hero of this.team.filter(one => !one.Attr.IsHPZero)) PvpBossLogic.ApplyReward(EBossRushRewardType.HpRecover, healed, hero);
    this.rest();
  }

  rest() {}
};
