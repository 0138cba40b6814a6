const FightMode = require('GamePlay/Battle/FightMode').default;
const pair = require('GamePlay/Battle/pair');

exports.default = pair(FightMode);
