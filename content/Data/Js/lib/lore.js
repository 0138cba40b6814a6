// What is told of a run through the fens when it is over, and what of it stays: whoever comes back knows one oil more.

const book = require('lib/book');
const oils = require('lib/oils');
const saves = require('lib/saves');
const {fill, later, list, translate} = require('lib/window');

const rare = 12;  // oils, the last of the table, that nobody finds at first

const read = () => saves.active().get('lore', {learned: 0, lamps: 0});
const split = () => {
  const all = CS.Xlsx.BlessConf.All.map(({Id}) => Id), count = all.length - rare + read().learned;
  return {known: all.slice(0, count), next: all[count]};
};

// What a line doesn't break
const whole = names => list(names.map(name => `<nobr>${name}</nobr>`));

function tellOils(hero) {
  const had = oils.pack(hero).map(({Id, Quality}) => `${translate(`oils.${Id}`)} ${Quality}`);
  return had.length > 0 ? fill('lore.oils', whole(had)) : translate('lore.noOils');
}

// Whoever has lit no lamp has learned nothing, and nobody learns twice from a run. Friends on several devices find all oils from the
// beginning.
function learn({wave, isShared, hasLearned}) {
  const {learned, lamps} = read(), {next} = split();
  if (wave === 0 || hasLearned) return [];
  saves.active().set('lore', {learned: learned + (next ? 1 : 0), lamps: Math.max(lamps, wave)});
  return [
    next && later(() => fill(isShared ? 'lore.learned.alone' : 'lore.learned', translate(`oils.${next}`))),
    wave > lamps && lamps > 0 && later(() => fill('lore.record', wave)),
  ];
}

exports.known = () => split().known;

// Lines about a run that has just ended. `beaten` are the kinds of foes that have fallen in it.
exports.tell = mode => {
  const before = book.read().beaten, met = [...mode.beaten].filter(id => !before[id]);
  return [
    later(() => tellOils(mode.hero)),
    met.length > 0 && later(() => fill('lore.met', whole(met.map(id => translate(`book.${id}`))))),
    ...learn(mode),
  ].filter(Boolean);
};
