// The way from scene to scene.

const {SceneManager} = CS.Moxa.Scene;

// Where each scene leads by itself.
const next = {ScenePatch: 'SceneLogin', SceneLogin: 'SceneLobby'};

const enter = (scene, resetsAll = false) => SceneManager.LoadScene(scene, resetsAll, null);

function onSceneLoaded(name) {
  console.log(`Scene: ${name}`);
  if (next[name]) enter(next[name]);
}

module.exports = {
  enter,
  start() { SceneManager.PostSceneLoad.add(onSceneLoaded); },
  stop() { SceneManager.PostSceneLoad.remove(onSceneLoaded); },
};
