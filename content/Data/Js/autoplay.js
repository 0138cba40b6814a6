// Plays the game as a player would, for a look at it without a display.

const {SceneManager} = CS.Moxa.Scene;
const {UIManager} = CS.Moxa.UI;
const {Grounds, boxesOf, clamp} = require('lib/grounds');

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

let hasFought = false, known = {};
let ahead, prey;  // the way that was taken last, and who is sought
const tapped = {};

const press = keys => {
  const {keyboard} = CS.Plexin.Package.Instance(), {KeyCode} = CS.Plexin;
  for (const [key, isDown] of Object.entries(keys)) keyboard.SetButton(KeyCode[key], isDown);
};
// What acts when it goes down has to go up in between.
const tapping = (key, isWanted) => press({[key]: tapped[key] = isWanted && !tapped[key]});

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
  press({D: direction > 0, A: direction < 0});
  tapping('J', direction === 0);
}

// Blows that one sees coming: from how near they hit, until when, and when to jump over those that are low. These reach further
// than the boxes of their actions tell, or come from elsewhere.
const blows = {
  charge: [3.2, 0.95], seize: [2.5, 0.65], swoop: [2.5, 0.8], swell: [2.6, 1.4], gaze: [3, 2.2], climb: [1.2, 2.3], plunge: [1.2, 0.28], pop: [2, 1],
  snatch: [1.4, 0.72], lash: [3.6, 0.95, 0.5], snap: [4.2, 0.65, 0.3], wheel: [5, 1, 0.4], veer: [4, 0.85, 0.4],
};
const elbow = 0.5;  // that a hero needs beside a blow
const habits = {reaction: 0.25, attention: 1};  // seconds, until one answers a blow that one sees coming, and how many of them one sees
const throughFoe = ['charge', 'gaze'];  // who does that is behind one then

function blowOf({CurrentActionName: name, CurrentAction: action}) {
  const boxes = [...action?.HitDataList ?? []].filter(({HitBox}) => HitBox);
  return blows[name] ?? [Math.max(0, ...boxes.map(({HitBox}) => HitBox.Max.x + elbow)), Math.max(0, ...boxes.map(({TickRange}) => TickRange.End))];
}

// Whoever looks elsewhere misses all of a blow.
const blowsSeen = new WeakMap();
function isSeen(foe) {
  const {CurrentActionName: name, Time: time} = foe.ActionMgr, last = blowsSeen.get(foe);
  const isSame = last?.name === name && last.time <= time, answer = isSame ? last.answer : Math.random() < habits.attention;
  blowsSeen.set(foe, {name, time, answer});
  return answer;
}

const blowAt = ({Position: {x, y}}, monsters) => monsters.find(foe => {
  const {ActionMgr, Position: at} = foe, [reach, end] = blowOf(ActionMgr), {Time: time} = ActionMgr;
  return isSeen(foe) && Math.abs(at.x - x) < reach && Math.abs(at.y - y) < 2.5 && time > habits.reaction && time < end;
});

function steer(way, isUp = false, isDown = false) {
  press({D: way > 0, A: way < 0, S: isDown});
  tapping('K', isUp || isDown);
}

// Where a way leads, for who is there.
const inside = ({left, right}, x) => clamp(x, left + 0.4, right - 0.4);
const endOf = ({to, x: end, isUp}, x) => (isUp ? inside(to, x) : end ?? inside(to, x));

const restless = 90;  // frames on a lift that stays where it is
let ride = {};

// A lift moves on only for who gets on it: whoever came along with it by chance leaves it first.
function rideAt({x, y}) {
  if (!(Math.abs(y - ride.y) < 0.01)) ride = {y, frames: 0};
  if (ride.frames++ < restless) return steer(0);
  const farness = ground => Math.abs(inside(ground, x) - x);
  [ride.exit] = known.grounds.all.filter(ground => Math.abs(ground.y - y) < 0.3).sort((one, other) => farness(one) - farness(other));
}

// One step to the closest of some places: to the end of a foothold, from there to the next one. Where none leads there, one jumps.
function approach({Position: {x, y}, ActorPosition: {IsOffGround: isInAir}}, ...places) {
  const {grounds} = known, towards = at => (Math.abs(at - x) < 0.2 ? 0 : at - x);
  if (isInAir) return steer(ahead ? endOf(ahead, x) - x : 0);
  if (ride.exit && towards(inside(ride.exit, x))) return steer(inside(ride.exit, x) - x);
  const here = grounds.below({x, y});
  if (!here || places.length === 0) return steer(0);  // nothing is left to do
  if (y - here.y > 0.5) return rideAt({x, y});
  ride = {};
  const {place, way, isOpen} = grounds.lead(here, places);
  ahead = way;
  if (!way) return steer(towards(place.x), !isOpen && towards(place.x) === 0);
  const {isUp, isDown, isFar, to} = way, end = endOf(way, x);
  if (isDown) return steer(towards(end), false, towards(end) === 0);
  const edge = isFar ? 0.3 : 0, from = clamp(inside(to, x), here.left - edge, here.right + edge), isThere = Math.abs(from - x) < (isFar ? 0.15 : 0.5);
  if (isUp) return steer(isThere ? towards(end) : from - x, isThere);
  steer(end - x);
}

// What helps: water for who is hurt, and whatever is in sight.
function findHelp({hero, spring, springPlace, signs}, {GlobalRect: room}) {
  const isHurt = CS.BattleUtils.GetFloatForTS(hero.Attr.HP) < 0.5 * CS.BattleUtils.GetFloatForTS(hero.Attr.MaxHp);
  if (isHurt && spring.left > 0) return springPlace;
  return signs.find(({x, y}) => room.Contains(new CS.Vector2(x, y)));
}

