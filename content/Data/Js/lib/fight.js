// The fight that runs.

let mode;

module.exports = {
  get mode() { return mode; },

  begin(battle) { mode = battle.BattleJs.BindingObject.mode; },

  start() {
    const context = new CS.BattleContextBase();
    context.RandSeed = 1 + Math.floor(Math.random() * 1e6);
    const battle = CS.SceneFight.Instance.CreateBattleBase(context);
    module.exports.begin(battle);
    battle.EnterStage(context, null);
  },
};
