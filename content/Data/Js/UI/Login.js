const flow = require('lib/flow');
const {Window} = require('lib/window');

exports.default = class Login extends Window {
  texts = {Title: 'title', Start: 'login.start'};
  clicks = {Start: 'start'};

  start() { flow.enter('SceneLobby'); }
};
