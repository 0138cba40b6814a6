// Two players in front of one screen, each with a device of their own.

const fight = require('lib/fight');
const heroes = require('lib/heroes');
const touch = require('lib/touch');

const {UIManager} = CS.Moxa.UI;

const window = 'ControllerBinding';
// Where two can fight
const places = {
  fight: {mode: 'CouchMode', name: 'lobby.fight'},
  fens: {mode: 'CouchFensMode', name: 'lobby.fens'},
  bosses: {mode: 'CouchBossMode', name: 'together.ScenePvpBoss'},
};
let chosen = 'fight';
const moment = 50;  // milliseconds
const {Keyboard, Joystick} = CS.Plexin.ControllerType, playable = [Keyboard, Joystick];

const input = () => CS.GameInputManager.Instance;
const devices = () => CS.Plexin.Package.Instance();
const players = () => devices().players;

function release(controller) {
  devices().Assign(devices().system, controller, true);
  input().UpdateLayoutForSystemPlayer(controller);
}

// One that is plugged in belongs to whoever has none; while both are still asked, to nobody.
function place({controllerType, controllerId}) {
  const controller = devices().GetController(controllerType, controllerId);
  if (UIManager.Instance.TopWindow?.name === window) return release(controller);
  const waiting = players().find(player => player.controllers.length === 0);
  if (!waiting) return;
  devices().Assign(waiting, controller, true);
  input().UpdateLayout(waiting, controller);
}

module.exports = {
  places: Object.keys(places),
  nameOf: one => places[one].name,
  get players() { return players(); },
  get lastActive() { return input().LastActivePlayer; },
  get nobody() { return devices().system; },  // has what is free
  // What somebody could still join with
  get free() { return devices().system.controllers.filter(({type}) => playable.includes(type)); },
  get isOn() { return input().DualMode; },

  // Of both players
  get heroes() { return [heroes.shared(), heroes.partner()]; },
  choose(seat, hero) {
    if (seat === 0) heroes.chooseShared(hero);
    else heroes.choosePartner(hero);
  },

  get mode() { return input().DualMode ? places[chosen].mode : undefined; },

  // A window gives the controllers out.
  ask(where) {
    chosen = where;
    devices().controllers.forEach(release);
    devices().ControllerConnected.add(place);
    players()[1].isPlaying = true;
    UIManager.Instance.AcquireWindow(window);
  },

  begin() {
    touch.rest();
    fight.enter(chosen);
  },

  // Everything is the first player's again.
  end() {
    const [first, second] = players();
    second.isPlaying = false;
    devices().ControllerConnected.remove(place);
    input().InitControllerBinding();
    first.controllers.forEach(controller => input().UpdateLayout(first, controller));
    setTimeout(() => input()?.OnInputGroupChanged(), moment);  // his keys are told again, once he counts as the one who plays
    touch.wake();
  },
};
