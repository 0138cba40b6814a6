const fight = require('lib/fight');
const {Interruption} = require('lib/window');

// Base of windows in which one takes one of up to three things, and the fight waits. `choose` gets the place of its row.
exports.ChoiceWindow = class ChoiceWindow extends Interruption {
  clicks = {'Panel/First': 'first', 'Panel/Second': 'second', 'Panel/Third': 'third'};
  rows = Object.keys(this.clicks);

  open() {
    super.open();
    fight.hold(true);
  }

  close() { fight.hold(false); }

  // Where others fight on, it gives way to enemies, and comes back later.
  update() {
    super.update();
    if (fight.mode.isBothered) this.leave();
  }

  first() { this.choose(0); }
  second() { this.choose(1); }
  third() { this.choose(2); }
};
