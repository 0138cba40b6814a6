const couch = require('lib/couch');
const heroes = require('lib/heroes');
const sounds = require('lib/sounds');
const touch = require('lib/touch');
const {Window, after, fill, translate} = require('lib/window');

const {Joystick} = CS.Plexin.ControllerType;

const pause = 0.3;  // seconds, so that the press that takes a seat doesn't begin
const cancel = 10, sideways = 34;  // actions

// Who plays with what, and whom, before two play at one screen. The first press on a device takes a free seat; there one
// chooses a hero, and leaves it again.
exports.default = class ControllerBinding extends Window {
  isMenu = false;
  onlyEnter = true;  // whoever tries his keys doesn't begin
  texts = {'Panel/Title': 'couch.title', 'Panel/Begin': 'couch.begin', 'Panel/Anew': 'couch.anew', Back: 'settings.back'};
  clicks = {'Panel/Begin': 'begin', Back: 'leave'};
  directions = [0, 0];  // to which the players hold

  setup() {
    super.setup();
    this.submit = this.find('Submit').GetComponent(CS.ButtonAction);
    this.linkButtons();
    this.seats = this.component.bindingSlots;
    this.seats.forEach((seat, player) => {
      seat.playerId = player;
      seat.UpdateController();
      const taken = seat.transform.Find('Taken');
      taken.Find('Keys').GetComponent(CS.Moxa.UI.TextContextProvider).PlayerSource = player;
      for (const [name, step] of [['Before', -1], ['Next', 1]]) taken.Find(name).GetComponent(CS.Button).onClick.add(() => this.turn(player, step));
    });
  }

  // Left and right choose heroes.
  linkButtons() {
    const {Explicit, None} = CS.Navigation.Mode, still = Object.assign(new CS.Navigation(), {mode: None});
    for (const button of this.component.GetComponentsInChildren(CS.Button, true)) button.navigation = still;
    const [begin, back] = Object.keys(this.clicks).map(path => this.find(path).GetComponent(CS.Button));
    for (const [from, to] of [[begin, back], [back, begin]]) {
      from.navigation = Object.assign(new CS.Navigation(), {mode: Explicit, selectOnUp: to, selectOnDown: to});
    }
  }

  open() {
    this.taken = undefined;  // the heroes may be others than the last time
    super.open();
  }

  // Fingers take no seat, and where they are used there may be no keyboard.
  get wayIn() {
    if (couch.free.some(({type}) => type === Joystick || !touch.isUsed || touch.hasSeenKeys)) return 'couch.press';
    return couch.players.some(({controllers}) => controllers.length > 0) ? 'couch.needsOne' : 'couch.needs';
  }

  showTexts() {
    super.showTexts();
    this.free = couch.free.length;
    const {heroes: chosen} = couch;
    this.seats.forEach((seat, player) => {
      const path = `Panel/${seat.name}`;
      this.setText(`${path}/Name`, fill('together.seat', player + 1));
      this.setText(`${path}/Empty`, translate(this.wayIn));
      this.setText(`${path}/Taken/Hero`, translate(`hero.${chosen[player]}`));
      this.setText(`${path}/Taken/Controller`, translate(couch.players[player].hasKeyboard ? 'couch.keyboard' : 'couch.controller'));
      this.setText(`${path}/Taken/Keys`, touch.isUsed ? '' : `<action=Cancel> ${translate('couch.leave')}`);
    });
  }

  showHeroes() {
    const {heroes: chosen} = couch;
    this.seats.forEach((seat, player) => {
      const id = chosen[player], skin = player === 0 ? heroes.skinOf(id) : heroes.skinBeside(id, chosen[0]);
      heroes.show(seat.transform.Find('Taken/Stand'), id, skin);
    });
  }

  turn(player, step) {
    couch.choose(player, after(couch.heroes[player], heroes.all(), step));
    sounds.play('sfx_ui_03');
    this.showTexts();
    this.showHeroes();
  }

  update(seconds) {
    super.update();
    if (this.isCovered()) return;
    if (this.wantsToLeave()) return this.leave();
    this.seats.forEach((seat, player) => seat.HasControllerAssigned && this.listen(player));
    this.wait -= seconds;
    this.submit.enabled = !(this.wait > 0);
    const taken = this.seats.map(seat => seat.HasControllerAssigned).join();
    if (taken !== this.taken) this.showSeats(taken);
    else if (couch.free.length !== this.free) this.showTexts();  // one was plugged in or out
  }

  // By the question whether they go on. The press that closes it gives no seat up.
  isCovered() {
    const isOnTop = CS.Moxa.UI.UIManager.Instance.IsTopWindow('ControllerBinding');
    this.wasCovered = !isOnTop || (this.wasCovered && couch.players.some(player => player.GetButton(cancel)));
    return this.wasCovered;
  }

  // Once the key is up, since the window below would close by the same press. The one that gave a seat up doesn't count.
  wantsToLeave() {
    const isHeld = couch.nobody.GetButton(cancel), {press} = this;
    this.press = isHeld ? press ?? 'leave' : undefined;
    return !isHeld && press === 'leave';
  }

  listen(player) {
    const device = couch.players[player], direction = Math.round(device.GetAxis(sideways));
    if (device.GetButtonDown(cancel)) {
      this.press = 'seat';
      return this.component.LeaveSlot(player);
    }
    if (direction !== 0 && direction !== this.directions[player]) this.turn(player, direction);
    this.directions[player] = direction;
  }

  showSeats(taken) {
    this.taken = taken;
    this.wait = pause;
    this.submit.enabled = false;
    this.showHeroes();
    this.showChoice();
  }

  // Nothing can be chosen until all seats are taken.
  showChoice() {
    this.showTexts();
    const isReady = this.component.AllPlayersHaveControllerAssigned;
    this.group.m_needDefaultSelect = false;
    this.group.SetCurrentSelectable(isReady ? this.find('Panel/Begin').GetComponent(CS.Selectable) : null, false, true);
  }

  begin() { couch.begin(); }

  back() {}  // each leaves his seat first
  leave() {
    super.leave();  // first, since it remembers who had which seat
    couch.end();
  }
};
