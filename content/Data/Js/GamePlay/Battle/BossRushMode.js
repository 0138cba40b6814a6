const TeamMode = require('GamePlay/Battle/TeamMode').default;

exports.default = class BossRushMode extends TeamMode {
  restore = {code: CS.FightExDataType.TsBossReconRestoreRooms, type: 'FightExDataBossRushReconRestore', field: 'room_index'};

  get rules() { return CS.PvpBossLogic.Instance; }
};
