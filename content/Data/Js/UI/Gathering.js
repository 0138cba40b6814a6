const flow = require('lib/flow');
const {Window, translate} = require('lib/window');

// Over the place of a fight until all players are there.
exports.default = class Gathering extends Window {
  texts = {'Panel/Back': 'together.back'};
  clicks = {'Panel/Back': 'giveUp'};
  keysAfter = 1;  // the player may already be striking
  onlyEnter = true;

  showTexts() {
    super.showTexts();
    this.setText('Panel/Text', `${translate(`together.${CS.Scene.Active().name}`)}\n${translate('together.gathering')}`);
  }

  update() {
    super.update();
    if (CS.LockStepManager.Instance.m_gameBegin) this.leave();
  }

  back() { this.giveUp(); }
  giveUp() { flow.enter('SceneLobby'); }  // the invitation still holds
};
