const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const told = new Set();
const clang = "effect:'hit/clang',audio:'sfx_shell_clang',offsety:1.1,ScriptCDName:'clang',ScriptCD:0.25";  // once for each blow

// Tells what somebody is about to do, to those who haven't met him yet.
function Forewarn(actor, {text, seconds}) {
  if (told.has(text)) return;
  told.add(text);
  showTip(translate(text), seconds);
}

module.exports = {
  Forewarn,

  // Blows ring on what nothing breaks, and the first one tells what helps instead.
  Withstand(actor, params) {
    actor.ScriptMgr.CallWithParams('PlayEffect', clang, null);
    Forewarn(actor, params);
  },
};
