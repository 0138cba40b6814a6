const {Tips} = require('lib/tips');
const {Window, translate} = require('lib/window');

const {EControllerTarget, ControllerMapperWrapper} = CS.GamePlay.Controller;

const chosen = new CS.Color(1, 0.74, 0.42, 1), other = new CS.Color(0.5, 0.37, 0.25, 1);

// Which keys and buttons do what. The two lists change the bindings; this shows one of them, and what they have to say.
exports.default = class Controls extends Window {
  isMenu = false;
  texts = {
    'Panel/KeysTab': 'controls.keys', 'Panel/PadTab': 'controls.pad',
    'Panel/Delete': 'controls.delete', 'Panel/Restore': 'controls.restore', 'Panel/Back': 'controls.back',
  };
  clicks = {'Panel/KeysTab': 'showKeys', 'Panel/PadTab': 'showPad', 'Panel/Back': 'leave'};

  setup() {
    super.setup();
    this.list = this.find('Panel/List').GetComponent(ControllerMapperWrapper);
    this.tips = new Tips(this, 'Panel/Tip');
  }

  open() {
    super.open();
    this.showKeys();
  }

  update(seconds) {
    super.update();
    this.tips.update(seconds);
  }

  showTexts() {
    super.showTexts();
    this.list.joystickMapper.nodeEmpty.GetComponent(CS.Label).text = translate('NoJoystickAttached');
  }

  showKeys() { this.show(EControllerTarget.MouseKeyboard); }
  showPad() { this.show(EControllerTarget.Joystick); }
  show(target) {
    this.list.gameObject.SetActive(false);
    this.list.Target = target;
    this.list.gameObject.SetActive(true);
    for (const [tab, list] of [['KeysTab', EControllerTarget.MouseKeyboard], ['PadTab', EControllerTarget.Joystick]]) {
      this.find(`Panel/${tab}`).GetComponent(CS.Image).color = list === target ? chosen : other;
    }
  }

  back() { this.leave(); }

  onDestroy() {
    this.tips.stop();
    super.onDestroy();
  }
};
