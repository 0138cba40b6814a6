// The active save slot, kept at the services too, so that another device can go on with it.
//
// Each stored save has a number, one more than that of the save it goes back to. So both sides can tell whether the
// other has moved on meanwhile; then the player decides.

const base64 = require('lib/base64');
const dialog = require('lib/dialog');
const {player} = require('lib/files');
const saves = require('lib/saves');
const services = require('lib/services');
const {translate} = require('lib/window');

const slot = () => CS.ConfigDataManager.GetActiveArchiveSlot();
const md5 = text => CS.GameUtility.GetMD5(text);
const local = () => JSON.stringify(saves.active().refresh().values);

// What this device had in common with the services last.
const shared = () => player().get(`CloudSave${slot()}`, {number: 0, md5: ''});
const remember = (number, text) => player().set(`CloudSave${slot()}`, {number, md5: md5(text)});

const agree = key => dialog.ask(translate(key), translate('dialog.no'), true);  // one of the two saves is lost

function numberIn(data) {
  try {
    return JSON.parse(base64.decode(data)).number;
  } catch {
    return undefined;  // damaged
  }
}

// Nothing when none is stored.
async function summary() {
  const notFound = 404;
  try {
    const {clientSaveFileSummary: {md5: sum, data}} = await services.post('GetClientSaveFileSummary', {slot: slot()});
    return {md5: sum, number: numberIn(data)};
  } catch (error) {
    if (error.status === notFound) return undefined;
    throw error;
  }
}

// Each tells the key of what came of it.
async function upload() {
  const stored = await summary(), text = local();
  if (stored && stored.number !== shared().number && !await agree('cloud.replaceStored')) return 'cloud.kept';
  const number = (stored?.number ?? 0) + 1;
  await services.post('UploadClientSaveFile', {
    slot: slot(),
    clientSaveFile: {name: `${slot()}`, data: base64.encode(text)},
    clientSaveFileSummary: {slot: slot(), md5: md5(text), data: base64.encode(JSON.stringify({number}))},
  });
  remember(number, text);
  return 'cloud.stored';
}

async function download() {
  const stored = await summary();
  if (!stored) return 'cloud.none';
  const {clientSaveFile} = await services.post('DownloadClientSaveFile', {slot: slot()});
  const text = base64.decode(clientSaveFile.data);
  if (md5(text) !== stored.md5) return 'cloud.damaged';
  const isNewerHere = local() !== '{}' && (md5(local()) !== shared().md5 || stored.number < shared().number);
  if (isNewerHere && md5(local()) !== stored.md5 && !await agree('cloud.replaceLocal')) return 'cloud.kept';
  const file = saves.active();
  file.values = JSON.parse(text);
  file.save();
  remember(stored.number ?? 0, text);
  return 'cloud.fetched';
}

module.exports = {upload, download};
