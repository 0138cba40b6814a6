// Plays the game as a player would, for a look at it without a display.

const {SceneManager} = CS.Moxa.Scene;
const {UIManager} = CS.Moxa.UI;

const pause = seconds => new Promise(go => setTimeout(go, seconds * 1000));

// The window on top, perhaps below the controls on the screen, or one that lies above them all.
function findOpen(name) {
  const {TopWindow} = UIManager.Instance;
  if (TopWindow?.name === name) return TopWindow;
  const found = UIManager.Instance.FindWindow(name, false);
  return found?.Config.SortingOrder > 0 || UIManager.Instance.IsTopWindow(name, true) ? found : undefined;
}

// Where on the screen the middle of something in a window is.
function placeOf(window, path) {
  const component = findOpen(window);
  if (!component) throw new Error(`${window} isn't open, but ${UIManager.Instance.TopWindow?.name}`);
  const rect = component.transform.Find(path);
  const middle = rect.rect.center();
  const place = rect.TransformPoint(new CS.Vector3(middle.x, middle.y, 0));
  return UIManager.Instance.MainCamera.WorldToScreenPoint(place).XY();
}

// Windows that come in the middle of a fight wait a moment.
const listens = window => findOpen(window)?.GetComponent(CS.InputGroup)?.enabled !== false;

function tap(window, path) {
  const place = placeOf(window, path);
  const events = CS.EventSystem.Current();
  events.PressPointer(0, place, CS.PointerButton.Left);
  events.ReleasePointer(0, place, CS.PointerButton.Left);
  console.log(`Tap: ${window}/${path}`);
}

