const fight = require('lib/fight');
const {FriendsStatus} = require('lib/friends_status');
const {showTip} = require('lib/tips');
const {Interruption, translate} = require('lib/window');

// Base of windows in which one takes one of up to three things, and the fight waits. `choose` gets the place of its row.
exports.ChoiceWindow = class ChoiceWindow extends Interruption {
  clicks = {'Panel/First': 'first', 'Panel/Second': 'second', 'Panel/Third': 'third'};
  rows = Object.keys(this.clicks);

  setup() {
    super.setup();
    this.lives = new FriendsStatus(this.find('Lives'));
  }

  open() {
    super.open();
    const {isShared, players} = fight.mode;
    this.lives.open(isShared ? [...players].sort((one, other) => other.isOwn - one.isOwn) : []);  // the own one first
    fight.hold(true);
  }

  close() { fight.hold(false); }

  // Where others fight on, it shows how they and the own hero fare, gives way to enemies, and comes back later.
  update() {
    super.update();
    if (fight.mode.isLeft) return;  // its heroes are gone
    this.lives.show();
    if (!fight.mode.isBothered) return;
    if (!fight.mode.isOut) showTip(translate('choice.waits'), 5);
    this.giveWay();
  }

  giveWay() {
    this.leave();
    fight.ignoreLatePresses();
  }

  first() { this.choose(0); }
  second() { this.choose(1); }
  third() { this.choose(2); }
};
