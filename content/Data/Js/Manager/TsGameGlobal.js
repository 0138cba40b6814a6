const flow = require('lib/flow');

// Lives as long as all managers run: from the start, or a reset, to the next one.
exports.default = class TsGameGlobal {
  awake() {
    flow.start();
    if (CS.Client.PlaysItself) require('autoplay').start();
  }
  onDestroy() { flow.stop(); }
};
