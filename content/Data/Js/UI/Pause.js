const fight = require('lib/fight');
const flow = require('lib/flow');
const {Window} = require('lib/window');

const {UIManager} = CS.Moxa.UI;

exports.default = class Pause extends Window {
  texts = {'Panel/Title': 'pause.title', 'Panel/Resume': 'pause.resume', 'Panel/Settings': 'lobby.settings', 'Panel/Leave': 'fight.lobby'};
  clicks = {'Panel/Resume': 'leave', 'Panel/Settings': 'settings', 'Panel/Leave': 'giveUp'};

  setup() {
    super.setup();
    for (const shout of [1, 2, 3, 4]) {
      this.find(`Panel/Shouts/${shout}`).GetComponent(CS.Button).onClick.add(() => this.shout(shout));
    }
  }

  open() {
    this.find('Panel/Shouts').gameObject.SetActive(CS.LockStepManager.Instance.IsActive());
    super.open();
    fight.hold(true);
  }

  close() { fight.hold(false); }

  // Over the hero's head, where the others see it
  shout(icon) {
    fight.mode.hero.AddChatCommandPVP(icon);
    this.leave();
  }

  settings() { UIManager.Instance.AcquireWindow('Settings'); }
  giveUp() {
    fight.mode?.leave?.();  // so that the others know
    flow.enter('SceneLobby');
  }
  back() { this.leave(); }
};
