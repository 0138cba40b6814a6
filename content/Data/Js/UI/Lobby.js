const {Window} = require('lib/window');

exports.default = class Lobby extends Window {
  texts = {Title: 'title', 'Menu/Fight': 'lobby.fight', 'Menu/Settings': 'lobby.settings', 'Menu/Quit': 'lobby.quit'};
  clicks = {'Menu/Settings': 'settings', 'Menu/Quit': 'quit'};

  settings() { CS.Windows.Open('Settings'); }
  quit() { CS.GameGlobal.Quit(); }
};
