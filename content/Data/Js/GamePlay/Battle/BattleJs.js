// The script of every battle. What the battle is for decides who hears of it: the lobby's stage is only a
// place to walk around in.

const modes = {
  SceneLobby: 'GamePlay/Battle/LobbyMode', SceneFight: 'GamePlay/Battle/FightMode', ScenePvpBoss: 'GamePlay/Battle/BossRushMode',
};

const callbacks = {
  JsBattleInit: 'init', JsBattleExit: 'exit', JsBattleExitStage: 'leaveStage', JsBattleEnterStage: 'enterStage',
  JsBattlePlayerSpawn: 'spawn', JsBattleTickFrame: 'tick', JsBattleSecond: 'second', JsBattleTimeOut: 'timeOut',
  JsPlayerDie: 'die', JsBattleWin: 'win', JsBattleJumpTo: 'jumpTo', JsPlayerInteract: 'interact',
};

class BattleJs {
  constructor() {
    const {IsWorld, UseDynamicMap} = CS.BattleBase.Cur.BattleContextBase;
    this.mode = instantiate(IsWorld ? 'GamePlay/Battle/FensMode' : UseDynamicMap ? 'GamePlay/Battle/StairwellMode' : modes[CS.Scene.Active().name]);
  }
}

module.exports = {
  default: BattleJs,
  BindFuncs({mode}, native) {
    mode.battle = native.Owner;
    for (const [callback, method] of Object.entries(callbacks)) {
      native[callback] = (...args) => mode[method]?.(...args);
    }
  },
};
