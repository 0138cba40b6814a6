const heroes = require('lib/heroes');

// In the room where players wait for a fight, each shows the hero that it chose.
exports.default = class WaitMode {
  init() { CS.PvpWaitLogic.Instance.InitConnectInfo(CS.PvpDefine.preparedData.playerName, heroes.shared(), [], 0, 0, 0); }
};
