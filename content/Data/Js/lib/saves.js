// The player's save slots, numbered from 1. What the game keeps of a run is in the slot that is active.

const {AssetManagerBase} = CS.Moxa.Asset;
const {DataFile, player} = require('lib/files');

let slot;

const path = number => AssetManagerBase.TryGetAccountWritablePath(`Archive/${number}`);

function active() {
  const number = CS.ConfigDataManager.GetActiveArchiveSlot();
  if (!slot || slot.path !== path(number)) slot = new DataFile(path(number));
  return slot;
}

function choose(number) {
  player().set('ActiveArchive', number);
  return active();
}

// Some values by name. The usual ones take the place of those that are missing, or of another kind: a player may have changed them.
const kindOf = value => (Array.isArray(value) ? 'list' : value === null ? 'nothing' : typeof value);
function read(key, usual) {
  const saved = active().get(key) ?? {};
  return Object.fromEntries(Object.entries(usual).map(([name, value]) => [name, kindOf(saved[name]) === kindOf(value) ? saved[name] : value]));
}

module.exports = {active, choose, read};
