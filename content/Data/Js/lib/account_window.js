const {Tips} = require('lib/tips');
const {Window} = require('lib/window');

// Base of windows about accounts: they have tips, and a way back.
exports.AccountWindow = class AccountWindow extends Window {
  setup() {
    super.setup();
    this.tips = new Tips(this, 'Panel/Tip');
  }

  open() {
    this.tips.hide();
    super.open();
  }

  update(seconds) {
    super.update();
    this.tips.update(seconds);
  }

  back() { this.leave(); }

  onDestroy() {
    this.tips.stop();
    super.onDestroy();
  }
};
