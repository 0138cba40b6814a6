// The way from scene to scene.

const notices = require('lib/notices');
const updates = require('lib/updates');
const {translate} = require('lib/window');

const {AssetManagerBase} = CS.Moxa.Asset;
const {SceneManager} = CS.Moxa.Scene;

// Cue and block; each fight begins its own
const music = {SceneLogin: ['bgm_lobby', ''], SceneLobby: ['bgm_lobby', ''], ScenePlot: ['bgm_story', '']};

let next;  // the scene that is on its way

function enter(scene, resetsAll = false) {
  if (scene === next) return;  // a second tap
  next = scene;
  SceneManager.LoadScene(scene, resetsAll, null);
}

// Whatever a scene fails by, the player is back in the lobby and reads why.
function fail(scene, reason) {
  if (scene === 'SceneLobby') return CS.GameGlobal.Fail(`The lobby can't be entered: ${reason}`);
  if (next === 'SceneLobby') return;
  notices.tell(notices.word('scene.failed', reason));
  enter('SceneLobby');
}

// The graphics card learns all that it will draw, so that no fight waits for it. The player is told when that takes long.
const prepare = () => new Promise(done => {
  const label = CS.GameObject.Find('Progress')?.GetComponent(CS.Label);
  AssetManagerBase.Instance.WarmUpAllShader(label, translate('update.prepare'), done);
});

function gather() {
  const clock = CS.LockStepManager.Instance;
  if (clock.IsActive() && !clock.m_gameBegin) CS.Moxa.UI.UIManager.Instance.AcquireWindow('Gathering');
}

// What a scene does by itself.
const actions = {
  async ScenePatch() {
    let isNew = false;
    try {
      isNew = await updates.run();
    } catch (error) {
      console.warn(`The game goes on without updates: ${error.message}`);
    }
    if (isNew) return CS.GameGlobal.Instance.ResetGame();
    await prepare();
    enter('SceneLogin');
  },
  SceneLobby() {
    notices.rest();
    const couch = require('lib/couch');
    if (couch.isOn) couch.end();
    const together = require('lib/together');
    together.prepare();  // who starts with an invitation goes on from here
    together.learnName().catch(error => console.info(error.message));
    together.offerReturn();
  },
  SceneFight() { require('lib/fight').start(); },
  ScenePvpBoss: gather, ScenePvpBreed: gather, ScenePvp: gather,
};

// What keys and buttons do just now.
function showInstructions() {
  const windows = CS.Moxa.UI.UIManager.Instance;
  if (windows && !windows.FindWindow('Instructions')) windows.AcquireWindow('Instructions');
}

function onSceneLoaded(name) {
  console.log(`Scene: ${name}`);
  if (name === next) next = undefined;
  if (music[name]) CS.Moxa.Sonavox.SonavoxAudioManager.Instance?.PlaySoundBgm(...music[name]);
  showInstructions();
  act(name);
}

// What fails in the lobby is done without.
function giveUp(scene, error) {
  console.error(error);
  if (scene !== 'SceneLobby') fail(scene, error.message);
}

async function act(scene) {
  try {
    await actions[scene]?.();
  } catch (error) {
    giveUp(scene, error);
  }
}

module.exports = {
  enter,
  giveUp,
  start() {
    SceneManager.PostSceneLoad.add(onSceneLoaded);
    SceneManager.ChangeFailed.add(fail);
    notices.start();
  },
  stop() {
    SceneManager.PostSceneLoad.remove(onSceneLoaded);
    SceneManager.ChangeFailed.remove(fail);
    notices.stop();
  },
};
