const couch = require('lib/couch');
const {TipsWindow} = require('lib/tips_window');
const together = require('lib/together');
const {after, fill, translate} = require('lib/window');

const {Clipboard} = CS;

const bossRush = 'ScenePvpBoss';
const modes = [bossRush, 'ScenePvpBreed', 'ScenePvp'];
const mostPlayers = 4;

// What was chosen last, also after a fight
const last = {isHere: false, place: couch.places[0], mode: bossRush};

const fewest = mode => mode === bossRush ? 1 : 2;

// Two play at this screen; or a room is opened on this device, with a code for each of the others, who join it by that.
exports.default = class Together extends TipsWindow {
  texts = {
    'Panel/Title': 'lobby.together', 'Panel/Ask/Where': 'together.where', 'Panel/Ask/Mode': 'together.mode', 'Panel/Ask/Players': 'together.players',
    'Panel/Ask/Code': 'together.code', 'Panel/Ask/Code/Paste': 'together.paste', 'Panel/Ask/Join': 'together.join', 'Panel/Back': 'together.back',
  };
  clicks = {
    'Panel/Ask/Where/Choice': 'nextPlace', 'Panel/Ask/Mode/Choice': 'nextMode', 'Panel/Ask/Players/Choice': 'nextCount', 'Panel/Ask/Open': 'host', 'Panel/Ask/Code/Paste': 'paste',
    'Panel/Ask/Join': 'join', 'Panel/Back': 'leave',
  };
  players = 2;
  codes = [];  // of the others' seats, while a room is open

  get isHere() { return last.isHere; }  // both players
  get mode() { return last.mode; }

  setup() {
    super.setup();
    this.field = this.find('Panel/Ask/Code/Field').GetComponent(CS.InputField);
    this.field.onValueChanged.add(() => this.setText('Panel/Ask/Refusal', ''));  // it was about another code
    for (let seat = 1; seat < mostPlayers; seat++) {
      this.find(`Panel/Wait/Seat${seat}/Copy`).GetComponent(CS.Button).onClick.add(() => this.copy(seat));
    }
  }

  open() {
    this.codes = [];
    if (together.hasRoom) last.mode = together.scene;
    this.field.text = together.code;
    this.setText('Panel/Ask/Refusal', '');
    const opensRoom = together.takeReturn(), loss = together.takeLoss(), news = loss || (opensRoom === false ? 'together.sameCode' : '');
    this.group.m_defaultSelectable = news ? this.find('Panel/Ask/Join').GetComponent(CS.Button) : null;
    super.open();
    this.isOpening = opensRoom === true;
    if (news) this.setText('Panel/Ask/Refusal', fill(news, translate(`together.${together.scene}`)));
    if (opensRoom && loss) this.tell(loss);  // the question gives way to the codes
  }

  showTexts() {
    this.players = Math.max(this.players, fewest(this.mode));
    this.texts['Panel/Ask/Open'] = this.isHere || this.players === 1 ? 'waiting.begin' : 'together.open';
    super.showTexts();
    this.setText('Panel/Ask/Where/Choice', translate(this.isHere ? 'together.here' : 'together.apart'));
    this.setText('Panel/Ask/Mode/Choice', translate(this.isHere ? couch.nameOf(last.place) : `together.${this.mode}`));
    for (const row of ['Players', 'Code', 'Refusal', 'Join']) this.find(`Panel/Ask/${row}`).gameObject.SetActive(!this.isHere);
    this.setText('Panel/Ask/Players/Choice', String(this.players));
    for (let seat = 1; seat < mostPlayers; seat++) {
      this.setText(`Panel/Wait/Seat${seat}`, fill('together.seat', seat + 1));
      this.setText(`Panel/Wait/Seat${seat}/Copy`, translate('together.copy'));
      this.find(`Panel/Wait/Seat${seat}`).gameObject.SetActive(seat <= this.codes.length);
    }
    const isOpen = this.codes.length > 0;
    this.find('Panel/Ask').gameObject.SetActive(!isOpen);
    this.find('Panel/Wait').gameObject.SetActive(isOpen);
    this.here = undefined;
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

  host() {
    if (this.isHere) return couch.ask(last.place);
    if (this.players === 1) return together.alone();
    this.isAgain = false;
    this.codes = together.open(this.mode, this.players);
    if (this.codes.length === 0) this.tell('Join_NoRoom');
    this.showTexts();
    this.showChoice();  // what was chosen is hidden now
  }

  openAgain() {
    this.codes = together.reopen();
    if (this.codes.length === 0) return;
    this.isOpening = false;
    this.isAgain = true;
    this.showTexts();
    this.showChoice();
  }

  copy(seat) {
    Clipboard.text = this.codes[seat - 1];
    this.tell('together.copied');
  }

  paste() { this.field.text = Clipboard.text.trim(); }

  join() {
    const refusal = this.field.text.trim() ? together.join(this.field.text) : 'together.noCode';
    this.setText('Panel/Ask/Refusal', refusal && translate(refusal));
    if (!refusal) together.enter();
  }

  tell(text) { this.tips.show(translate(text), 4); }

  get waitText() {
    if (this.isAgain) return 'together.sameCodes';
    return this.codes.length === 1 ? 'together.waitForOne' : 'together.wait';
  }

  // Once all are there, it begins.
  update(seconds) {
    super.update(seconds);
    if (this.isOpening) this.openAgain();
    if (this.codes.length === 0) return;
    const here = together.countOthers();
    if (here === this.here) return;
    this.here = here;
    this.setText('Panel/Wait/Count', `${translate(`together.${together.scene}`)}\n${fill(this.waitText, here + 1, this.codes.length + 1)}`);
    if (here < this.codes.length) return;
    this.codes = [];
    together.enter();
  }

  leave() {
    if (this.codes.length > 0) together.close();
    this.isOpening = false;
    this.codes = [];
    super.leave();
  }
};
