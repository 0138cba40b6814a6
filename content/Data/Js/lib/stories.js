// What is told on the water: how it begins, and how it ends. The window "Plot" does it part by part.

const flow = require('lib/flow');
const saves = require('lib/saves');

const stories = {
  ferry: {parts: ['showMovie', 'cross', 'talk'], crossing: 1, dialogue: 'Ferry'},
  homeward: {parts: ['cross', 'talk', 'bidFarewell'], crossing: 2, dialogue: 'Homeward', isLast: true},
};

let current = stories.ferry;

module.exports = {
  get current() { return current; },
  get areTold() { return saves.active().get('tower') === 'lit'; },  // to the end
  tell(name) {
    current = stories[name];
    flow.enter('ScenePlot');
  },
};
