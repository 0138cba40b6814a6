// Oils for the lamp: between rooms a hero chooses one of a few. The same one again is stronger, and some only come once
// the lamp holds what they grow out of.

const {translate} = require('lib/window');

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

// The battle's own chance decides, so that a run repeats with its seed.
function offer(hero) {
  const left = CS.Xlsx.BlessConf.All.map(({Id}) => ({id: Id, level: levelOf(hero, Id) + 1})).filter(({id, level}) => level <= strongest && isOpen(hero, id));
  const offered = [];
  while (left.length > 0 && offered.length < choices) {
    const [{id, level}] = left.splice(CS.BattleUtils.RandomRangeInt(0, left.length), 1);
    offered.push(CS.Xlsx.BlessQualityConf.Get(id, level));
  }
  return offered;
}

function pour(hero, oil) {
  const node = CS.PlayerTriggerMgr.NewTriggerNode(oil.TriggerId, oil.TriggerLv);
  Object.assign(node, {Source: CS.PlayerTriggerNodeSource.Bless, BlessID: oil.Id, Quality: oil.Quality, DisplayQuality: oil.DisplayQuality});
  hero.TriggerMgr.AddTriggerNode(node);
  mix(hero, node, oil);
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
const before = ({Id, Quality}) => (Quality > 1 ? CS.Xlsx.BlessQualityConf.Get(Id, Quality - 1) : undefined);

const pack = hero => allOf(hero).map(({BlessID, Quality}) => CS.Xlsx.BlessQualityConf.Get(BlessID, Quality));

module.exports = {levelOf, isOpen, offer, pour, mix, pack, draw, describe, before};
