// Where the tower stands in the lake, the tide comes up the stairs and goes again. Whoever it reaches is cold and slow, beasts
// too; the stones stay dry.

const FloorMode = require('GamePlay/Battle/FloorMode').default;
const {addBuff} = require('lib/buffs');
const narrator = require('lib/narrator');
const sounds = require('lib/sounds');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const tide = [{until: 8, level: -0.7}, {until: 9.5, level: -0.25}, {until: 16, level: 1.5}];  // seconds; first it is heard, and shows itself
const flow = 1.2;  // units a second
const [{until: announced, level: low}, {until: rising}, {until: length}] = tide;
const told = 4;  // seconds, when the name of the place is gone
const untilNext = 1.1;  // seconds, since what the water does is looked at once a second
const knees = 0.5;
const pike = 900010;
const chill = {hero: 3, monster: 4};  // hit points, twice a second

exports.default = class WaterlineMode extends FloorMode {
  time = 0;  // of the tide, in seconds
  level = low;

  beginStage() {
    super.beginStage();
    this.water = CS.GameObject.Find('Tide').transform;
  }

  // It goes for good once the way down is open.
  tick(milliseconds) {
    if (!this.water || this.isLeft) return;
    const seconds = milliseconds / 1000, isOut = this.time < announced;
    this.time = this.way ? 0 : (this.time + seconds) % length;
    if (isOut && this.time >= announced) this.announce();
    const way = tide.find(({until}) => this.time < until).level - this.level;
    this.level += Math.sign(way) * Math.min(Math.abs(way), flow * seconds);
    this.water.position = new CS.Vector3(0, this.level, 0);
  }

  // Now, or it stays longer.
  bringTide() { this.time = this.time < announced ? announced - 0.01 : Math.min(this.time, rising); }

  announce() {
    sounds.play('sfx_tide');
    showTip(translate('waterline.comes'), 2.5);
  }

  second() {
    super.second();
    if (!this.hasHeard && this.time > told) {
      this.hasHeard = true;
      narrator.introduce('Waterline');
    }
    const reached = this.level - knees;
    this.hero.AudioAssist?.SetSelectorLabel(this.hero.Position.y < reached ? 'water' : this.ground);
    const isPike = ({BaseID}) => BaseID === pike;
    for (const actor of [this.hero, ...this.monsters]) if (!isPike(actor) && actor.Position.y < reached && !actor.Attr.IsHPZero) this.soak(actor);
    for (const fish of this.monsters.filter(isPike)) this.carry(fish, reached > 0);
  }

  // Whoever swims lies on the floor until the water comes again.
  carry(fish, isAfloat) {
    const {ActionMgr: actions} = fish, isStranded = actions.CurrentActionName === 'stranded';
    addBuff(fish, isAfloat ? 'swims' : 'stranded', untilNext);
    if (isAfloat === isStranded) actions.ChangeAction(isAfloat ? 'stand' : 'stranded');
  }

  soak(actor) {
    addBuff(actor, 'tide', untilNext, actor.IsMonster ? chill.monster : chill.hero);
    addBuff(actor, 'slow', untilNext);
  }
};
