// Whether one fights with the controls on the screen; the player decides, at any time.

const {player} = require('lib/files');
const skills = require('lib/skills');
const {translate} = require('lib/window');

const {Criteria} = CS.Moxa;
const {UIManager} = CS.Moxa.UI;

const input = () => CS.GameInputManager.Instance;
const {EInputSource} = CS.GameInputManager;
const camera = () => CS.SettingsManager.Instance.CameraSettings;

const pictures = {MoveX: 'Stick', Jump: 'Jump', Attack: 'Attack', Dash: 'Dash'};  // on the controls, by actions

module.exports = {
  hasSeenKeys: false,  // of a keyboard

  get isOn() { return Criteria.UseMobileUI; },

  // Just now, also where no fight is
  get isUsed() {
    const {InputSource} = input();
    return InputSource === EInputSource.TouchScreen || (Criteria.UseMobileUI && ![EInputSource.Keyboard, EInputSource.Joystick].includes(InputSource));
  },

  // They make room for what is seen while the player uses keys or a controller.
  get isShown() { return Criteria.UseMobileUI && (this.isUsed || input().InputSettings.ShowTouchWithController); },

  start() {
    this.swipes = undefined;
    this.recall();
    input().OnInputSourceChanged.add(source => this.follow(source));
    const raised = new CS.CameraLevelMobile();
    raised.levelStandard = raised.levelNarrowScreen = 1;
    camera().breedZLevelMobileAvailables = [raised];
  },

  // Two at one screen each play with a device of their own.
  rest() { CS.TouchInput.SetMobileUI(false); },
  wake() {
    this.recall();
    this.follow(input().InputSource);
  },

  // Undefined until the player has decided
  get choice() {
    const choice = player().get('touchControls');
    if (choice === undefined || typeof choice === 'boolean') return choice;
    console.warn(`touchControls is ${JSON.stringify(choice)} and doesn't count`);
    return undefined;
  },

  recall() {
    if (this.choice !== undefined) CS.TouchInput.SetMobileUI(this.choice);
  },

  set(isOn) {
    CS.TouchInput.SetMobileUI(isOn);
    player().set('touchControls', isOn);
    this.showKeys();
  },

  // What keys and buttons do is told to those who use them.
  showKeys() { input().SetInstructionsVisible(!this.isUsed); },

  // Until the player decides, they are there from the first finger on, and go with the first key.
  follow(source) {
    const isFinger = source === EInputSource.TouchScreen, isKey = source === EInputSource.Keyboard;
    this.hasSeenKeys ||= isKey;
    if (input().DualMode) return;
    if ((!isFinger && !isKey) || isFinger === this.isOn || this.choice !== undefined) return;
    CS.TouchInput.SetMobileUI(isFinger);
    this.showKeys();
  },

  // Without buttons. The display asks in each frame, which is too often for the file.
  get isSwiped() { return this.swipes ??= Boolean(player().get('swipes')); },
  set isSwiped(isSwiped) { player().set('swipes', this.swipes = isSwiped); },

  // Fingers cover the lower part of the picture, so the ground lies higher as long as one touches.
  placeCamera() {
    const {BreedFightZLevel: raised, breedFightZLevel: usual} = camera();
    CS.CameraDirector.Cur.SetZLevel(this.isShown ? raised : usual);
  },

  show(hero) {
    input().SetupTouchInput();
    input().TouchInput?.BindPlayerAndActor(hero, hero.BaseID, 0, [], []);
  },

  // What a finger does for an action, to be told in texts. Each hero has a picture of his own on his skill.
  sign(action, hero) {
    if (this.isSwiped && action !== 'MoveX') return translate(`swipe.${action}`);
    return `<sprite="UI/Atlas/Hud/Hud" name="${action === 'Skill' ? skills.picture(hero) : pictures[action]}"/>`;
  },

  // A text that names keys, for whoever has none.
  tell(text, hero) {
    if (!this.isShown) return text;
    return text.replace(/<action=Map>\s*/, '').replace(/<action=(Skill|Jump|Attack|Dash)>/g, (key, action) => this.sign(action, hero));
  },

  // They make room for a map, too.
  cover(isCovered) { UIManager.Instance.FindWindow('TouchInput')?.gameObject.SetActive(!isCovered); },

  // Opens the window that arranges them. Only they know where they stand at first.
  arrange() {
    const windows = UIManager.Instance;
    if (!windows.FindWindow('TouchInput')) {
      windows.AcquireWindow('TouchInput');
      this.hide();
    }
    windows.AcquireWindow('TouchInputCustomize');
  },

  hide() {
    const windows = UIManager.Instance;
    if (windows?.FindWindow('TouchInput')) windows.RecycleWindow('TouchInput', true);
  },
};