const farness = ({Position: one}, {Position: other}) => Math.abs(one.x - other.x) + 1.5 * Math.abs(one.y - other.y);

const provoking = 1;  // how near to who can only be hit once he has struck, on the same floor
const patience = 120;  // frames of blows that wound nobody
const sieges = new WeakMap();

// Whoever walks to and fro on a ledge can be missed for ever from below.
function isMissed(foe) {
  const hp = CS.BattleUtils.GetFloatForTS(foe.Attr.HP);
  if (sieges.get(foe)?.hp !== hp) sieges.set(foe, {hp, frames: 0});
  return sieges.get(foe).frames++ > patience;
}

function isInReach(hero, foe) {
  const [floor, other] = [hero, foe].map(({Position}) => known.grounds.below(Position)?.y), way = Math.abs(foe.Position.x - hero.Position.x);
  const rise = other - floor;  // second blows reach the next ledge
  const reach = CS.Xlsx.HeroConfig.Get(hero.BaseID).AttackDistance - 0.5;
  if (foe.GetInvincipalLevel() > 0) return Math.abs(rise) < 0.5 && way < provoking;
  return rise > -0.8 && rise < 1.9 && foe.Position.y < hero.Position.y + 2 && way < reach && (rise < 0.5 || !isMissed(foe));
}

// Strikes who is near, gets to who isn't, and out of the way of blows.
function fightWith(hero, foes) {
  const {x} = hero.Position, near = foes.find(foe => isInReach(hero, foe)), threat = blowAt(hero, foes);
  const way = near?.Position.x - x, faces = !threat && (Math.abs(way) < 0.3 || Math.sign(way) === hero.Dir);
  const {CurrentActionName: blow, Time: time} = threat?.ActionMgr ?? {}, [,, leap] = blows[blow] ?? [];
  tapping('L', Boolean(threat) && !leap);
  tapping('J', faces);
  if (leap) steer(0, time > leap);
  else if (threat) steer((x - threat.Position.x || 1) * (throughFoe.includes(blow) ? -1 : 1));
  else if (near) steer(faces ? 0 : way);
  else approach(hero, prey.Position);
}

// Where one can go on, by the place.
const goals = {
  // What helps, and then the closest lamp that is dark.
  fens(mode) {
    const {battle: {WorldMgr: {CurrentRoom: room}}, dark, lamps, monsters} = mode, help = room && findHelp(mode, room);
    if (help) return [help];
    if (!monsters.includes(prey) || !dark.has(prey.GroupID)) prey = monsters.find(({GroupID}) => dark.has(GroupID) && GroupID === room?.RoomId);
    return prey ? [prey.Position] : [...dark].filter(id => !mode.isGuarded(id)).map(id => lamps.get(id).position);
  },
  // What its gates want, then the way out.
  stairwell({battle, oil}) {
    const isMissing = ([id]) => require('GamePlay/Battle/BattleJsExternCall').BattleMorveGetPackageItemNum({id}) === 0;
    const keyPoint = name => battle.DynamicMapMgr.GetKeyPointData(name).Pos, things = [['oil', {x: 4, y: 20}], ['key', keyPoint('Key')]];
    return [oil?.transform.position ?? things.find(isMissing)?.[1] ?? keyPoint('End')];
  },
};

const partsOf = ({WorldMgr: world, MapMgr: map}) => (world ? [...world.Stages].map(({Model}) => Model.Model) : [map.CurStageModel.Model]);

// Where a level leads on once nobody is left
const findStairs = ({way, oil}) => way && [(oil ?? CS.GameObject.Find('Bars')).transform.position];

// A team is in the fens, too, where there are lamps.
const findGoals = mode => (goals[mode.dark ? 'fens' : require('lib/fight').place] ?? findStairs)(mode);

// Fights what is near, and else goes on.
function explore() {
  const {mode} = require('lib/fight'), {battle, hero, monsters} = mode, {x, y} = hero.Position, place = mode.vistas ?? battle;
  if (known.place !== place) known = {place, grounds: new Grounds(partsOf(battle).flatMap(boxesOf))};
  const isInSight = foe => {
    const {x: foeX, y: foeY} = foe.Position, sight = foe === prey ? 14 : 10;
    return Math.abs(foeX - x) < sight && (Math.abs(foeY - y) < 3 || battle.WorldMgr?.CurrentRoom?.GlobalRect.Contains(new CS.Vector2(foeX, foeY)));
  };
  const foes = monsters.filter(isInSight).sort((one, other) => farness(one, hero) - farness(other, hero));
  if (foes.length > 0 && !foes.includes(prey)) [prey] = foes;
  if (foes.length > 0) return fightWith(hero, foes);
  const found = findGoals(mode);
  if (!found) return attack();  // the way is straight
  press({J: false, L: false});
  approach(hero, ...found);
}

// Whatever fight it is, for some seconds or until a window covers it.
function fight(seconds) {
  const frame = 1 / 60;
  let left = seconds / frame;
  const timer = setInterval(() => {
    const {mode} = require('lib/fight');
    if (left-- > 0 && UIManager.Instance.IsTopWindow('Fight', true) && mode?.hero) return explore();
    clearInterval(timer);
    press({A: false, D: false, J: false, K: false, L: false, S: false});
  }, 1000 * frame);
}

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
  habits,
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