// Which way the nearest enemy is, 0 when a blow would reach it; then to what was left behind, and the way on, if one is open.
function findEnemy() {
  const {hero, monsters, oil, way, wayOut = way ? 1 : 0} = require('lib/fight').mode ?? {};
  if (hero && oil && monsters.length === 0) return Math.sign(oil.transform.position.x - hero.Position.x);
  if (!hero || monsters.length === 0) return wayOut;
  const {x, y} = hero.Position;
  const distance = monsters.map(({Position: at}) => ({x: at.x - x, all: Math.abs(at.x - x) + Math.abs(at.y - y)}))
    .sort((a, b) => a.all - b.all)[0].x;
  const reach = CS.Xlsx.HeroConfig.Get(hero.BaseID).AttackDistance - 0.5;
  return Math.abs(distance) < reach && (Math.abs(distance) < 0.3 || Math.sign(distance) === hero.Dir) ? 0 : Math.sign(distance);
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

// Which room of a world comes next on the way to one of those.
function findWay(world, from, goals) {
  const rooms = world.Stages;
  const touches = (a, b) => a.x <= b.xMax() && b.x <= a.xMax() && a.y <= b.yMax() && b.y <= a.yMax();
  const next = new Map(goals.map(room => [room.RoomId, room]));
  for (const queue = [...goals]; queue.length > 0 && !next.has(from.RoomId);) {
    const room = queue.shift();
    for (const other of rooms) {
      if (next.has(other.RoomId) || !touches(room.GlobalRect, other.GlobalRect)) continue;
      next.set(other.RoomId, room);
      queue.push(other);
    }
  }
  return next.get(from.RoomId);
}

// Who runs and gets nowhere has to jump.
function isHeldUp({Position: {x}, ActionMgr}) {
  still = ActionMgr.CurrentActionName === 'run' && Math.abs(x - lastX) < 0.02 ? still + 1 : 0;
  lastX = x;
  return still > 10;
}

// Blows that one sees coming: from how near they hit.
const blows = {bite: 2.3, charge: 3.2, seize: 2.5, swoop: 2.5};

const blowAt = ({Position: {x, y}}, monsters) => monsters.find(({ActionMgr: {CurrentActionName: action}, Position: at}) => {
  return Math.abs(at.x - x) < (blows[action] ?? 0) && Math.abs(at.y - y) < 2.5;
});

// What helps: water for who is hurt, and whatever is in sight.
function findHelp({hero, spring, springPlace, signs}, {GlobalRect: room}) {
  const isHurt = CS.BattleUtils.GetFloatForTS(hero.Attr.HP) < 0.5 * CS.BattleUtils.GetFloatForTS(hero.Attr.MaxHp);
  if (isHurt && spring.left > 0) return springPlace;
  return signs.find(({x, y}) => room.Contains(new CS.Vector2(x, y)));
}

// Fights what is near, and else walks, climbs and falls to where a lamp is dark.
function explore() {
  const {mode} = require('lib/fight'), {battle, hero, monsters} = mode, dark = [...mode.dark].filter(id => !mode.isGuarded(id));
  const {x, y} = hero.Position, world = battle.WorldMgr, room = world.CurrentRoom;
  const keys = CS.Plexin.Package.Instance().keyboard, {KeyCode} = CS.Plexin;
  const jump = isWanted => {
    isJumping = isWanted && !isJumping;
    keys.SetButton(KeyCode.K, isJumping);
  };
  const steer = (way, isUp = false, isDown = false) => {
    keys.SetButton(KeyCode.D, way > 0.3);
    keys.SetButton(KeyCode.A, way < -0.3);
    keys.SetButton(KeyCode.S, isDown);
    jump(isUp || isDown || isHeldUp(hero));
  };
  const prey = monsters.map(({Position}) => Position).filter(at => Math.abs(at.y - y) < 2.5 && Math.abs(at.x - x) < 9);
  if (!room || prey.length > 0) {
    const foe = blowAt(hero, monsters);
    isDashing = Boolean(foe) && !isDashing;
    keys.SetButton(KeyCode.L, isDashing);
    if (foe) {  // away from it; who charges is behind one then
      keys.SetButton(KeyCode.J, false);
      return steer((x - foe.Position.x || 1) * (foe.ActionMgr.CurrentActionName === 'charge' ? -1 : 1));
    }
    keys.SetButton(KeyCode.S, false);
    attack();  // it holds the other keys, or nobody walks
    return jump(prey.some(at => at.y > y + 0.8 && Math.abs(at.x - x) < 2) || isHeldUp(hero));
  }
  for (const key of [KeyCode.J, KeyCode.L]) keys.SetButton(key, false);
  const help = findHelp(mode, room);
  const goals = help ? [world.FindRoomByPos(CS.BattleUtils.GetFp2ForTS(help.x, help.y))] : dark.map(id => world.GetRoomModelById(id));
  const next = findWay(world, room, goals);
  if (!next) return steer(0);
  const here = room.GlobalRect, there = next.GlobalRect;
  if (next === room) {
    const goal = help ?? monsters.find(({GroupID}) => GroupID === room.RoomId)?.Position ?? here.center();
    return steer(goal.x - x, goal.y > y + 1, goal.y < y - 1);
  }
  if (there.y >= here.yMax() - 0.1) {  // from step to step, left and right of the middle
    if (!hero.ActorPosition.IsOffGround) step = Math.round((y - here.y - 2) / 1.8);
    const place = here.center().x + (step % 2 === 0 ? -1 : 1);
    return steer(place - x, Math.abs(place - x) < 1.2);
  }
  if (there.yMax() <= here.y + 0.1) return steer(here.center().x - x, false, Math.abs(here.center().x - x) < 1.5);
  steer(there.center().x - x, false, y > there.y + 4);  // down from a step first
}

// Whatever fight it is, for some seconds or until a window covers it.
function fight(seconds) {
  const frame = 1 / 60, keys = CS.Plexin.Package.Instance().keyboard, {KeyCode} = CS.Plexin;
  let left = seconds / frame;
  const timer = setInterval(() => {
    const {mode} = require('lib/fight');
    if (left-- > 0 && UIManager.Instance.IsTopWindow('Fight', true) && mode?.hero) return mode.dark ? explore() : attack();
    clearInterval(timer);
    for (const key of [KeyCode.A, KeyCode.D, KeyCode.J, KeyCode.K, KeyCode.L, KeyCode.S]) keys.SetButton(key, false);
  }, 1000 * frame);
}

let hasFought = false, isPressed = false, isJumping = false, isDashing = false, step = 0, still = 0, lastX = 0;

// Until it is won or lost; then back to the lobby.
async function finishFight() {
  hasFought = true;
  while (UIManager.Instance.TopWindow?.name !== 'Result') {
    await pause(0.1);
    if (UIManager.Instance.TopWindow?.name !== 'Gathering') attack();  // a blow there would leave the others
  }
  await pause(2);
  console.log(`Result: ${require('lib/fight').mode.isWon ? 'won' : 'lost'}`);
  tap('Result', 'Panel/Lobby');
}

const steps = {
  async SceneLogin() {
    await pause(1);
    tap('Login', 'Start');
  },
  async SceneLobby() {
    await pause(1);
    if (CS.Scene.Active().name !== 'SceneLobby') return;  // the program was told to join a match
    if (findOpen('Lobby')?.transform.Find('Guide').gameObject.activeSelf) {  // a hint, after the first victory
      tap('Lobby', 'Guide');
      await pause(0.5);
    }
    tap('Lobby', 'Menu/Settings');
    await pause(0.5);
    tap('Settings', 'Panel/Language/Choice');
    await pause(0.5);
    tap('Settings', 'Back');
    await pause(0.5);
    if (hasFought) {
      tap('Lobby', 'Menu/Quit');
      await pause(0.5);
      return tap('Message', 'Panel/Yes');
    }
    tap('Lobby', 'Menu/Fight');
  },
  SceneFight: finishFight, ScenePvpBoss: finishFight, ScenePvpBreed: finishFight, ScenePvp: finishFight,
};

module.exports = {
  placeOf,
  tap,
  listens,
  findEnemy,
  attack,
  explore,
  fight,
  start() {
    SceneManager.PostSceneLoad.add(name => {
      if (!steps[name]) return;
      steps[name]().catch(error => {
        CS.GameGlobal.Fail(`Nobody plays on: ${error.message}`);
      });
    });
  },
};
