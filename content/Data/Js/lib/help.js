// What the player can do in a window. The table tells how many paragraphs there are about each.

const {translate} = require('lib/window');

const {UIManager} = CS.Moxa.UI;

const paragraphs = (key, count) => Array.from({length: count}, (_, i) => translate(`${key}${i + 1}`));

let about;

module.exports = {
  show(window) {
    about = CS.Xlsx.UiHelpConfig.Get(window);
    if (about) UIManager.Instance.AcquireWindow('Help');
  },
  text() {
    const {Window, IntroNum, RuleNum} = about ?? CS.Xlsx.UiHelpConfig.Get('Lobby');
    const rules = paragraphs(`help.${Window}.rule`, RuleNum).map(rule => `* ${rule}`).join('\n');
    return [...paragraphs(`help.${Window}.intro`, IntroNum), rules].join('\n\n');
  },
};
