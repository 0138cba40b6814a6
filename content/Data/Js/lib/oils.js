// Oils for the lamp: between rooms a hero chooses one of a few. The same one again is stronger, and some only come once
// the lamp holds what they grow out of.

const book = require('lib/book');
const {fill: compose, translate} = require('lib/window');

const choices = 3;
const strongest = 3;
const atlas = 'UI/Atlas/IconBless_M/IconBless_M';
const medley = 16;  // the more kinds there are, the stronger it is

// Shares are shown as such; {1} is the second value. What grows shows both.
const tell = value => (value < 1 ? `${Math.round(value * 100)}%` : String(+value.toFixed(1)));
const fill = (text, values, before = values) => text.replace(/\{(\d)\}/g, (all, place) => {
  const [old, now] = [before[place], values[place]].map(tell);
  return old === now ? now : `${old} → ${now}`;
});

const allOf = hero => [...hero?.TriggerMgr.FindTriggersBySource(CS.PlayerTriggerNodeSource.Bless, true) ?? []];
const levelOf = (hero, id) => allOf(hero).find(node => node.BlessID === id)?.Quality ?? 0;

// The first label of an oil names itself, the others are what it leads to.
const leadsTo = (id, label) => CS.Xlsx.BlessConf.Get(id).Labels.indexOf(label) > 0;
const isOpen = (hero, id) => CS.Xlsx.BlessConf.Get(id).PreLabels.every(label => allOf(hero).some(({BlessID}) => leadsTo(BlessID, label)));
// One of each list must be there.
const needs = id => CS.Xlsx.BlessConf.Get(id).PreLabels.map(label => CS.Xlsx.BlessConf.All.filter(({Id}) => leadsTo(Id, label)).map(({Id}) => Id));

// Relatives of what is there come more often, and most of all what grows out of it.
function weigh(hero, id) {
  const {Faction, PreLabels} = CS.Xlsx.BlessConf.Get(id);
  const relatives = allOf(hero).filter(({BlessID}) => CS.Xlsx.BlessConf.Get(BlessID).Faction === Faction).length;
  return 2 + 2 * Math.min(relatives, 3) + 3 * PreLabels.length;
}

// The battle's own chance decides, so that a run repeats with its seed.
function pick(left) {
  let rest = CS.BattleUtils.RandomRangeInt(0, left.reduce((sum, {weight}) => sum + weight, 0));
  return left.splice(left.findIndex(({weight}) => (rest -= weight) < 0), 1)[0];
}

// What a hero was offered, as ids between commas. It stays with him, since others at the same fight draw the same.
const offersOf = hero => hero.ExtParams.GetS('oils').split(' ').filter(Boolean);
const recall = (hero, offers = []) => hero.ExtParams.Set('oils', offers.join(' '));

// Of those that are known, if not all are. Never the same ones together again, while there are others.
function offer(hero, known) {
  const left = CS.Xlsx.BlessConf.All.filter(({Id}) => known?.includes(Id) ?? true)
    .map(({Id}) => ({id: Id, level: levelOf(hero, Id) + 1, weight: weigh(hero, Id)}))
    .filter(({id, level}) => level <= strongest && isOpen(hero, id));
  const offered = [], past = offersOf(hero), name = () => offered.map(({id}) => id).sort().join();
  while (left.length > 0 && offered.length < choices) offered.push(pick(left));
  while (left.length > 0 && past.includes(name())) offered.splice(-1, 1, pick(left));
  recall(hero, [...past, name()]);
  return offered.map(({id, level}) => CS.Xlsx.BlessQualityConf.Get(id, level));
}

function add(hero, oil) {
  const node = CS.PlayerTriggerMgr.NewTriggerNode(oil.TriggerId, oil.TriggerLv);
  Object.assign(node, {Source: CS.PlayerTriggerNodeSource.Bless, BlessID: oil.Id, Quality: oil.Quality, DisplayQuality: oil.DisplayQuality});
  hero.TriggerMgr.AddTriggerNode(node);
  mix(hero, node, oil);
}

// Whoever finds it will read of it in the book.
function pour(hero, oil) {
  add(hero, oil);
  book.find(oil.Id);
}

// What has come into the lamp counts among the others there.
function mix(hero, node, oil) {
  Object.assign(node, {Serie: CS.Xlsx.BlessConf.Get(oil.Id).Faction, Icon: icon(oil)});
  const mixed = allOf(hero).find(({BlessID}) => BlessID === medley);
  if (mixed) CS.BattleUtilsJs.tr4302_AddDamageByBlessSerieCount(hero, mixed);
}

const detail = oil => CS.Xlsx.PlayerBattleTriggerDetail.Get(oil.TriggerId, oil.TriggerLv);
const icon = oil => detail(oil).Name;
const draw = (image, oil) => { image.sprite = CS.Moxa.Asset.AssetManagerBase.Instance.LoadSubAsset(atlas, icon(oil), image, null); };

// `before` is what the lamp holds of it, if any.
const describe = (oil, before = oil) => ({
  name: translate(`oils.${oil.Id}`),
  level: fill(translate('oils.level'), [oil.Quality], [before.Quality]),
  text: fill(translate(`oils.${oil.Id}.text`), [...detail(oil).Value], [...detail(before).Value]),
});
// Of one that nobody has chosen
function tellGain(oil) {
  const {name, level, text} = describe(oil);
  return compose('event.poured', name, level, text);
}
const before = ({Id, Quality}) => (Quality > 1 ? CS.Xlsx.BlessQualityConf.Get(Id, Quality - 1) : undefined);

const pack = hero => allOf(hero).map(({BlessID, Quality}) => CS.Xlsx.BlessQualityConf.Get(BlessID, Quality));

const levelsOf = some => some.reduce((sum, {Quality}) => sum + Quality, 0);

module.exports = {levelOf, levelsOf, isOpen, needs, offer, offersOf, recall, add, pour, mix, pack, draw, describe, tellGain, before};
