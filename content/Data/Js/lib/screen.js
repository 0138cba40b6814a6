// Whether the game fills the screen, as the player wants it.

const {player} = require('lib/files');

const {Screen} = CS;

function setFull(isFull) {
  const {width, height} = Screen.currentResolution;
  Screen.SetResolution(isFull ? width : 1280, isFull ? height : 720, isFull);
  player().set('fullScreen', isFull);
}

module.exports = {
  setFull,
  start() { if (player().get('fullScreen')) setFull(true); },
};
