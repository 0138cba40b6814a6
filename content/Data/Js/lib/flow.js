// The way from scene to scene.

const sounds = require('lib/sounds');

const {SceneManager} = CS.Moxa.Scene;

// Where each scene leads by itself.
const next = {ScenePatch: 'SceneLogin'};

const music = {SceneLogin: 'bgm_lobby', SceneLobby: 'bgm_lobby', SceneFight: 'bgm_fight'};

const enter = (scene, resetsAll = false) => SceneManager.LoadScene(scene, resetsAll, null);

function onSceneLoaded(name) {
  console.log(`Scene: ${name}`);
  if (music[name]) sounds.playMusic(music[name]);
  if (next[name]) enter(next[name]);
}

module.exports = {
  enter,
  start() { SceneManager.PostSceneLoad.add(onSceneLoaded); },
  stop() { SceneManager.PostSceneLoad.remove(onSceneLoaded); },
};
