const flow = require('lib/flow');
const {Window} = require('lib/window');

exports.default = class Lobby extends Window {
  texts = {Title: 'title', 'Menu/Fight': 'lobby.fight', 'Menu/Settings': 'lobby.settings', 'Menu/Quit': 'lobby.quit'};
  clicks = {'Menu/Fight': 'fight', 'Menu/Settings': 'settings', 'Menu/Quit': 'quit'};

  fight() { flow.enter('SceneFight'); }
  settings() { CS.Moxa.UI.UIManager.Instance.AcquireWindow('Settings'); }
  quit() { CS.GameGlobal.Quit(); }
};
