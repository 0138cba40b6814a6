const {Window} = require('lib/window');

const {UIManager} = CS.Moxa.UI;

// Which keys and buttons do what. The two lists change the bindings; this shows one of them, and what they have to say.
exports.default = class Controls extends Window {
  isMenu = false;
  texts = {
    'Panel/KeysTab': 'controls.keys', 'Panel/PadTab': 'controls.pad', 'Panel/Pad/Empty': 'NoJoystickAttached',
    'Panel/Delete': 'controls.delete', 'Panel/Restore': 'controls.restore', 'Panel/Back': 'controls.back',
  };
  clicks = {'Panel/KeysTab': 'showKeys', 'Panel/PadTab': 'showPad', 'Panel/Back': 'leave'};
  tipSeconds = 0;

  setup() {
    super.setup();
    this.tell = (text, seconds) => {
      this.setText('Panel/Tip', text);
      this.tipSeconds = seconds;
      this.find('Panel/Tip').gameObject.SetActive(true);
    };
    UIManager.Instance.OnShowTips.add(this.tell);
  }

  open() {
    super.open();
    this.showKeys();
  }

  update(seconds) {
    super.update(seconds);
    if (this.tipSeconds > 0 && (this.tipSeconds -= seconds) <= 0) this.find('Panel/Tip').gameObject.SetActive(false);
  }

  showKeys() { this.show('Keys'); }
  showPad() { this.show('Pad'); }
  show(name) {
    for (const list of ['Keys', 'Pad']) this.find(`Panel/${list}`).gameObject.SetActive(list === name);
  }

  back() { this.leave(); }

  onDestroy() {
    UIManager.Instance?.OnShowTips.remove(this.tell);
    super.onDestroy();
  }
};
