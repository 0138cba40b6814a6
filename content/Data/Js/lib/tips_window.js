const {Tips} = require('lib/tips');
const {Window} = require('lib/window');

// Base of windows that show tips and have a way back.
exports.TipsWindow = class TipsWindow extends Window {
  tipsPlace = 'Panel/Tip';

  setup() {
    super.setup();
    this.tips = new Tips(this, this.tipsPlace);
  }

  open() {
    this.tips.hide();
    super.open();
  }

  update() {
    super.update();
    this.tips.update(CS.Moxa.GameTime.unscaledDeltaTime);  // the fight below may stand still
  }

  back() { this.leave(); }

  onDestroy() {
    this.tips.stop();
    super.onDestroy();
  }
};
