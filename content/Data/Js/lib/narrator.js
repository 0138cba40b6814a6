// The narrator of battles. While something else wants the player's attention he holds his breath.

const manager = () => CS.AsideManager.Instance;
const usual = -140, belowBars = -300;  // two heroes at one screen have a bar each

module.exports = {
  tell(name) { manager().StartAside(name, CS.GameInputManager.Instance.DualMode ? belowBars : usual); },
  interrupt() { manager()?.PauseAside(true); },
  goOn() { manager()?.PauseAside(false); },
  stop() { manager()?.StopAside(); },
};
