const {erases, labelKeys, onEnter, typeInto} = require('lib/keyboard');
const together = require('lib/together');
const {Window, linkControls, plain, shorten} = require('lib/window');

const signs = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ-\'␣';
const longest = 12;  // letters, or half as many Chinese ones: it stands above a head
const isFirst = /(^|[ '-])$/;  // the letter behind is large

// What the player's friends read
exports.default = class Name extends Window {
  texts = {'Panel/Title': 'name.title', 'Panel/Field/Hint': 'name.hint', 'Panel/Done': 'dialog.ok', Back: 'together.back'};
  clicks = {'Panel/Done': 'take', Back: 'back'};
  isMenu = false;

  setup() {
    super.setup();
    this.field = this.find('Panel/Field').GetComponent(CS.InputField);
    this.field.onValueChanged.add(text => this.show(text));
    onEnter(this, () => this.take());
    labelKeys(this.find('Panel/Signs'), signs, sign => this.press(sign));
    linkControls(this.component, false);
  }

  open() {
    this.isLeft = false;
    this.field.text = together.name;
    this.group.m_defaultSelectable = this.find('Panel/Signs/Sign0').GetComponent(CS.Button);
    super.open();
    typeInto(this.field, this.group);
  }

  close() { this.isLeft = true; }

  show(text) {
    this.field.text = shorten(text, longest);
    this.setText('Panel/Field/Text', plain(this.field.text));
  }

  press(sign) {
    const {text} = this.field, letter = isFirst.test(text) ? sign : sign.toLowerCase();
    this.field.text = sign === erases ? [...text].slice(0, -1).join('') : text + (sign === '␣' ? ' ' : letter);
  }

  take() {
    together.takeName(this.field.text.trim());
    this.leave();
  }

  // Whoever wants none isn't asked again.
  back() {
    if (!together.name) together.takeName('');
    this.leave();
  }
};
