const flow = require('lib/flow');
const heroes = require('lib/heroes');
const together = require('lib/together');
const tower = require('lib/tower');
const {Interruption, translate} = require('lib/window');

// Over the place of a fight until all players are there, and the display takes over.
exports.default = class Gathering extends Interruption {
  texts = {Back: 'together.back'};
  clicks = {Back: 'giveUp'};

  setup() {
    super.setup();
    tower.show(this);
    this.find('Backdrop/Lamplighter').gameObject.SetActive(false);  // whom one plays stands there
    const hero = heroes.shared();
    heroes.show(this.find('Stand'), hero, heroes.skinOf(hero));
  }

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
