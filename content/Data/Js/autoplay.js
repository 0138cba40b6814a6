// Plays the game as a player would, for a look at it without a display.

const {SceneManager} = CS.Moxa.Scene;
const {UIManager} = CS.Moxa.UI;

const pause = seconds => new Promise(go => setTimeout(go, seconds * 1000));

// Where on the screen the middle of something in a window is.
function placeOf(window, path) {
  const component = UIManager.Instance.TopWindow;
  if (component.name !== window) throw new Error(`${window} isn't open, but ${component.name}`);
  const rect = component.transform.Find(path);
  const middle = rect.rect.center();
  const place = rect.TransformPoint(new CS.Vector3(middle.x, middle.y, 0));
  return UIManager.Instance.MainCamera.WorldToScreenPoint(place).XY();
}

function tap(window, path) {
  const place = placeOf(window, path);
  const events = CS.EventSystem.Current();
  events.PressPointer(0, place, CS.PointerButton.Left);
  events.ReleasePointer(0, place, CS.PointerButton.Left);
  console.log(`Tap: ${window}/${path}`);
}

// Which way the nearest enemy is, 0 when it is in reach.
function findEnemy() {
  const {hero, monsters} = require('lib/fight').mode;
  if (!hero || monsters.length === 0) return 0;
  const distance = monsters.map(monster => monster.Position.x - hero.Position.x)
    .sort((a, b) => Math.abs(a) - Math.abs(b))[0];
  return Math.abs(distance) < 1.5 ? 0 : Math.sign(distance);
}

// Towards the nearest enemy, striking without a pause.
function attack() {
  const direction = findEnemy();
  const keys = CS.Plexin.Package.Instance().keyboard;
  const {KeyCode} = CS.Plexin;
  keys.SetButton(KeyCode.D, direction > 0);
  keys.SetButton(KeyCode.A, direction < 0);
  isPressed = direction === 0 && !isPressed;
  keys.SetButton(KeyCode.J, isPressed);
}

let hasFought = false, isPressed = false;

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
    if (hasFought) return tap('Lobby', 'Menu/Quit');
    hasFought = true;
    tap('Lobby', 'Menu/Fight');
  },
  async SceneFight() {
    while (UIManager.Instance.TopWindow?.name !== 'Result') {
      await pause(0.1);
      attack();
    }
    await pause(1);
    console.log(`Result: ${require('lib/fight').mode.isWon ? 'won' : 'lost'}`);
    tap('Result', 'Panel/Lobby');
  },
};

module.exports = {
  placeOf,
  tap,
  findEnemy,
  attack,
  start() {
    SceneManager.PostSceneLoad.add(name => {
      if (!steps[name]) return;
      steps[name]().catch(error => {
        CS.GameGlobal.Fail(`Nobody plays on: ${error.message}`);
      });
    });
  },
};
