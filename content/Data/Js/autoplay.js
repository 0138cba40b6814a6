// Plays the game as a player would, for a look at it without a display.

const {SceneManager} = CS.Moxa.Scene;

const pause = seconds => new Promise(go => setTimeout(go, seconds * 1000));

// Touches the middle of something in a window.
function tap(window, path) {
  const {component} = CS.Windows.Top.GetComponent(CS.JsInjector).BindingObject;
  if (component.name !== window) throw new Error(`${window} isn't open, but ${component.name}`);
  const rect = component.transform.Find(path);
  const middle = rect.rect.center();
  const point = rect.TransformPoint(new CS.Vector3(middle.x, middle.y, 0)).XY();
  const events = CS.EventSystem.Current();
  events.PressPointer(0, point, CS.PointerButton.Left);
  events.ReleasePointer(0, point, CS.PointerButton.Left);
  console.log(`Tap: ${window}/${path}`);
}

const steps = {
  async SceneLogin() {
    await pause(1);
    tap('Login', 'Start');
  },
  async SceneLobby() {
    await pause(1);
    tap('Lobby', 'Menu/Settings');
    await pause(0.5);
    tap('Settings', 'Panel/Language/Choice');
    await pause(0.5);
    tap('Settings', 'Panel/Back');
    await pause(0.5);
    tap('Lobby', 'Menu/Quit');
  },
};

module.exports = {
  tap,
  start() {
    SceneManager.PostSceneLoad.add(name => {
      if (!steps[name]) return;
      steps[name]().catch(error => {
        console.error(error);
        CS.GameGlobal.Quit();  // nobody else would
      });
    });
  },
};
