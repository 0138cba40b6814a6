const fight = require('lib/fight');
const together = require('lib/together');
const {Window, translate} = require('lib/window');

const onlyEnter = 50;  // on keyboards another key than that for blows confirms

// Over a shared fight that goes on without this player.
exports.default = class Watching extends Window {
  texts = {'Panel/Other': 'watch.other', 'Panel/Leave': 'fight.lobby'};
  clicks = {'Panel/Other': 'watchAnother', 'Panel/Leave': 'giveUp'};
  keysAfter = 1;  // the player may still be striking

  setup() {
    super.setup();
    this.find('Submit').GetComponent(CS.ButtonAction).ActionId = onlyEnter;
  }

  update() {
    super.update();
    if (!fight.mode.isOut || fight.mode.isOver) return this.leave();
    const {fate, watched, mayChoose} = fight.mode;
    this.find('Panel/Other').gameObject.SetActive(Boolean(mayChoose));
    this.setText('Panel/Text', [translate(fate), watched && translate('watch.whom').replace('{0}', together.nameOfHero(watched))].filter(Boolean).join('\n'));
  }

  watchAnother() { fight.mode.watchAnother(); }
  giveUp() {
    this.leave();
    fight.mode.leave();
  }
};
