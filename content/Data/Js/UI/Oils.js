const fight = require('lib/fight');
const oils = require('lib/oils');
const {Interruption} = require('lib/window');

exports.default = class Oils extends Interruption {
  texts = {'Panel/Title': 'oils.title', 'Panel/Tree': 'tree.open'};
  clicks = {'Panel/First': 'first', 'Panel/Second': 'second', 'Panel/Third': 'third', 'Panel/Tree': 'tree'};
  rows = ['Panel/First', 'Panel/Second', 'Panel/Third'];

  open() {
    this.offered = fight.mode.oils;
    this.rows.forEach((row, place) => this.find(row).gameObject.SetActive(place < this.offered.length));
    super.open();
    fight.hold(true);
  }

  close() { fight.hold(false); }

  showTexts() {
    super.showTexts();
    this.offered.forEach((oil, place) => {
      const row = this.rows[place], {name, level, text} = oils.describe(oil);
      this.setText(`${row}/Name`, name);
      this.setText(`${row}/Level`, level);
      this.setText(`${row}/Text`, text);
      oils.draw(this.find(`${row}/Icon`).GetComponent(CS.Image), oil);
    });
  }

  first() { this.choose(0); }
  second() { this.choose(1); }
  third() { this.choose(2); }

  tree() { CS.Moxa.UI.UIManager.Instance.AcquireWindow('Tree'); }

  choose(place) {
    for (const hero of fight.mode.team) oils.pour(hero, this.offered[place]);
    this.leave();
  }
};
