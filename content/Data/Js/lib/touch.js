// Whether one fights with the controls on the screen; the player decides, at any time.

const {player} = require('lib/files');

const {Criteria} = CS.Moxa;
const {UIManager} = CS.Moxa.UI;

module.exports = {
  get isOn() { return Criteria.UseMobileUI; },

  start() {
    const choice = player().get('touchControls');
    if (choice !== undefined) CS.TouchInput.SetMobileUI(choice);
  },

  set(isOn) {
    CS.TouchInput.SetMobileUI(isOn);
    player().set('touchControls', isOn);
  },

  show(hero) {
    const input = CS.GameInputManager.Instance;
    input.SetupTouchInput();
    input.TouchInput?.BindPlayerAndActor(hero, hero.BaseID, 0, [], []);
  },

  hide() {
    const windows = UIManager.Instance;
    if (windows?.FindWindow('TouchInput')) windows.RecycleWindow('TouchInput', true);
  },
};
