const dialog = require('lib/dialog');
const {Window, translate} = require('lib/window');

exports.default = class Message extends Window {
  clicks = {'Panel/Yes': 'yes', 'Panel/No': 'no'};

  open() {
    this.group.DefaultSelectable = this.find(dialog.current()?.isLoss ? 'Panel/No' : 'Panel/Yes').GetComponent(CS.Button);
    super.open();
  }

  showTexts() {
    const question = dialog.current();
    if (!question) return;
    this.setText('Panel/Text', question.text);
    this.setText('Panel/Yes', translate(question.no ? 'dialog.yes' : 'dialog.ok'));
    this.setText('Panel/No', question.no ?? '');
    this.find('Panel/No').gameObject.SetActive(Boolean(question.no));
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
