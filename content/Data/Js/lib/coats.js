// The heroes' coats. Some are the prize for a hard night.

const heat = require('lib/heat');
const heroes = require('lib/heroes');

const prizes = {'06': 2, '07': 4};  // for the night that this hero has to win

const nightOf = skin => prizes[skin] ?? 0;
const isOwn = (hero, skin) => heroes.isOpen(hero) && heat.hardest(hero) >= nightOf(skin);
const wonBetween = (hero, before, now) => heroes.skins(hero).filter(skin => nightOf(skin) > before && nightOf(skin) <= now);

module.exports = {nightOf, isOwn, wonBetween};
