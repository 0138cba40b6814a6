const {AccountWindow} = require('lib/account_window');

exports.default = class Identification extends AccountWindow {
  texts = {
    'Panel/Title': 'identification.title', 'Panel/Reason': 'identification.reason', 'Panel/Name': 'identification.name',
    'Panel/Number': 'identification.number', 'Panel/Identify': 'identification.send', 'Panel/Back': 'settings.back',
  };
};
