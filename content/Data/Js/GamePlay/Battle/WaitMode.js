const heroes = require('lib/heroes');
const team = require('lib/team');

// In the room where players wait for a fight, each shows the hero that it chose.
exports.default = class WaitMode {
  init() { CS.PvpWaitLogic.Instance.InitConnectInfo(team.name, heroes.chosen(), [], 0, 0, 0); }
};
