// Where the tower stands in the lake, the tide comes up the stairs and goes again. Whoever it reaches is cold and slow, beasts
// too; the stones stay dry.

const FightMode = require('GamePlay/Battle/FightMode').default;
const narrator = require('lib/narrator');
const {translate} = require('lib/window');

const tide = [  // until which second of it the water goes where
  {until: 7, level: -0.7},
  {until: 8.5, level: -0.25},  // it is heard, and shows itself
  {until: 10, level: 1.5},
  {until: 15, level: 1.5},
  {until: 17, level: -0.7},
];
const announced = 7, length = tide.at(-1).until;
const told = 4;  // seconds, when the name of the place is gone
const knees = 0.5;
const chill = {hero: 3, monster: 4};  // hit points, twice a second

exports.default = class WaterlineMode extends FightMode {
  time = 0;  // of the tide, in seconds

  beginStage() {
    super.beginStage();
    this.water = CS.GameObject.Find('Tide').transform;
  }

  get level() {
    const next = tide.findIndex(({until}) => this.time < until), {until, level} = tide[next];
    const {until: since, level: before} = tide[next - 1] ?? {until: 0, level};
    return before + (level - before) * (this.time - since) / (until - since);
  }

  // It stays away once the way down is open.
  tick(milliseconds) {
    if (!this.water || this.isLeft) return;
    const before = this.time, isOut = this.time < announced;
    if (!this.way || !isOut) this.time = (this.time + milliseconds / 1000) % length;
    if (isOut && this.time >= announced) this.announce();
    if (this.time !== before) this.water.position = new CS.Vector3(0, this.level, 0);
  }

  announce() {
    CS.Moxa.Sonavox.SonavoxAudioManager.Instance?.PlaySoundUI('sfx_tide');
    CS.Moxa.UI.UIManager.Instance.ShowTips(translate('waterline.comes'), 2.5);
  }

  second() {
    super.second();
    if (!this.hasHeard && this.time > told) {
      this.hasHeard = true;
      narrator.tell('Waterline');
    }
    const reached = this.level - knees;
    for (const actor of [this.hero, ...this.monsters]) if (actor.Position.y < reached && !actor.Attr.IsHPZero) this.soak(actor);
  }

  soak(actor) {
    const add = (buff, strength) => actor.BuffMgr.AddBuff(buff, 1.1, strength, 1, actor, null, 0, null);
    add('tide', actor.IsMonster ? chill.monster : chill.hero);
    add('slow', 1);
  }
};
