const book = require('lib/book');
const care = require('GamePlay/Battle/care');
const couch = require('lib/couch');
const foes = require('lib/foes');
const lastBlow = require('lib/last_blow');
const sounds = require('lib/sounds');

// The script of every battle. What the battle is for decides who hears of it: the lobby's stage is only a
// place to walk around in.

const modes = {
  SceneLobby: 'LobbyMode', SceneWait: 'WaitMode', ScenePvpBoss: 'BossRushMode', ScenePvpBreed: 'TeamFensMode', ScenePvp: 'ArenaMode',
};

const floors = {landing: 'WaterlineMode', guardroom: 'GuardroomMode', lantern: 'LanternMode', cellar: 'CellarMode'};  // with rules of their own

const callbacks = {
  JsBattleInit: 'init', JsBattleExit: 'exit', JsBattleExitStage: 'leaveStage', JsBattleEnterStage: 'enterStage',
  JsBattlePlayerSpawn: 'spawn', JsBattleTickFrame: 'tick', JsBattleSecond: 'second', JsBattleTimeOut: 'timeOut',
  JsPlayerDie: 'die', JsBattleWin: 'win', JsBattleJumpTo: 'jumpTo', JsPlayerInteract: 'interact',
  JsFrameSyncRecv: 'receive',
};

class BattleJs {
  constructor() {
    const scene = CS.Scene.Active().name, {IsWorld, UseDynamicMap} = CS.BattleBase.Cur.BattleContextBase;
    const fight = IsWorld ? 'FensMode' : UseDynamicMap ? 'StairwellMode' : floors[require('lib/fight').place] ?? 'FightMode';
    const kind = scene === 'SceneFight' ? couch.mode ?? fight : modes[scene];
    this.mode = instantiate(`GamePlay/Battle/${kind}`);
  }
}

// Without a stage there is nothing to go on with.
function enterStage(mode, args) {
  try {
    return mode.enterStage?.(...args);
  } catch (error) {
    require('lib/flow').giveUp(CS.Scene.Active().name, error);
    throw error;
  }
}

module.exports = {
  default: BattleJs,
  BindFuncs({mode}, native) {
    mode.battle = native.Owner;
    for (const [callback, method] of Object.entries(callbacks)) {
      native[callback] = (...args) => {
        for (const {hear} of [book, foes, sounds, lastBlow]) hear[method]?.(...args);
        const answer = method === 'enterStage' ? enterStage(mode, args) : mode[method]?.(...args);
        care[method]?.(mode, ...args);
        return answer;
      };
    }
  },
};
