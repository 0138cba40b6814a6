// The stranger's cellar. Light wakes what sleeps in the water, so he puts the lamps out: until they are, it keeps coming.

const FightMode = require('GamePlay/Battle/FightMode').default;
const heroes = require('lib/heroes');
const {show} = require('lib/lamps');
const sounds = require('lib/sounds');
const {translate} = require('lib/window');

const lamps = ['Lamp0', 'Lamp1', 'Lamp2'];
const mothHeight = 4.6;

exports.default = class CellarMode extends FightMode {
  air = 'sfx_cellar_loop';
  song = 'bgm_cellar';
  lit = [];  // that are to go out

  beginDark() {
    this.lit = lamps.map(name => CS.GameObject.Find(name).transform);
    show(CS.GameObject.Find('ChestLamp').transform, false);  // no blow reaches it
    Object.assign(this, {progress: 'cellar.dark', countsLeft: false, wave: 0, waveCount: lamps.length, lingers: 1});  // first he tells it himself
    this.drawMoths();
  }

  // To the lamp that is closest to the hero.
  drawMoths() {
    const [lamp] = this.nearest;
    if (lamp) CS.GameObject.Find('Moths').transform.position = new CS.Vector3(lamp.position.x, mothHeight, 0);
  }

  beginWave(wave, waveCount) {
    Object.assign(this, {progress: 'fight.wave', countsLeft: true});
    super.beginWave(wave, waveCount);
  }

  get task() { return this.lit.length > 0 ? 'cellar.task' : super.task; }

  get nearest() {
    const wayTo = ({position: {x}}) => Math.abs(x - this.hero.Position.x);
    return [...this.lit].sort((a, b) => wayTo(a) - wayTo(b));
  }

  get landmarks() { return this.lit.map(({position}) => ({place: position, text: translate('cellar.lamp'), isHelp: true})); }

  // Which way the next one is, 0 when a blow would reach it.
  get wayOut() {
    const [lamp] = this.nearest;
    if (!lamp) return this.way ? 1 : 0;
    const way = lamp.position.x - this.hero.Position.x;
    return Math.abs(way) < heroes.reach.x / 2 ? 0 : Math.sign(way);
  }

  tick() {
    const struck = this.lit.find(({position}) => heroes.strikes(this.hero, position));
    if (struck) this.putOut(struck);
  }

  putOut(lamp) {
    this.lit = this.lit.filter(one => one !== lamp);
    this.wave++;
    if (this.lit.length === 0) Object.assign(this, {countsLeft: true, waveCount: 0});  // now it is up to those who still fly
    this.drawMoths();
    show(lamp, false);
    sounds.play('sfx_ice');
  }
};
