// The narrator of battles. While something else wants the player's attention he holds his breath.

const {player} = require('lib/files');

const manager = () => CS.AsideManager.Instance;
const reasons = new Set();

function hold() { manager()?.PauseAside(reasons.size > 0); }

module.exports = {
  // Others may fight on behind a window: what there is to tell by then is heard after it.
  tell(name) {
    manager().StartAside(name);
    hold();
  },
  // What there is to know of a place, once.
  introduce(name) {
    const heard = `hasHeardOf${name}`;
    if (player().get(heard)) return;
    player().set(heard, true);
    module.exports.tell(name);
  },
  interrupt(reason = 'window') {
    reasons.add(reason);
    hold();
  },
  goOn(reason = 'window') {
    reasons.delete(reason);
    hold();
  },
  stop() {
    reasons.clear();
    manager()?.StopAside();
  },
};
