// The fight that runs.

let mode, isWorld = false;

module.exports = {
  get mode() { return mode; },
  set isWorld(value) { isWorld = value; },  // the next one takes place in the fens

  begin(battle) { mode = battle.BattleJs.BindingObject.mode; },

  start() {
    const context = new CS.BattleContextBase();
    context.RandSeed = 1 + Math.floor(Math.random() * 1e6);
    context.IsWorld = isWorld;
    const battle = CS.SceneFight.Instance.CreateBattleBase(context);
    module.exports.begin(battle);
    battle.EnterStage(context, null);
  },
};
