const FightMode = require('GamePlay/Battle/FightMode').default;
const pair = require('GamePlay/Battle/pair');
const inRounds = require('GamePlay/Battle/rounds');

exports.default = class CouchBossMode extends inRounds(pair(FightMode)) {
  get bosses() { return this.monsters; }
};
