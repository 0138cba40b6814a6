const flow = require('lib/flow');
const {Window} = require('lib/window');

const {UIManager} = CS.Moxa.UI;
const {LockFlag} = CS.Moxa.Input;

// Online the others fight on.
function holdBattle(isHeld) {
  CS.GameInputManager.Instance.SetActorActionLock(LockFlag.SpecialLogic, isHeld);
  if (!CS.BattleUtils.IsOnlineMode()) CS.Moxa.GameTime.timeScale = isHeld ? 0 : 1;
}

exports.default = class Pause extends Window {
  texts = {'Panel/Title': 'pause.title', 'Panel/Resume': 'pause.resume', 'Panel/Settings': 'lobby.settings', 'Panel/Leave': 'fight.lobby'};
  clicks = {'Panel/Resume': 'leave', 'Panel/Settings': 'settings', 'Panel/Leave': 'giveUp'};

  open() {
    super.open();
    holdBattle(true);
  }

  close() { holdBattle(false); }

  settings() { UIManager.Instance.AcquireWindow('Settings'); }
  giveUp() { flow.enter('SceneLobby'); }
  back() { this.leave(); }
};
