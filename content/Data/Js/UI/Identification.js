const {TipsWindow} = require('lib/tips_window');

exports.default = class Identification extends TipsWindow {
  texts = {
    'Panel/Title': 'identification.title', 'Panel/Reason': 'identification.reason', 'Panel/Name': 'identification.name',
    'Panel/Number': 'identification.number', 'Panel/Identify': 'identification.send', Back: 'settings.back',
  };
};
