// The narrator of battles. While something else wants the player's attention he holds his breath.

const {player} = require('lib/files');

const manager = () => CS.AsideManager.Instance;

module.exports = {
  tell(name) { manager().StartAside(name); },
  // What there is to know of a place, once.
  introduce(name) {
    const heard = `hasHeardOf${name}`;
    if (player().get(heard)) return;
    player().set(heard, true);
    module.exports.tell(name);
  },
  interrupt() { manager()?.PauseAside(true); },
  goOn() { manager()?.PauseAside(false); },
  stop() { manager()?.StopAside(); },
};
