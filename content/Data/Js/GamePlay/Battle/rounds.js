// One round of bosses after the other. Each that is won heals.

// Who may come: rows of MonsterInBossRushConfig, how many times its own life each has for every player, how much harder it bites,
// and whether it goes on whatever hits, as others do by themselves.
const rounds = [
  [{rows: [1], lives: 6, bite: 1.2, isSteadfast: true}, {rows: [4], lives: 0.6, bite: 0.2}],
  [{rows: [2], lives: 0.9, bite: 0.35}, {rows: [5], lives: 1, bite: 0.25}],
  [{rows: [3], lives: 0.8, bite: -0.15}, {rows: [6], lives: 0.75, bite: -0.15}],
];
const encore = [{rows: [2, 7], lives: 0.4, bite: 0}, {rows: [1, 4], lives: 0.7, bite: 0}];  // two at once, for who has beaten the others before
const triumph = 2, breath = 3;      // seconds after a round, until all gather again, and until the next one
const healed = 3000;                // of 10000 hit points

const {addBuff, forever} = require('lib/buffs');
const {draw} = require('lib/chance');
const {crown, harden} = require('lib/foes');
const practice = require('lib/practice');
const {later, translate} = require('lib/window');

const {BattleUtils: {GetFloatForTS: number, GetFpForTS}, EBossRushRewardType, PvpBossLogic} = CS;

const lifeOf = ({Attr: {HP, MaxHp}}) => number(HP) / number(MaxHp);

module.exports = Mode => class extends Mode {
  progress = 'fight.boss';
  comfort = 'couch.fallen.boss';
  place = 0;  // the round
  calm = 0;   // seconds since the last one
  fought = {kind: 0, foes: []};  // which bosses of this round, and those with their rows
  unfinished;  // how it stood, where it begins anew
  #rounds;

  // As they are when it begins: whoever wins now meets one more the next time.
  get rounds() {
    this.#rounds ??= !this.isWithOthers && practice.hasWon(this.team, 'bossRecords') ? [...rounds, encore] : rounds;
    return this.#rounds;
  }
  get placeCount() { return this.rounds.length; }

  get hasEncore() { return this.rounds.length > rounds.length; }
  get records() { return this.isWithOthers ? '' : this.hasEncore ? 'encoreRecords' : 'bossRecords'; }

  beginStage() { this.calm = this.unfinished ? breath - 1 : 0; }

  second(seconds) {
    super.second(seconds);
    if (this.isOver || this.passage || this.monsters.length > 0) return;
    if (++this.calm === triumph && this.place > 0) this.rest();
    if (this.calm < breath) return;
    const all = this.rounds[this.place], {kind, foes} = this.unfinished ?? {kind: all.indexOf(draw(all, () => 1))};
    this.unfinished = undefined;
    this.bring(kind, foes ?? all[kind].rows.map(row => ({row, life: 1})));
  }

  bring(kind, foes) {
    const {lives, bite, isSteadfast} = this.rounds[this.place][kind], bosses = foes.map(({row}) => PvpBossLogic.CreateMonster(row));
    bosses.forEach(crown);
    for (const boss of bosses) harden(boss, {bite, life: lives * this.team.length - 1});
    bosses.forEach(({Attr}, at) => { if (foes[at].life < 1) Attr.SetHP(GetFpForTS(number(Attr.MaxHp) * foes[at].life)); });
    if (isSteadfast) for (const boss of bosses) addBuff(boss, 'steadfast', forever);
    this.fought = {kind, foes: bosses.map((boss, at) => ({boss, row: foes[at].row}))};
    this.beginWave(this.place + 1, this.placeCount);
    this.boss = bosses.length === 1 ? bosses[0] : null;  // several have bars above their heads
  }

  // For who comes back to it; nothing between two rounds
  describeRound() {
    const {kind, foes} = this.fought, left = foes.filter(({boss}) => this.monsters.includes(boss));
    return left.length > 0 ? {kind, foes: left.map(({boss, row}) => ({row, life: lifeOf(boss)}))} : this.unfinished;
  }

  // It is a peer's word.
  resumeRound({kind, foes} = {}) {
    const rows = this.rounds[this.place][kind]?.rows ?? [], isKnown = one => rows.includes(one?.row) && one.life > 0 && one.life <= 1;
    const isWhole = Array.isArray(foes) && foes.length > 0 && foes.length <= rows.length && foes.every(isKnown);
    this.unfinished = isWhole ? {kind, foes} : undefined;
  }

  die(dead) {
    super.die(dead);
    if (this.monsters.length === 1) [this.boss] = this.monsters;
    if (this.isOver || !dead.IsMonster || this.monsters.length > 0) return;
    if (this.place + 1 === this.placeCount) return this.end(true);
    this.calm = 0;
    this.place++;
    for (const hero of this.team.filter(one => !one.Attr.IsHPZero)) PvpBossLogic.ApplyReward(EBossRushRewardType.HpRecover, healed, hero);
  }

  rest() {}
  recover() {}  // that is what comes between two rounds

  end(isWon) {
    super.end(isWon);
    if (isWon && this.records === 'bossRecords') this.tale = [later(() => translate('fight.encore'))];
  }
};
