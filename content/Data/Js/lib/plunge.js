// The lamplighter also strikes downwards. Whoever strikes in the air is told how, until he has done it.

const {player} = require('lib/files');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const lamplighter = 103501;
const patience = 3;  // times in an evening

let told = 0;

module.exports = {
  isOf: ({BaseID}) => BaseID === lamplighter,

  second(hero) {
    if (!module.exports.isOf(hero) || told >= patience || player().get('knowsPlunge')) return;
    const {CurrentActionName: action} = hero.ActionMgr;
    if (action.startsWith('plunge')) return player().set('knowsPlunge', true);
    if (action !== 'lift') return;
    told++;
    showTip(translate('fight.plunge'), 5);
  },
};
