// Brings the content up to date: asks the update service, downloads and installs what is new.

const files = require('lib/files');

const {AssetManagerBase} = CS.Moxa.Asset;

let manager, expected;
let progress = {step: 'download', part: 0};
let isNew;  // at least one archive was installed

// Where this device asks, or else every device of this build. None: there are no updates.
function findHost() {
  const build = JSON.parse(AssetManagerBase.Instance.GetString('Data/ConfigJson/GameConstConfig'));
  return files.game().get('UpdateHost') || build.UpdateHost;
}

// Resolves with the payload of the first of these events.
const next = (...names) => new Promise((resolve, reject) => { expected = {names, resolve, reject}; });

function onEvent(name, payload) {
  if (name === 'Patch/DownloadProgress' || name === 'Patch/UnzipProgress') {
    console.log(`${name} ${payload}`);
    progress = {step: name === 'Patch/UnzipProgress' ? 'install' : 'download', part: Number(payload)};
    isNew ||= progress.step === 'install';
  }
  if (!expected) return;
  const {names, resolve, reject} = expected;
  if (names.includes(name)) resolve({name, payload});
  else if (name === 'Patch/Error' || name === 'Patch/RemoteFetcherFailed') reject(new Error(`${name} ${payload}`));
}

// True when something was installed: then everything has to start anew. Without a service there is nothing new.
async function run() {
  isNew = false;
  try {
    await update();
  } catch (error) {
    if (!isNew) throw error;
    console.warn(`Only a part of the update is installed: ${error.message}`);
  }
  return isNew;
}

async function update() {
  const host = findHost();
  if (!host) return;
  manager.host = host;
  const answer = next('Patch/Message', 'Patch/Info');
  manager.FetchPatchInfo();
  if ((await answer).name === 'Patch/Message') return;
  CS.Moxa.UI.UIManager.Instance.AcquireWindow('Update');
  const downloaded = next('Patch/Downloaded');
  manager.StartDownload();
  await downloaded;
  const unpacked = next('Patch/Unzip');
  manager.StartUnzip();
  await unpacked;
}

module.exports = {
  start(patchManager) {
    manager = patchManager;
    CS.JsManager.Instance.OnCsEvent.add(onEvent);
  },
  stop() {
    const scripts = CS.JsManager.Instance;
    if (scripts) scripts.OnCsEvent.remove(onEvent);
  },
  run,
  progress: () => progress,  // {step: 'download' or 'install', part: how much of it is done, up to 1}
};
