const {ChoiceWindow} = require('lib/choice_window');
const question = require('lib/question');
const {fill, translate} = require('lib/window');

// Something in a run asks what to do.
exports.default = class Choice extends ChoiceWindow {
  open() {
    this.showChoices();
    super.open();
  }

  // While one reads, a friend may have taken some of it, or have taken the hero away.
  update() {
    super.update();
    if (question.isWithdrawn) return this.giveWay();
    if (question.asked === this.asked) return;
    this.showChoices();
    this.showTexts();
  }

  showChoices() {
    this.asked = question.asked;
    this.rows.forEach((row, place) => {
      const choice = this.asked.choices[place];
      this.find(row).gameObject.SetActive(Boolean(choice));
      this.find(row).GetComponent(CS.Button).interactable = Boolean(choice?.isOpen);
    });
  }

  showTexts() {
    super.showTexts();
    const {text: title, note} = this.asked;
    this.setText('Panel/Title', note ? `${translate(title)}\n<size=70%>${translate(note)}</size>` : translate(title));
    this.asked.choices.forEach(({text, values = [], terms}, place) => {
      const told = fill(text, ...values);
      this.setText(this.rows[place], terms ? `${told}   <size=82%>${terms}</size>` : told);
    });
  }

  choose(place) {
    this.asked.choices[place].choose();
    this.leave();
  }
};
