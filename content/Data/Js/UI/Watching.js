const fight = require('lib/fight');
const flow = require('lib/flow');
const together = require('lib/together');
const {Interruption, fill, translate} = require('lib/window');

// Over a shared fight that goes on without this player.
exports.default = class Watching extends Interruption {
  texts = {'Panel/Other': 'watch.other', 'Panel/Leave': 'fight.lobby'};
  clicks = {'Panel/Other': 'watchAnother', 'Panel/Leave': 'giveUp'};

  open() {
    super.open();
    this.showChoice();
    this.showWatched();
  }

  // Keys have to choose first: who still fights as he falls doesn't leave by that.
  showChoice() {
    this.group.m_needDefaultSelect = false;
    this.forgetChoice();
  }

  update() {
    super.update();
    if (!fight.mode.isOut || fight.mode.isOver) return this.leave();
    this.showWatched();
  }

  showWatched() {
    const {fate, watched, mayChoose} = fight.mode;
    const whom = watched ? fill('watch.whom', together.nameOfHero(watched)) : '';
    this.find('Panel/Other').gameObject.SetActive(Boolean(mayChoose));
    this.setText('Panel/Text', `${translate(fate)}\n${whom}`.trim());
  }

  watchAnother() { fight.mode.watchAnother(); }
  giveUp() {
    this.leave();
    fight.mode.leave();
    flow.enter('SceneLobby');
  }
};
