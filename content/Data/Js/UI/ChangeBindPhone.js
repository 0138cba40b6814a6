const {TipsWindow} = require('lib/tips_window');

exports.default = class ChangeBindPhone extends TipsWindow {
  texts = {
    'Panel/Title': 'account.changePhone', 'Panel/OldOwner': 'account.oldOwner', 'Panel/NewOwner': 'account.newOwner',
    'Panel/OldName': 'identification.name', 'Panel/OldNumber': 'identification.number', 'Panel/OldPhone': 'account.phone',
    'Panel/NewName': 'identification.name', 'Panel/NewNumber': 'identification.number', 'Panel/NewPhone': 'account.phone',
    'Panel/Code': 'account.code', 'Panel/Code/GetCode': 'account.getCode', Back: 'settings.back',
    'Question/Yes': 'dialog.yes', 'Question/No': 'dialog.no',
  };

  // One step, as the buttons do.
  back() { this.find('Question').gameObject.activeSelf ? this.component.HideDialog() : this.component.OnBackClick(); }
};
