// Plays the game as a player would, for a look at it without a display.

const {SceneManager} = CS.Moxa.Scene;

const pause = seconds => new Promise(go => setTimeout(go, seconds * 1000));

const steps = {
  async SceneLobby() {
    await pause(1);
    CS.GameGlobal.Quit();
  },
};

module.exports = {
  start() {
    SceneManager.PostSceneLoad.add(name => {
      if (steps[name]) steps[name]();
    });
  },
};
