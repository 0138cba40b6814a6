const couch = require('lib/couch');
const lounge = require('lib/lounge');
const {TipsWindow} = require('lib/tips_window');
const together = require('lib/together');
const {after, linkControls, translate} = require('lib/window');

const views = ['Ask', 'Keys'];

const signs = '23456789ABCDEFGHJKMNPQRTUVWXY';  // of which codes are made
const group = 4, longest = 16;

// What was chosen last, also after a fight
const last = {isHere: false, place: 'bosses'};

const plainCode = text => text.toUpperCase().replace(/[^0-9A-Z]/g, '').slice(0, longest);
const inGroups = code => (code.match(new RegExp(`.{1,${group}}`, 'g')) ?? []).join('-');

// Two play at this screen; or friends meet in a room that one of their devices opens.
exports.default = class Together extends TipsWindow {
  texts = {
    'Panel/Title': 'lobby.together', 'Panel/Ask/Where': 'together.where', 'Panel/Ask/Mode': 'together.mode',
    'Panel/Ask/Enter': 'together.enter', 'Panel/Keys/Field/Hint': 'together.hint', 'Panel/Keys/Paste': 'together.paste', 'Panel/Keys/Join': 'together.join',
    Back: 'together.back',
  };
  clicks = {
    'Panel/Ask/Where/Choice': 'nextPlace', 'Panel/Ask/Mode/Choice': 'nextMode', 'Panel/Ask/Open': 'begin', 'Panel/Ask/Enter': 'enterCode',
    'Panel/Keys/Paste': 'paste', 'Panel/Keys/Join': 'join', Back: 'leave',
  };
  isAsking = false;  // the host for a seat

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
    this.isAsking = false;
    this.field.text = lounge.friendsCode;
    const loss = together.takeLoss();
    this.view = loss ? 'Keys' : 'Ask';
    this.group.m_defaultSelectable = loss ? this.find('Panel/Keys/Join').GetComponent(CS.Button) : null;
    super.open();
    this.refuse(loss);
  }

  showTexts() {
    const {isHere} = last;
    this.texts['Panel/Ask/Open'] = isHere ? 'waiting.begin' : 'together.open';
    super.showTexts();
    this.setText('Panel/Ask/Where/Choice', translate(isHere ? 'together.here' : 'together.apart'));
    this.setText('Panel/Ask/Mode/Choice', translate(couch.nameOf(last.place)));
    this.find('Panel/Ask/Mode').gameObject.SetActive(isHere);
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
    this.group.m_defaultSelectable = this.isComplete ? this.joinButton : this.field;
    this.show('Keys');
    if (!this.isComplete) this.edit();
  }

  get joinButton() { return this.find('Panel/Keys/Join').GetComponent(CS.Button); }
  get isComplete() { return plainCode(this.field.text).length === longest; }

  // Whoever has a keyboard types at once.
  edit() {
    if (CS.GameInputManager.Instance.InputSource !== CS.GameInputManager.EInputSource.Keyboard) return;
    this.group.SetCurrentSelectable(this.field, false, false);
    CS.Moxa.UI.UIExtensions.ClickButton(this.field.transform);
  }

  type(text) {
    const code = inGroups(plainCode(text));
    this.refuse('');  // it was about another code
    if (code !== text) {
      const before = plainCode(text.slice(0, this.field.caretPosition));
      this.field.text = code;
      this.field.caretPosition = inGroups(before).length;
    } else if (this.isComplete && this.group.m_needDefaultSelect) {
      this.group.SetCurrentSelectable(this.joinButton, false, false);
    }
  }

  press(sign) {
    const code = plainCode(this.field.text);
    this.field.text = inGroups(sign === '←' ? code.slice(0, -1) : plainCode(code + sign));
  }

  paste() { this.field.text = CS.Clipboard.text.trim(); }

  refuse(reason) { this.setText('Panel/Keys/Refusal', reason && translate(reason)); }

  async join() {
    if (this.isAsking) return;
    const {text} = this.field;
    if (!text) return this.refuse('together.noCode');
    this.isAsking = true;
    this.refuse('together.looking');
    const refusal = await lounge.join(text);
    this.isAsking = false;
    if (refusal) {
      this.refuse(refusal);
      if (refusal === 'Join_WrongCode') this.edit();
    } else if (lounge.state.hasPart) together.enter();
    else this.meet();
  }

  leave() {
    if (this.isAsking) return;  // the answer comes within moments
    if (this.view === 'Keys') return this.show('Ask');
    super.leave();
  }
};
