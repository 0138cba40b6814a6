const couch = require('lib/couch');
const fight = require('lib/fight');
const {TipsWindow} = require('lib/tips_window');
const together = require('lib/together');
const {after, fill, linkControls, translate} = require('lib/window');

const {Clipboard} = CS;

const bossRush = 'ScenePvpBoss', fens = 'ScenePvpBreed';
const modes = [bossRush, fens, 'ScenePvp'];
const mostPlayers = 4;
const views = ['Ask', 'Keys', 'Wait'];

const signs = '23456789ABCDEFGHJKMNPQRTUVWXY';  // of which codes are made
const group = 4, longest = 16;
const untilNextTry = 2;  // seconds

// What was chosen last, also after a fight
const last = {isHere: false, place: couch.places[0], mode: bossRush};

const fewest = mode => mode === bossRush ? 1 : 2;

const plainCode = text => text.toUpperCase().replace(/[^0-9A-Z]/g, '').slice(0, longest);
const inGroups = code => (code.match(new RegExp(`.{1,${group}}`, 'g')) ?? []).join('-');

// Two play at this screen; or a room is opened on this device, and the others join it by its code.
exports.default = class Together extends TipsWindow {
  texts = {
    'Panel/Title': 'lobby.together', 'Panel/Ask/Where': 'together.where', 'Panel/Ask/Mode': 'together.mode', 'Panel/Ask/Players': 'together.players',
    'Panel/Ask/Enter': 'together.enter', 'Panel/Keys/Field/Hint': 'together.hint', 'Panel/Keys/Paste': 'together.paste', 'Panel/Keys/Join': 'together.join',
    'Panel/Wait/Copy': 'together.copy', Back: 'together.back',
  };
  clicks = {
    'Panel/Ask/Where/Choice': 'nextPlace', 'Panel/Ask/Mode/Choice': 'nextMode', 'Panel/Ask/Players/Choice': 'nextCount', 'Panel/Ask/Open': 'host', 'Panel/Ask/Enter': 'enterCode',
    'Panel/Keys/Paste': 'paste', 'Panel/Keys/Join': 'join', 'Panel/Wait/Copy': 'copy', Back: 'leave',
  };
  players = 2;
  code = '';            // of the room that is open here
  isAsking = false;     // the host for a seat
  waitsForHost = 0;     // seconds until he is asked again

  get isHere() { return last.isHere; }  // both players
  get mode() { return last.mode; }

  setup() {
    super.setup();
    this.field = this.find('Panel/Keys/Field').GetComponent(CS.InputField);
    this.field.onValueChanged.add(text => this.type(text));
    const keys = this.find('Panel/Keys/Signs');
    [...signs, '←'].forEach((sign, place) => {
      const key = keys.Find(`Sign${place}`);
      key.Find('Label').GetComponent(CS.Label).text = sign;
      key.GetComponent(CS.Button).onClick.add(() => this.press(sign));
    });
  }

  open() {
    this.code = '';
    this.isAsking = false;
    this.waitsForHost = 0;
    if (together.hasRoom) last.mode = together.scene;
    this.field.text = together.code;
    const opensRoom = together.takeReturn(), loss = together.takeLoss();
    this.view = opensRoom === false || (loss && !opensRoom) ? 'Keys' : 'Ask';
    this.group.m_defaultSelectable = this.view === 'Keys' ? this.find('Panel/Keys/Join').GetComponent(CS.Button) : null;
    super.open();
    this.isOpening = opensRoom === true;
    this.refuse(loss);
    if (opensRoom === false) this.waitsForHost = untilNextTry;
    if (opensRoom && loss) this.tell(loss);  // the question gives way to the code
  }

  showTexts() {
    this.players = Math.max(this.players, fewest(this.mode));
    this.texts['Panel/Ask/Open'] = this.isHere || this.players === 1 ? 'waiting.begin' : 'together.open';
    super.showTexts();
    this.setText('Panel/Ask/Where/Choice', translate(this.isHere ? 'together.here' : 'together.apart'));
    this.setText('Panel/Ask/Mode/Choice', translate(this.isHere ? couch.nameOf(last.place) : `together.${this.mode}`));
    for (const row of ['Players', 'Enter']) this.find(`Panel/Ask/${row}`).gameObject.SetActive(!this.isHere);
    this.setText('Panel/Ask/Players/Choice', String(this.players));
    this.setText('Panel/Wait/Code', this.code);
    for (const view of views) this.find(`Panel/${view}`).gameObject.SetActive(view === this.view);
    linkControls(this.component, this.view !== 'Keys');
    this.here = undefined;
  }

  show(view) {
    this.view = view;
    this.showTexts();
    this.showChoice();  // what was chosen is hidden now
  }

  nextPlace() {
    last.isHere = !last.isHere;
    if (last.isHere && last.mode === bossRush) last.place = 'bosses';  // which both have
    else if (!last.isHere && last.place === 'bosses') last.mode = bossRush;
    this.showTexts();
  }

  nextMode(step) {
    if (last.isHere) last.place = after(last.place, couch.places, step);
    else last.mode = after(last.mode, modes, step);
    this.showTexts();
  }

  nextCount(step) {
    const least = fewest(this.mode), count = mostPlayers - least + 1;
    this.players = least + (this.players - least + step + count) % count;
    this.showTexts();
  }

  // ---- A room of this device

  host() {
    if (this.isHere) return couch.ask(last.place);
    if (this.players === 1) return together.alone();
    if (!together.hasNetwork) return this.tell('Join_NoNetwork');
    if (this.mode === fens) return fight.enter('team', () => this.openRoom());
    this.openRoom();
  }

  openRoom() {
    CS.Moxa.UI.UIManager.Instance.OnNavigation('Together');  // a window has asked about the run
    this.showRoom(together.open(this.mode, this.players));
    if (!this.code) this.tell('Join_NoRoom');
  }

  showRoom(code) {
    this.code = code;
    if (code) this.show('Wait');
  }

  copy() {
    Clipboard.text = this.code;
    this.tell('together.copied');
  }

  tell(text) { this.tips.show(translate(text), 4); }

  showGuests(guests) {
    const seats = [fill('together.guest', fill('together.seat', 1), translate(`hero.${together.hero}`))];
    for (let seat = 2; seat <= this.players; seat++) {
      const guest = guests.find(one => one.seat === seat), name = guest?.name || fill('together.seat', seat);
      seats.push(fill('together.guest', name, translate(guest ? `hero.${guest.hero}` : 'together.free')));
    }
    this.setText('Panel/Wait/Players', seats.join('\n'));
    this.setText('Panel/Wait/Count', `${translate(`together.${together.scene}`)}\n${fill('together.wait', guests.length + 1, this.players)}`);
  }

  // Once all are there, it begins.
  awaitGuests() {
    const here = together.seats.join();
    if (here === this.here) return;
    this.here = here;
    const guests = together.guests();
    this.showGuests(guests);
    if (guests.length + 1 < this.players) return;
    this.code = '';
    together.enter();
  }

  // ---- The room of a friend

  enterCode() {
    this.refuse('');
    this.show('Keys');
  }

  type(text) {
    const code = inGroups(plainCode(text));
    this.waitsForHost = 0;
    this.refuse('');  // it was about another code
    if (code === text) return;
    this.field.text = code;
    this.field.caretPosition = code.length;
  }

  press(sign) {
    const code = plainCode(this.field.text);
    this.field.text = inGroups(sign === '←' ? code.slice(0, -1) : plainCode(code + sign));
  }

  paste() { this.field.text = Clipboard.text.trim(); }

  refuse(reason) { this.setText('Panel/Keys/Refusal', reason && translate(reason)); }

  async join() {
    if (this.isAsking) return;
    const waits = this.waitsForHost !== 0, {text} = this.field;
    if (!text) return this.refuse('together.noCode');
    this.isAsking = true;
    if (!waits) this.refuse('together.looking');
    const refusal = await together.join(text);
    this.isAsking = false;
    if (!refusal) return together.enter();
    const isToCome = waits && ['Join_Closed', 'Join_NoHost'].includes(refusal);  // the host still reads how the last match has ended
    this.waitsForHost = isToCome ? untilNextTry : 0;
    this.refuse(isToCome ? 'together.untilOpen' : refusal);
  }

  update(seconds) {
    super.update(seconds);
    if (this.isOpening) {
      this.showRoom(together.reopen());
      this.isOpening = !this.code;
    }
    if (this.code) this.awaitGuests();
    if (this.waitsForHost > 0 && !this.isAsking && (this.waitsForHost -= seconds) <= 0) {
      this.waitsForHost = -1;
      this.join();
    }
  }

  leave() {
    if (this.isAsking) return;  // the answer comes within moments
    if (this.view === 'Keys') return this.show('Ask');
    if (this.code) together.close();
    this.isOpening = false;
    this.code = '';
    super.leave();
  }
};
