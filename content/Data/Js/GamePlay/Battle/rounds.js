// One round of bosses after the other. Each that is won heals.

// Who may come: rows of MonsterInBossRushConfig, how many times its own life each has for every player, how much harder it bites,
// and whether it goes on whatever hits, as others do by themselves.
const rounds = [
  [{rows: [1], lives: 3.5, bite: 0.5, isSteadfast: true}, {rows: [4], lives: 0.5, bite: 0}],
  [{rows: [2], lives: 0.75, bite: 0.2}, {rows: [5], lives: 0.75, bite: 0.1}],
  [{rows: [3], lives: 0.85, bite: 0}, {rows: [6], lives: 0.8, bite: 0}],
];
const triumph = 2, breath = 3;      // seconds after a round, until all gather again, and until the next one
const healed = 3000;                // of 10000 hit points

const {addBuff, forever} = require('lib/buffs');
const {draw} = require('lib/chance');
const {crown, harden} = require('lib/foes');

const {EBossRushRewardType, PvpBossLogic} = CS;

module.exports = Mode => class extends Mode {
  progress = 'fight.boss';
  comfort = 'couch.fallen.boss';
  place = 0;  // the round
  calm = 0;   // seconds since the last one
  get placeCount() { return rounds.length; }

  get records() { return this.isWithOthers ? '' : 'bossRecords'; }

  beginStage() { this.calm = 0; }

  second(seconds) {
    super.second(seconds);
    if (this.isOver || this.passage || this.monsters.length > 0) return;
    if (++this.calm === triumph && this.place > 0) this.rest();
    if (this.calm < breath) return;
    const {rows, lives, bite, isSteadfast} = draw(rounds[this.place], () => 1), bosses = rows.map(row => PvpBossLogic.CreateMonster(row));
    bosses.forEach(crown);
    for (const boss of bosses) harden(boss, {bite, life: lives * this.team.length - 1});
    if (isSteadfast) for (const boss of bosses) addBuff(boss, 'steadfast', forever);
    this.beginWave(this.place + 1, rounds.length);
    this.boss = bosses.length === 1 ? bosses[0] : null;  // several have bars above their heads
  }

  die(dead) {
    super.die(dead);
    if (this.monsters.length === 1) [this.boss] = this.monsters;
    if (this.isOver || !dead.IsMonster || this.monsters.length > 0) return;
    if (this.place + 1 === rounds.length) return this.end(true);
    this.calm = 0;
    this.place++;
    for (const hero of this.team.filter(one => !one.Attr.IsHPZero)) PvpBossLogic.ApplyReward(EBossRushRewardType.HpRecover, healed, hero);
  }

  rest() {}
};
