// The narrator of battles. While something else wants the player's attention he holds his breath.

const {player} = require('lib/files');

const manager = () => CS.AsideManager.Instance;
let isHeld = false;

function hold(isOn) {
  isHeld = isOn;
  manager()?.PauseAside(isOn);
}

module.exports = {
  // Others may fight on behind a window: what there is to tell by then is heard after it.
  tell(name) {
    manager().StartAside(name);
    if (isHeld) hold(true);
  },
  // What there is to know of a place, once.
  introduce(name) {
    const heard = `hasHeardOf${name}`;
    if (player().get(heard)) return;
    player().set(heard, true);
    module.exports.tell(name);
  },
  interrupt() { hold(true); },
  goOn() { hold(false); },
  stop() {
    isHeld = false;
    manager()?.StopAside();
  },
};
