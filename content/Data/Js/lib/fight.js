// Begins fights in their scene, and shows how they end.

const {BattleListener, BattleState} = CS;

let mode;

function onStateChange(before, state) {
  if (state === BattleState.End) CS.Windows.Open('Result');
}

function start() {
  const context = new CS.BattleContextBase();
  context.RandSeed = 1 + Math.floor(Math.random() * 1e6);
  const battle = CS.SceneFight.Instance.CreateBattleBase(context);
  mode = battle.BattleJs.BindingObject.mode;
  BattleListener.BattleStateChange.add(onStateChange);
  battle.EnterStage(context, () => mode.start(context));
  CS.Windows.Open('Fight');
}

module.exports = {
  start,
  stop() { BattleListener.BattleStateChange.remove(onStateChange); },
  get mode() { return mode; },
};
