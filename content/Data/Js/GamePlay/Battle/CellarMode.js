// The stranger's cellar. Light wakes what sleeps in the water, so he puts the lamps out: until they are, it keeps coming.

const FightMode = require('GamePlay/Battle/FightMode').default;
const {translate} = require('lib/window');

const lamps = ['Lamp0', 'Lamp1', 'Lamp2'];
const reach = {x: 1.8, y: 2.5};  // of his bell
const dark = new CS.Color(0.3, 0.36, 0.36, 1);

exports.default = class CellarMode extends FightMode {
  lit = [];  // that are to go out

  beginDark() {
    this.lit = lamps.map(name => CS.GameObject.Find(name).transform);
    Object.assign(this, {progress: 'cellar.dark', countsLeft: false, wave: 0, waveCount: lamps.length});
  }

  beginWave(wave, waveCount) {
    Object.assign(this, {progress: 'fight.wave', countsLeft: true});
    super.beginWave(wave, waveCount);
  }

  get landmarks() { return this.lit.map(({position}) => ({place: position, text: translate('cellar.lamp'), isHelp: true})); }

  // Which way the next one is, 0 when a blow would reach it.
  get wayOut() {
    const ways = this.lit.map(({position}) => position.x - this.hero.Position.x).sort((a, b) => Math.abs(a) - Math.abs(b));
    if (ways.length === 0) return this.way ? 1 : 0;
    return Math.abs(ways[0]) < reach.x / 2 ? 0 : Math.sign(ways[0]);
  }

  tick() {
    if (this.lit.length === 0 || !this.hero.ActionMgr.CurrentActionName.startsWith('attack')) return;
    const {x, y} = this.hero.Position;
    const struck = this.lit.find(({position}) => Math.abs(position.x - x) < reach.x && Math.abs(position.y - y) < reach.y);
    if (struck) this.putOut(struck);
  }

  putOut(lamp) {
    this.lit = this.lit.filter(one => one !== lamp);
    this.wave++;
    lamp.Find('Light').gameObject.SetActive(false);
    lamp.GetComponent(CS.SpriteRenderer).color = dark;
    CS.Moxa.Sonavox.SonavoxAudioManager.Instance?.PlaySoundUI('sfx_ice');
  }
};
