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

function placeSides(players) {
  const sides = rankSides(players), ranks = [...sides.values()];
  return new Map([...sides].map(([side, own]) => [side, 1 + ranks.filter(other => other > own).length]));
}

// For one of the players. `victors` tells who has beaten whom, `fate` is the text for who wasn't beaten. Whoever falls with the last
// blow is only heard of after it, so what is told of the fallen is found out where it is shown. Who has won by then has won.
exports.sumUp = (hero, players, victors, seconds, fate) => {
  const own = rankSides(players).get(hero.Faction), first = placeSides(players);
  const findPlaces = () => new Map([...placeSides(players)].map(([side, place]) => [side, first.get(side) === 1 ? 1 : place]));
  const above = players.filter(one => rank(one.hero) > rank(hero)).sort((a, b) => rank(b.hero) - rank(a.hero));
  const tellPlace = () => {
    const places = findPlaces(), place = places.get(hero.Faction), isTie = [...places.values()].filter(other => other === place).length > 1;
    return fill(isTie ? 'arena.tied' : 'arena.place', place, places.size, clock(Math.floor(livedFor(hero) || seconds)));
  };
  const tellFate = () => {
    const beaten = players.filter(one => victors.get(one.hero) === hero).map(({name}) => name);
    if (victors.has(hero)) return fill('arena.beatenBy', nameVictor(victors.get(hero), players));
    if (beaten.length > 0) return fill('arena.beat', list(beaten));
    return hero.PVPExit || above.length === 0 ? translate(fate) : '';
  };
  return {
    isWon: own > standing || first.get(hero.Faction) === 1,
    summary: later(tellPlace),
    record: later(() => [tellFate(), above.length > 0 && fill('arena.first', above[0].name)].filter(Boolean).join('   ')),
  };
};
