const couch = require('lib/couch');
const {TipsWindow} = require('lib/tips_window');
const touch = require('lib/touch');
const {translate} = require('lib/window');

const {EControllerTarget, ControllerMapperWrapper} = CS.GamePlay.Controller;

const chosen = new CS.Color(1, 0.8, 0.5, 1), other = new CS.Color(1, 0.95, 0.88, 1);  // names of tabs

const tabs = {KeysTab: EControllerTarget.MouseKeyboard, PadTab: EControllerTarget.Joystick, TouchTab: undefined};
const keyOptions = {Dash: 'DoubleMoveToDash', Cursor: 'HideCursorWhenFight', Edge: 'MouseLockInWindow'};
const seats = [EControllerTarget.Player1, EControllerTarget.Player2];
const firstBelow = ['Slot1', 'Pads'];
const touchOptions = {Pads: 'ShowTouchWithController', Crouch: 'CrouchByStick', Zones: 'ActorSpecializedDeadZone'};

// Of two at one screen each has a device of his own. With a pad each, whoever used his last sees that.
function holderOf(target) {
  if (!couch.isOn) return target;
  const isKeyboard = target === EControllerTarget.MouseKeyboard;
  const holder = [couch.lastActive, ...couch.players].find(({controllers, hasKeyboard}) => controllers.length > 0 && hasKeyboard === isKeyboard);
  return holder ? seats[holder.id] : target;
}

// Which keys and buttons do what. The two lists change the bindings; this shows one of them, and what they have to say.
exports.default = class Controls extends TipsWindow {
  isMenu = false;
  texts = {
    'Panel/KeysTab': 'controls.keys', 'Panel/PadTab': 'controls.pad', 'Panel/TouchTab': 'controls.touch',
    'Panel/Delete': 'controls.delete', 'Panel/Restore': 'controls.restore', Back: 'controls.back',
  };
  clicks = {'Panel/KeysTab': 'showKeys', 'Panel/PadTab': 'showPad', 'Panel/TouchTab': 'showTouch', Back: 'leave'};

  setup() {
    super.setup();
    this.list = this.find('Panel/List').GetComponent(ControllerMapperWrapper);
    this.page = this.list.joystickMapper.transform.Find('PadPage');
    this.options = [
      ...this.bindOptions(this.list.mouseKeyboardMapper.transform.Find('KeysPage'), keyOptions),
      ...this.bindOptions(this.find('Panel/TouchPage'), touchOptions),
      ...this.bindOptions(this.find('Panel/TouchPage'), {Swipes: 'isSwiped'}, touch),
    ];
    this.page.Find('Strength/Volume').GetComponent(CS.Slider).maxValue = 100;
  }

  bindOptions(page, options, settings = CS.GameInputManager.Instance.InputSettings) {
    return Object.entries(options).map(([name, option]) => {
      const line = page.Find(name), switcher = line.GetComponent(CS.Moxa.UI.Switcher);
      switcher.onValueChanged.add(value => { settings[option] = value === 1; });
      return {line, switcher, read: () => Number(settings[option])};
    });
  }

  // At the device in use
  open() {
    super.open();
    if (touch.isUsed) this.showTouch();
    else if (CS.GameInputManager.Instance.InputSource === CS.GameInputManager.EInputSource.Joystick) this.showPad();
    else this.showKeys();
  }

  update(seconds) {
    super.update(seconds);
    this.showModes();
    this.showChanges();
    this.linkTabs();
  }

  // Nothing can be changed about a controller that isn't there.
  showChanges() {
    const canChange = this.list.gameObject.activeSelf && !this.list.joystickMapper.nodeEmpty.activeInHierarchy;
    for (const part of ['Delete', 'Restore']) this.find(`Panel/${part}`).gameObject.SetActive(canChange);
  }

  // Below them stand names, so that the way down would lead past the list. The list makes its rows anew at times.
  linkTabs() {
    const buttons = Object.keys(tabs).map(tab => this.find(`Panel/${tab}`).GetComponent(CS.Button));
    const links = buttons.map(button => button.GetComponent(CS.NavigationConfig));
    if (!links[0] || links[0].Navigation.selectOnDown?.gameObject.activeInHierarchy) return;
    const below = this.find('Panel').gameObject.GetComponentsInChildren(CS.Selectable).find(({gameObject}) => firstBelow.includes(gameObject.name));
    links.forEach((link, place) => {
      const to = {selectOnLeft: buttons[place - 1] ?? null, selectOnRight: buttons[place + 1] ?? null, selectOnDown: below ?? null};
      link.Navigation = Object.assign(link.Navigation, {mode: CS.Navigation.Mode.Explicit, ...to});
    });
  }

  showTexts() {
    super.showTexts();
    this.list.joystickMapper.nodeEmpty.GetComponent(CS.Label).text = translate('NoJoystickAttached');
    for (const [path, key] of [['Which/Label', 'controls.which'], ['Strength/Label', 'controls.vibration']]) this.write(this.page.Find(path), key);
    for (const {line, switcher, read} of this.options) {
      this.write(line.Find('Label'), `controls.${line.name.toLowerCase()}`);
      switcher.Options = [translate('OFF'), translate('ON')];
      switcher.ValueNoSeedCallBack = read();
    }
    this.mode = undefined;
  }

  write(label, key) { label.GetComponent(CS.Label).text = translate(key); }

  // With combinations, some buttons do something else while the trigger is held.
  showModes() {
    const {ComboMode} = this.list.joystickMapper, combine = this.page.Find('Modes/Combine');
    const {InputTag} = combine.GetComponent(CS.ButtonAction), mode = `${ComboMode} ${InputTag}`;
    if (mode === this.mode) return;
    this.mode = mode;
    combine.gameObject.SetActive(ComboMode);
    this.write(this.page.Find('Modes/Combo/Label'), ComboMode ? 'DisableJoystickComboMode' : 'EnableJoystickComboMode');
    this.write(combine.Find('Label'), InputTag);
  }

  showKeys() { this.show('KeysTab'); }
  showPad() { this.show('PadTab'); }
  showTouch() { this.show('TouchTab'); }
  show(shown) {
    const isList = shown !== 'TouchTab';
    this.group.DefaultSelectable = this.find(`Panel/${shown}`).GetComponent(CS.Button);
    this.list.gameObject.SetActive(false);
    if (isList) this.list.Target = holderOf(tabs[shown]);
    this.list.gameObject.SetActive(isList);
    this.find('Panel/TouchPage').gameObject.SetActive(!isList);
    this.showChanges();
    for (const tab of Object.keys(tabs)) this.find(`Panel/${tab}/Label`).GetComponent(CS.Label).color = tab === shown ? chosen : other;
  }

  close() { CS.SettingsManager.Instance.GameSettings.Save(); }
};
