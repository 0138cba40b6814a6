const flow = require('lib/flow');
const {Window} = require('lib/window');

exports.default = class Lobby extends Window {
  texts = {Title: 'title', 'Menu/Fight': 'lobby.fight', 'Menu/Settings': 'lobby.settings', 'Menu/Quit': 'lobby.quit'};
  clicks = {'Menu/Fight': 'fight', 'Menu/Settings': 'settings', 'Menu/Quit': 'quit'};

  sound = 'sfx_window_lobby';

  fight() { flow.enter('SceneFight'); }
  settings() { CS.Windows.Open('Settings'); }
  quit() { CS.GameGlobal.Quit(); }
};
