const dialog = require('lib/dialog');
const {Window, translate} = require('lib/window');

const least = 220, others = 240;  // as high the text is, and the rest of the panel

exports.default = class Message extends Window {
  clicks = {'Panel/Yes': 'yes', 'Panel/No': 'no'};

  open() {
    const isLoss = Boolean(dialog.current()?.isLoss);
    this.group.DefaultSelectable = this.find(isLoss ? 'Panel/No' : 'Panel/Yes').GetComponent(CS.Button);
    this.lead('Panel/Yes', !isLoss);
    this.lead('Panel/No', isLoss);
    super.open();
  }

  showTexts() {
    const question = this.shown = dialog.current();
    if (!question) return;
    this.setText('Panel/Text', question.text);
    this.makeRoom();
    this.setText('Panel/Yes', translate(question.no ? 'dialog.yes' : 'dialog.ok'));
    this.setText('Panel/No', question.no ?? '');
    this.find('Panel/No').gameObject.SetActive(Boolean(question.no));
  }

  // Some questions are long.
  makeRoom() {
    const panel = this.find('Panel'), text = panel.Find('Text'), height = Math.max(least, text.GetComponent(CS.Label).preferredHeight);
    text.sizeDelta = new CS.Vector2(text.sizeDelta.x, height);
    panel.sizeDelta = new CS.Vector2(panel.sizeDelta.x, height + others);
  }

  // What closes by itself, as a fight ends below it, agrees to nothing.
  close() {
    if (dialog.current() !== this.shown) return;
    while (dialog.answer(false));
  }

  yes() { this.answer(true); }
  no() { this.answer(false); }
  back() { this.answer(!dialog.current()?.no); }

  answer(isYes) {
    if (!dialog.answer(isYes)) return this.leave();
    this.open();
    this.showChoice();
  }
};
