// Someone has left the fens before all lamps were lit.

const fight = require('lib/fight');
const flow = require('lib/flow');
const runs = require('lib/runs');
const {Window} = require('lib/window');

exports.default = class Run extends Window {
  texts = {'Panel/Title': 'lobby.fens', 'Panel/GoOn': 'run.on', 'Panel/Anew': 'run.anew', 'Panel/Back': 'settings.back'};
  clicks = {'Panel/GoOn': 'goOn', 'Panel/Anew': 'anew', 'Panel/Back': 'leave'};

  goOn() {
    fight.goOnWith(runs.saved());
    flow.enter('SceneFight');
  }

  anew() {
    runs.forget();
    fight.place = 'fens';
    flow.enter('SceneFight');
  }

  back() { this.leave(); }
};
