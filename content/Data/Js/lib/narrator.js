// The narrator of battles. While something else wants the player's attention he is silent; then he begins the line anew
// that was cut off.

const manager = () => CS.AsideManager.Instance;

let wasCutOff = false;

module.exports = {
  tell(name) {
    wasCutOff = false;
    manager().StartAside(name);
  },
  interrupt() {
    if (!manager()?.isPlaying) return;
    manager().StopAside();
    wasCutOff = true;
  },
  goOn() {
    if (wasCutOff) manager().RecoverAside();
    wasCutOff = false;
  },
  stop() {
    wasCutOff = false;
    manager()?.StopAside();
  },
};
