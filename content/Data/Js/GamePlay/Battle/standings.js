// How a match of the arena has ended.

const {clock} = require('lib/practice');
const {fill, later, list, translate} = require('lib/window');

const livedFor = ({Statistics}) => CS.BattleUtils.GetFloatForTS(Statistics.PvpLiveTime);

const lastMoment = 1e6 - 1, standing = 1e6, free = 2e6;  // longer than any match

// Who got out first is above all, who fell first below.
function rank(hero) {
  if (hero.PVPExit) return free - livedFor(hero);
  return hero.Attr.IsHPZero ? livedFor(hero) || lastMoment : standing;  // a blow counts at once, its time a step later
}

// Each side, one hero or a team, is worth as much as its best.
function rankSides(players) {
  const sides = new Map();
  for (const {hero} of players) sides.set(hero.Faction, Math.max(rank(hero), sides.get(hero.Faction) ?? 0));
  return sides;
}

// A rival, a beast, or nobody where it was the poison
const nameVictor = (victor, players) =>
  victor ? players.find(({hero}) => hero === victor)?.name ?? translate(`book.${victor.BaseID}`) : translate('arena.poison');
exports.nameVictor = nameVictor;

// For one of the players. `victors` tells who has beaten whom, `fate` is the text for who wasn't beaten.
exports.sumUp = (hero, players, victors, seconds, fate) => {
  const sides = rankSides(players), own = sides.get(hero.Faction), place = 1 + [...sides.values()].filter(other => other > own).length;
  const isTied = [...sides.values()].filter(other => other === own).length > 1;
  const above = players.filter(one => rank(one.hero) > rank(hero)).sort((a, b) => rank(b.hero) - rank(a.hero));
  const beaten = players.filter(one => victors.get(one.hero) === hero).map(({name}) => name);
  const victor = victors.get(hero), isBeaten = victors.has(hero), lasted = clock(Math.floor(livedFor(hero) || seconds));
  const tellFate = () => {
    if (isBeaten) return fill('arena.beatenBy', nameVictor(victor, players));
    if (beaten.length > 0) return fill('arena.beat', list(beaten));
    return hero.PVPExit || above.length === 0 ? translate(fate) : '';
  };
  return {
    isWon: own > standing || place === 1,
    summary: later(() => fill(isTied ? 'arena.tied' : 'arena.place', place, sides.size, lasted)),
    record: later(() => [tellFate(), above.length > 0 && fill('arena.first', above[0].name)].filter(Boolean).join('   ')),
  };
};
