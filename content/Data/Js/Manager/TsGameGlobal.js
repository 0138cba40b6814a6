const flow = require('lib/flow');
const screen = require('lib/screen');
const together = require('lib/together');
const touch = require('lib/touch');

// Lives as long as all managers run: from the start, or a reset, to the next one.
exports.default = class TsGameGlobal {
  awake() {
    CS.ActorScriptMgr.InitJsBind();
    screen.start();
    touch.start();
    flow.start();
    together.start();
    if (CS.Client.PlaysItself) require('autoplay').start();
  }
  onDestroy() {
    flow.stop();
    together.stop();
    CS.ActorScriptMgr.s_ActorJsBridge = null;
  }
};
