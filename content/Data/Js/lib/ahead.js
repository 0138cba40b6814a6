// What is still worth an evening once the fens are lit: a page of the lobby.

const book = require('lib/book');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const practice = require('lib/practice');
const stories = require('lib/stories');
const {newGuards} = require('lib/trials');
const {fill, list, translate} = require('lib/window');

function tellNights() {
  const left = heroes.open().filter(id => heat.hardest(id) < heat.most());
  return left.length > 0 && fill('ahead.nights', list(left.map(id => `<nobr>${fill('ahead.night', translate(`hero.${id}`), heat.hardest(id) + 1)}</nobr>`)), heat.most());
}

function tellTower() {
  if (!stories.areTold) return translate('ahead.story');
  return !heat.isBeaconLit() && fill('ahead.tower', heat.nameNight(heat.hardestTower() + 1));
}

function tellGuards() {
  const left = newGuards();
  return left.length > 0 && fill('ahead.guards', list(left.map(({id}) => translate(`book.${id}`))));
}

function tellBook() {
  const {beaten} = book.read(), {creatures} = book, known = creatures.filter(id => id in beaten);
  return known.length < creatures.length && fill('ahead.book', known.length, creatures.length);
}

// Each hero has a best time of his own.
function tellBosses() {
  const hero = heroes.chosen(), team = [{BaseID: hero}], records = practice.hasWon(team, 'bossRecords') ? 'encoreRecords' : 'bossRecords';
  const best = practice.best({team, records});
  return fill('ahead.bosses', best || translate('ahead.bosses.new'), translate(`hero.${hero}`));
}

module.exports = {
  isOpen: heat.isOpen,
  tell() {
    const rows = [tellTower(), tellNights(), tellGuards(), tellBosses(), tellBook()];
    return `# ${translate('ahead')}\n<size=80%>${rows.filter(Boolean).join('\n')}`;
  },
};
