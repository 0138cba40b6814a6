// New players read what their first keys do, or what the controls on the screen do, until they have used them.

const fight = require('lib/fight');
const {player} = require('lib/files');
const touch = require('lib/touch');
const {translate} = require('lib/window');

const {InputCmd} = CS;

const actions = {Move: 'MoveX', Jump: 'Jump', Attack: 'Attack', Dash: 'Dash', Skill: 'Skill'};  // by commands

const patience = 45;  // seconds; by then whoever wants a key has found it
let seconds = 0;      // that they were told, in all fights

const used = () => player().get('usedKeys', []);
const input = () => CS.GameInputManager.Instance;

exports.FirstSteps = class FirstSteps {
  constructor(window, path) {
    this.window = window;
    this.path = path;
    this.onButton = (seat, command, isPressed) => isPressed && this.use(command);
    this.onStick = (seat, command) => this.use(command);
  }

  start() {
    this.left = Object.keys(actions).filter(name => !used().includes(name));
    for (const name of Object.keys(actions)) this.window.find(`${this.path}/${name}`).gameObject.SetActive(this.left.includes(name));
    if (this.left.length === 0) return;
    input().EventActorCmdChanged.add(this.onButton);
    input().EventActorDirChanged.add(this.onStick);
  }

  show(isShown) { this.window.find(this.path).gameObject.SetActive(isShown && seconds < patience); }

  update(passed) {
    if (seconds >= patience) return;
    seconds += passed;
    if (seconds >= patience) this.show(false);
  }

  // For fingers, or for keys and buttons
  showTexts(isTouched) {
    const sign = action => (isTouched ? touch.sign(action, fight.mode.hero.BaseID) : `<action=${action}>`);
    for (const name of Object.keys(actions)) {
      this.window.setText(`${this.path}/${name}`, `${sign(actions[name])} ${translate(name === 'Move' ? 'fight.walk' : `action.${name}`)}`);
    }
  }

  use(command) {
    const name = this.left.find(one => InputCmd[one] === command);
    if (!name) return;
    this.left = this.left.filter(one => one !== name);
    player().set('usedKeys', [...used(), name]);
    this.window.find(`${this.path}/${name}`).gameObject.SetActive(false);
  }

  stop() {
    input()?.EventActorCmdChanged.remove(this.onButton);
    input()?.EventActorDirChanged.remove(this.onStick);
  }
};
