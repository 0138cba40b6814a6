const {TipsWindow} = require('lib/tips_window');

exports.default = class BindPhone extends TipsWindow {
  texts = {
    'Panel/Title': 'account.bind', 'Panel/Phone': 'account.phone', 'Panel/Code': 'account.code', 'Panel/Code/GetCode': 'account.getCode',
    'Panel/Bind': 'account.bind', Back: 'settings.back',
  };
  clicks = {Back: 'leave'};
};
