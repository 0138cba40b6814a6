// The fens of a team name their own script where they are tried out; what it does stands in their mode.
module.exports = require('GamePlay/Battle/BattleJs');
