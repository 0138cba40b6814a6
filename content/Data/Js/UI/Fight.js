const fight = require('lib/fight');
const {TouchPad} = require('lib/touch_pad');
const {Window, translate} = require('lib/window');

const portion = actor => actor.Attr ? CS.PvpDefine.GetFloatSafe(actor.Attr.HPR) : 0;

exports.default = class Fight extends Window {
  texts = {
    'Hero/Name': 'fight.hero', 'Touch/Left': 'touch.left', 'Touch/Right': 'touch.right', 'Touch/Attack': 'touch.attack',
    'Touch/Jump': 'touch.jump', 'Touch/Dash': 'touch.dash', 'Touch/Skill': 'touch.skill',
  };

  setup() {
    super.setup();
    this.bars = ['Hero/Bar', 'Enemy/Bar'].map(path => this.find(path).GetComponent(CS.Slider));
    this.touchPad = new TouchPad(this.find('Touch'));
  }

  update() {
    this.touchPad.update();
    const {hero, monsters, wave, waveCount, waveSize} = fight.mode;
    this.bars[0].value = portion(hero);
    this.bars[1].value = monsters.reduce((sum, monster) => sum + portion(monster), 0) / waveSize;  // the dead have none
    this.setText('Enemy/Name', `${translate('fight.wave')} ${wave} / ${waveCount}`);
  }

  onDestroy() {
    this.touchPad.release();
    super.onDestroy();
  }
};
