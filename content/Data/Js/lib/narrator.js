// The narrator of battles. While something else wants the player's attention he holds his breath.

const manager = () => CS.AsideManager.Instance;

module.exports = {
  tell(name) { manager().StartAside(name); },
  interrupt() { manager()?.PauseAside(true); },
  goOn() { manager()?.PauseAside(false); },
  stop() { manager()?.StopAside(); },
};
