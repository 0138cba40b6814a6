const flow = require('lib/flow');

// Lives as long as all managers run: from the start, or a reset, to the next one.
exports.default = class TsGameGlobal {
  awake() { flow.start(); }
  onDestroy() { flow.stop(); }
};
