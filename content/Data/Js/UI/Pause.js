const fight = require('lib/fight');
const flow = require('lib/flow');
const {Window} = require('lib/window');

const {UIManager} = CS.Moxa.UI;

exports.default = class Pause extends Window {
  texts = {'Panel/Title': 'pause.title', 'Panel/Resume': 'pause.resume', 'Panel/Settings': 'lobby.settings', 'Panel/Leave': 'fight.lobby'};
  clicks = {'Panel/Resume': 'leave', 'Panel/Settings': 'settings', 'Panel/Leave': 'giveUp'};

  open() {
    super.open();
    fight.hold(true);
  }

  close() { fight.hold(false); }

  settings() { UIManager.Instance.AcquireWindow('Settings'); }
  giveUp() {
    fight.mode?.leave?.();  // so that the others know
    flow.enter('SceneLobby');
  }
  back() { this.leave(); }
};
