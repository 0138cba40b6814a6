// Something in a run asks for a choice, and the fight waits.

const fight = require('lib/fight');
const {Interruption, fill, translate} = require('lib/window');

exports.default = class Choice extends Interruption {
  clicks = {'Panel/First': 'first', 'Panel/Second': 'second', 'Panel/Third': 'third'};
  rows = ['Panel/First', 'Panel/Second', 'Panel/Third'];

  open() {
    this.asked = fight.mode.asked;
    this.rows.forEach((row, place) => {
      const choice = this.asked.choices[place];
      this.find(row).gameObject.SetActive(Boolean(choice));
      this.find(row).GetComponent(CS.Button).interactable = Boolean(choice?.isOpen);
    });
    super.open();
    fight.hold(true);
  }

  close() { fight.hold(false); }

  showTexts() {
    super.showTexts();
    this.setText('Panel/Title', translate(this.asked.text));
    this.asked.choices.forEach(({text, values = [], terms}, place) => {
      const told = fill(text, ...values);
      this.setText(this.rows[place], terms ? `${told}   <size=70%>${terms}</size>` : told);
    });
  }

  first() { this.choose(0); }
  second() { this.choose(1); }
  third() { this.choose(2); }

  choose(place) {
    this.asked.choices[place].choose();
    this.leave();
  }
};
