const {ChoiceWindow} = require('lib/choice_window');
const fight = require('lib/fight');
const oils = require('lib/oils');

exports.default = class Oils extends ChoiceWindow {
  texts = {'Panel/Tree': 'tree.open'};
  clicks = {...this.clicks, 'Panel/Tree': 'Tree'};

  open() {
    this.offered = fight.mode.oils;
    this.texts['Panel/Title'] = fight.mode.partner ? 'oils.titleForBoth' : 'oils.title';
    this.rows.forEach((row, place) => this.find(row).gameObject.SetActive(place < this.offered.length));
    super.open();
  }

  showTexts() {
    super.showTexts();
    this.offered.forEach((oil, place) => {
      const row = this.rows[place], {name, level, text} = oils.describe(oil, oils.before(oil));
      this.setText(`${row}/Name`, name);
      this.setText(`${row}/Level`, level);
      this.setText(`${row}/Text`, text);
      oils.draw(this.find(`${row}/Icon`).GetComponent(CS.Image), oil);
    });
  }

  choose(place) {
    fight.mode.pourIn(this.offered[place]);
    this.leave();
  }
};
