// What something in a run asks the player, as the window "Choice" shows it. There is one at a time.

const events = require('lib/events');
const fight = require('lib/fight');
const {showTip} = require('lib/tips');

const {UIManager} = CS.Moxa.UI;

let asked, isWithdrawn;

const show = ({choices, ...question}) => { asked = {...question, choices: events.sort(choices)}; };

module.exports = {
  get asked() { return asked; },
  get isWithdrawn() { return isWithdrawn; },
  // What he has been asked about, while he still may answer
  get about() { return UIManager.Instance.FindWindow('Choice') && !isWithdrawn ? asked.about : undefined; },

  ask(question) {
    show(question);
    isWithdrawn = false;
    fight.hold(true);
    UIManager.Instance.AcquireWindow('Choice');
  },

  // While he reads, something of it has changed.
  change: show,

  // It can't be answered any more.
  withdraw(why) {
    isWithdrawn = true;
    showTip(why, 5);
  },
};
