// The room where players wait names its own script; what it does stands in its mode.
module.exports = require('GamePlay/Battle/BattleJs');
