// The tower with the light that this player has brought back to it.

const heat = require('lib/heat');
const stories = require('lib/stories');

// Its story may end before the fens are lit.
exports.end = () => (heat.isOpen() ? 'plot.end.text' : 'plot.end.tower');

exports.show = window => {
  const lamps = window.find('Backdrop/Picture/Lamps');
  lamps.gameObject.SetActive(stories.areTold);
  lamps.Find('Beam').gameObject.SetActive(heat.isBeaconLit());
};
