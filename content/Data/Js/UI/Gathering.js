const flow = require('lib/flow');
const together = require('lib/together');
const {Interruption, translate} = require('lib/window');

// Over the place of a fight until all players are there, and the display takes over.
exports.default = class Gathering extends Interruption {
  texts = {Back: 'together.back'};
  clicks = {Back: 'giveUp'};

  update() {
    super.update();
    this.setText('Panel/Text', `${translate(`together.${CS.Scene.Active().name}`)}\n${together.tellLate()}`);
  }

  back() { this.giveUp(); }
  giveUp() {
    together.showWayBack();
    flow.enter('SceneLobby');
  }
};
