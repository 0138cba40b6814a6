// The team dungeon names its own script where it is tried out; what it does stands in its mode.
module.exports = require('GamePlay/Battle/BattleJs');
