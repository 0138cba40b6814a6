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

module.exports = {active, choose};
