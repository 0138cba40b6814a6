const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const told = new Set();

module.exports = {
  // Tells what it is about to do, to those who haven't met it yet.
  Forewarn(actor, {text}) {
    if (told.has(text)) return;
    told.add(text);
    showTip(translate(text));
  },
};
