// Before the fens: someone may have left them before all lamps were lit, and whoever has lit them can turn up the heat.

const fight = require('lib/fight');
const flow = require('lib/flow');
const heat = require('lib/heat');
const runs = require('lib/runs');
const {Window, translate} = require('lib/window');

exports.default = class Run extends Window {
  texts = {'Panel/Title': 'lobby.fens', 'Panel/GoOn': 'run.on', 'Panel/Gain': 'heat.gain', 'Panel/Back': 'settings.back'};
  clicks = {'Panel/GoOn': 'goOn', 'Panel/Anew': 'anew', 'Panel/First': 'first', 'Panel/Second': 'second', 'Panel/Back': 'leave'};
  heats = ['Panel/First', 'Panel/Second'];

  open() {
    this.texts['Panel/Anew'] = runs.saved() ? 'run.anew' : 'run.begin';
    this.find('Panel/GoOn').gameObject.SetActive(Boolean(runs.saved()));
    for (const path of [...this.heats, 'Panel/Gain']) this.find(path).gameObject.SetActive(heat.isOpen());
    super.open();
  }

  showTexts() {
    super.showTexts();
    heat.kinds().forEach((kind, place) => {
      this.setText(this.heats[place], `${translate(`heat.${kind.Id}`)}   ${heat.levelOf(kind)} / ${kind.MaxLevel}`);
    });
  }

  first() { this.raise(0); }
  second() { this.raise(1); }
  raise(place) {
    heat.raise(heat.kinds()[place]);
    this.showTexts();
  }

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
