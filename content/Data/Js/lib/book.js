// The lamplighter's book: whom he has beaten, which oils he has found, and how his last fights went.

const saves = require('lib/saves');

// In the order of their pages
const creatures = [900001, 900012, 900011, 900006, 900015, 900016, 900017, 900002, 900013, 900005, 900018, 900014, 900019, 900020, 900010, 900008, 900021, 900023, 900022, 353201];
const kept = 10;  // fights, as many as the chart has columns

let beaten = new Map();  // in the fight that runs, by id

const read = () => saves.active().get('book', {beaten: {}, fights: [], oils: {}});

function write(wounds) {
  const {beaten: all, fights, oils} = read();
  for (const [id, count] of beaten) all[id] = (all[id] ?? 0) + count;
  const sum = [...beaten.values()].reduce((a, b) => a + b);
  saves.active().set('book', {beaten: all, fights: [...fights, {beaten: sum, wounds}].slice(-kept), oils});
}

// Films tell of creatures before they are fought.
function meet(id) {
  const book = read();
  if (id in book.beaten) return;
  book.beaten[id] = 0;
  saves.active().set('book', book);
}

// An oil is news until its page is read.
const found = {news: 1, read: 2};
function note(id, state) {
  const book = read();
  if (book.oils[id] >= state) return;
  book.oils[id] = state;
  saves.active().set('book', book);
}

// What it hears of battles.
const hear = {
  init() { beaten = new Map(); },
  die({IsMonster, BaseID}) {
    if (IsMonster) beaten.set(BaseID, (beaten.get(BaseID) ?? 0) + 1);
  },
  exit() {
    if (beaten.size === 0) return;
    const attributes = require('lib/fight').mode.hero?.Attr, number = CS.BattleUtils.GetFloatForTS;  // in teams nobody, once one has fallen
    write(attributes ? 1 - number(attributes.HP) / number(attributes.MaxHp) : 1);
  },
};

module.exports = {
  creatures, read, kept, meet, hear,
  find(id) { note(id, found.news); },
  isNews: id => read().oils[id] === found.news,
  study(id) { if (module.exports.isNews(id)) note(id, found.read); },
};
