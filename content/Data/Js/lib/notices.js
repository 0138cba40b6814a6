// What the player has to know at once, such as that nothing can be saved. In a fight a line of it is enough; the lobby tells
// the rest.

const dialog = require('lib/dialog');
const {showTip} = require('lib/tips');
const {fill, translate} = require('lib/window');

const {RecordFile} = CS.Moxa.Asset;

const passing = ['full', 'locked'];  // troubles after which one can try again

let waiting = [];
let hasToldOfVersion = false;

const asked = new Set();  // by their first lines
const headline = text => text.split('\n')[0];

// The names of files are long.
const word = (key, detail) => fill(key, `<size=22>${detail}</size>`);

async function ask({text, again}) {
  const isYes = await dialog.ask(text, again && translate('dialog.no'));
  if (again) asked.delete(headline(text));
  if (isYes) again?.();
}

// What can be tried again is asked once at a time.
function tell(text, again) {
  if (again && asked.has(headline(text))) return;
  if (again) asked.add(headline(text));
  waiting.push({text, again});
  if (CS.Scene.Active().name === 'SceneLobby') return tellAll();
  showTip(headline(text), 6);
}

function tellAll() {
  const notices = waiting;
  waiting = [];
  notices.forEach(ask);
}

function tellOfFiles() {
  for (const {what, path} of RecordFile.TakeTroubles()) {
    tell(word(`files.${what}`, path), passing.includes(what) ? RecordFile.TryAgain : undefined);
  }
}

// Settings whose version isn't this one's begin anew.
function tellOfVersion() {
  const {GameSettings} = CS.SettingsManager.Instance;
  const isOther = [...GameSettings.IncompatibleSettingsList].length > 0 || CS.GameInputManager.Instance.IsSettingsIncompatible();
  if (!isOther || hasToldOfVersion) return;
  hasToldOfVersion = true;
  tell(word('files.version', GameSettings.FilePath.replace(/[^/]*$/, '*.old')));
}

module.exports = {
  tell,
  word,
  // In the lobby
  rest() {
    RecordFile.TryAgain();
    tellOfVersion();
    tellAll();
  },
  start() {
    RecordFile.Troubled.add(tellOfFiles);
    tellOfFiles();
  },
  stop() { RecordFile.Troubled.remove(tellOfFiles); },
};
