const {Tips} = require('lib/tips');
const {Window} = require('lib/window');

// Which keys and buttons do what. The two lists change the bindings; this shows one of them, and what they have to say.
exports.default = class Controls extends Window {
  isMenu = false;
  texts = {
    'Panel/KeysTab': 'controls.keys', 'Panel/PadTab': 'controls.pad', 'Panel/Pad/Empty': 'NoJoystickAttached',
    'Panel/Delete': 'controls.delete', 'Panel/Restore': 'controls.restore', 'Panel/Back': 'controls.back',
  };
  clicks = {'Panel/KeysTab': 'showKeys', 'Panel/PadTab': 'showPad', 'Panel/Back': 'leave'};

  setup() {
    super.setup();
    this.tips = new Tips(this, 'Panel/Tip');
  }

  open() {
    super.open();
    this.showKeys();
  }

  update(seconds) {
    super.update(seconds);
    this.tips.update(seconds);
  }

  showKeys() { this.show('Keys'); }
  showPad() { this.show('Pad'); }
  show(name) {
    for (const list of ['Keys', 'Pad']) this.find(`Panel/${list}`).gameObject.SetActive(list === name);
  }

  back() { this.leave(); }

  onDestroy() {
    this.tips.stop();
    super.onDestroy();
  }
};
