// The way from scene to scene.

const updates = require('lib/updates');
const {translate} = require('lib/window');

const {AssetManagerBase} = CS.Moxa.Asset;
const {SceneManager} = CS.Moxa.Scene;

// Cue and block
const music = {SceneLogin: ['bgm_lobby', ''], SceneLobby: ['bgm_lobby', ''], ScenePlot: ['bgm_lobby', ''], SceneFight: ['bgm_fight', 'calm']};

let next;  // the scene that is on its way

function enter(scene, resetsAll = false) {
  if (scene === next) return;  // a second tap
  next = scene;
  SceneManager.LoadScene(scene, resetsAll, null);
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
  if (actions[name]) actions[name]();
}

module.exports = {
  enter,
  start() { SceneManager.PostSceneLoad.add(onSceneLoaded); },
  stop() { SceneManager.PostSceneLoad.remove(onSceneLoaded); },
};
