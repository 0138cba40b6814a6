const {game} = require('lib/files');
const {TipsWindow} = require('lib/tips_window');
const {translate} = require('lib/window');

exports.default = class AccountAuthUI extends TipsWindow {
  texts = {
    'Panel/Title': 'account.signIn', 'Panel/Phone': 'account.phone', 'Panel/Code': 'account.code', 'Panel/Code/GetCode': 'account.getCode',
    'Panel/Agreements': 'account.agreements', 'Panel/Agreements/Terms': 'account.terms', 'Panel/SignIn': 'account.signIn', 'Panel/Guest': 'account.guest',
    'Panel/ChangePhone': 'account.changePhone', Back: 'settings.back',
  };
  clicks = {Back: 'leave'};

  open() {
    super.open();
    this.find('Panel/ChangePhone').gameObject.SetActive(true);
    if (game().get('AccountID')) this.tips.show(translate('account.ended'));  // who signs out has none
  }
};
