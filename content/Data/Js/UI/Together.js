const couch = require('lib/couch');
const {erases, labelKeys, onEnter, typeInto} = require('lib/keyboard');
const lounge = require('lib/lounge');
const {TipsWindow} = require('lib/tips_window');
const together = require('lib/together');
const {after, linkControls, translate} = require('lib/window');

const {Color} = CS;

const views = ['Ask', 'Keys'];

const signs = '23456789ABCDEFGHJKMNPQRTUVWXY';  // of which codes are made
const group = 4, longest = 16;
const looks = {next: new Color(1, 0.74, 0.42, 0.45), others: new Color(1, 1, 1, 0.05)};  // of the place where the next sign goes

// What was chosen last, also after a fight
const last = {isHere: false, place: 'bosses'};

const plainCode = text => text.toUpperCase().replace(/[^0-9A-Z]/g, '').slice(0, longest);
const inGroups = code => (code.match(new RegExp(`.{1,${group}}`, 'g')) ?? []).join('-');

// Two play at this screen; or friends meet in a room that one of their devices opens.
exports.default = class Together extends TipsWindow {
  texts = {
    'Panel/Title': 'lobby.together', 'Panel/Ask/Where': 'together.where', 'Panel/Ask/Mode': 'together.mode',
    'Panel/Ask/Return': 'together.again', 'Panel/Ask/Enter': 'together.enter', 'Panel/Keys/Field/Hint': 'together.hint', 'Panel/Keys/Paste': 'together.paste', 'Panel/Keys/Join': 'together.join',
    Back: 'together.back',
  };
  clicks = {
    'Panel/Ask/Where/Choice': 'nextPlace', 'Panel/Ask/Mode/Choice': 'nextMode', 'Panel/Ask/Return': 'comeBack', 'Panel/Ask/Open': 'begin',
    'Panel/Ask/Enter': 'enterCode',
    'Panel/Keys/Paste': 'paste', 'Panel/Keys/Join': 'join', Back: 'leave',
  };
  isAsking = false;  // the host for a seat
  code = '';

  setup() {
    super.setup();
    this.field = this.find('Panel/Keys/Field').GetComponent(CS.InputField);
    this.field.onValueChanged.add(text => this.type(text));
    onEnter(this, () => { if (this.view === 'Keys') this.join(); });
    this.places = Array.from({length: longest}, (_, place) => this.find(`Panel/Keys/Field/Code/Sign${place}`));
    this.places.forEach((sign, place) => sign.GetComponent(CS.Button).onClick.add(() => this.choosePlace(place)));
    labelKeys(this.find('Panel/Keys/Signs'), signs, sign => this.press(sign));
  }

  open() {
    this.isAsking = this.isLeft = this.mayComeBack = false;
    this.write(lounge.friendsCode, longest);
    if (this.isComplete) this.markOld();
    const loss = together.takeLoss();
    this.view = loss ? 'Keys' : 'Ask';
    this.group.m_defaultSelectable = this.find(loss ? 'Panel/Keys/Join' : 'Panel/Ask/Open').GetComponent(CS.Button);
    super.open();
    this.refuse(loss);
    this.lookForFriends();
  }

  close() { this.isLeft = true; }

  // Whoever was cut off from them finds the way back lit.
  async lookForFriends() {
    if (!lounge.friendsCode || !await lounge.isOpen(lounge.friendsCode) || this.isLeft) return;
    this.mayComeBack = true;
    this.showTexts();
    if (this.view !== 'Ask') return;
    this.group.m_defaultSelectable = this.find('Panel/Ask/Return').GetComponent(CS.Button);
    this.chooseAnew();
  }

  showTexts() {
    const {isHere} = last, mayComeBack = this.mayComeBack && !isHere;
    const openOwn = lounge.hasOwn && !mayComeBack ? 'together.again' : 'together.open';
    this.texts['Panel/Ask/Open'] = isHere ? 'waiting.begin' : openOwn;
    super.showTexts();
    this.setText('Panel/Ask/Where/Choice', translate(isHere ? 'together.here' : 'together.apart'));
    this.setText('Panel/Ask/Mode/Choice', translate(couch.nameOf(last.place)));
    this.find('Panel/Ask/Mode').gameObject.SetActive(isHere);
    this.find('Panel/Ask/Return').gameObject.SetActive(mayComeBack);
    this.lead('Panel/Ask/Open', !mayComeBack);
    this.find('Panel/Ask/Enter').gameObject.SetActive(!isHere);
    for (const view of views) this.find(`Panel/${view}`).gameObject.SetActive(view === this.view);
    linkControls(this.component, this.view !== 'Keys');
  }

  show(view) {
    this.view = view;
    this.showTexts();
    this.showChoice();  // what was chosen is hidden now
  }

  nextPlace() {
    last.isHere = !last.isHere;
    this.showTexts();
  }

  nextMode(step) {
    last.place = after(last.place, couch.places, step);
    this.showTexts();
  }

  begin() {
    if (last.isHere) return couch.ask(last.place);
    if (!together.hasNetwork) return this.tell('Join_NoNetwork');
    if (!lounge.open()) return this.tell('Join_NoRoom');
    this.meet();
  }

  meet() {
    super.leave();
    together.meet();
  }

  tell(text) { this.tips.show(translate(text), 4); }

  // ---- The room of a friend

  enterCode() {
    this.refuse('');
    const isNew = this.isComplete && !this.isOld;
    this.group.m_defaultSelectable = isNew ? this.joinButton : this.field;
    this.show('Keys');
    if (!isNew) this.edit();
  }

  get joinButton() { return this.find('Panel/Keys/Join').GetComponent(CS.Button); }
  get isComplete() { return this.code.length === longest; }

  edit() { typeInto(this.field, this.group); }

  // The next sign goes to the chosen place. One that stands there has to go, if it was pointed at or there is no more room.

  get place() { return plainCode(this.field.text.slice(0, this.field.caretPosition)).length; }

  choosePlace(shown) {
    const {code, place} = this, isBehindGap = !this.isPointedAt && !this.isComplete && shown > place;
    this.edit();
    this.write(code, isBehindGap ? shown - 1 : shown, true);
  }

  write(text, place, isPointedAt = false) {
    this.code = plainCode(text);
    this.isPointedAt = isPointedAt;
    this.isOld = false;
    this.field.text = inGroups(this.code);
    this.field.caretPosition = inGroups(this.code.slice(0, place)).length;
    this.showCode();
  }

  // The first new sign takes the place of all.
  markOld() {
    this.isOld = true;
    this.showCode();
  }

  showCode() {
    const {code, place} = this, signs = [...code];
    this.shownPlace = place;
    if (!this.isPointedAt) signs.splice(place, 0, '');
    this.places.forEach((sign, at) => {
      sign.Find('Label').GetComponent(CS.Label).text = (this.isComplete ? code : signs)[at] ?? '';
      sign.GetComponent(CS.Image).color = this.isOld || at === place ? looks.next : looks.others;
    });
  }

  update(seconds) {
    super.update(seconds);
    if (this.place === this.shownPlace) return;
    this.isOld = false;  // arrows have moved it, to correct a sign
    this.showCode();
  }

  // By a keyboard, or all at once.
  type(text) {
    const shown = inGroups(this.code), caret = this.field.caretPosition;
    if (text === shown) return;
    this.refuse('');  // it was about another code
    if (this.isOld && text.length > shown.length) return this.write(text.slice(caret + shown.length - text.length, caret), longest);
    const before = plainCode(text.slice(0, caret)), rest = plainCode(text.slice(caret));
    const isOneMore = before.length + rest.length === this.code.length + 1, replaces = isOneMore && (this.isPointedAt || this.isComplete);
    this.write(before + (replaces ? rest.slice(1) : rest), before.length, replaces);
  }

  // The last sign leads on, where one thing is always marked. Whoever types stays where he can correct it, and joins by Enter.
  offerToJoin() {
    if (this.isComplete && this.place === longest && this.group.m_needDefaultSelect) this.group.SetCurrentSelectable(this.joinButton, false, false);
  }

  press(sign) {
    const {code, place, isPointedAt} = this, replaces = isPointedAt || this.isComplete;
    this.refuse('');
    if (this.isOld && sign !== erases) return this.write(sign, longest);
    if (sign !== erases) {
      this.write(code.slice(0, place) + sign + code.slice(replaces ? place + 1 : place), place + 1, replaces);
      return this.offerToJoin();
    }
    const last = isPointedAt && place < code.length ? place : Math.max(0, place - 1);
    this.write(code.slice(0, last) + code.slice(last + 1), last);
  }

  paste() {
    this.refuse('');
    this.write(CS.Clipboard.text, longest);
  }

  refuse(reason) { this.setText('Panel/Keys/Refusal', reason && translate(reason)); }

  join() { this.joinBy(this.field.text); }
  comeBack() { this.joinBy(lounge.friendsCode); }

  async joinBy(code) {
    if (this.isAsking) return;
    if (!code) return this.refuse('together.noCode');
    this.isAsking = true;
    this.refuse('together.looking');
    const refusal = await lounge.join(code);
    this.isAsking = false;
    if (refusal) {
      if (this.view !== 'Keys') this.show('Keys');
      this.refuse(refusal);
      this.edit();  // perhaps one sign is wrong
      if (refusal === 'Join_Closed' && !this.field.isFocused) this.markOld();
    } else if (lounge.state.hasPart) together.enter();
    else this.meet();
  }

  leave() {
    if (this.isAsking) return;  // the answer comes within moments
    if (this.view === 'Keys') {
      this.group.m_defaultSelectable = this.find('Panel/Ask/Enter').GetComponent(CS.Button);
      return this.show('Ask');
    }
    super.leave();
  }
};
