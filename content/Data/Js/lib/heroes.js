// The heroes: what the tables say about them, who may be played, and who was chosen last.

const {player} = require('lib/files');
const saves = require('lib/saves');
const {fill, list, translate} = require('lib/window');

const first = 103501;

// What opens the others. Each save slot has its own.
const isOpen = {
  [first]: () => true,
  101401: () => saves.active().get('ferry') !== undefined,  // once her story was told
  102901: () => saves.active().get('fens') === 'lit',
  103801: () => saves.active().get('storm') === 'calmed',  // he lives below it
};

// What counts as the most.
const limits = {life: 200, haste: 4, reach: 4, speed: 6, power: 25};

const attribute = (id, type) => CS.Xlsx.BaseActorAttrConf.Get(id).Attr.find(one => one.Type === CS.EAttrType[type])?.Value ?? 0;
const life = id => attribute(id, 'MaxHp');

// How many blows one of his rounds lands in a second.
function haste(id) {
  const blows = CS.Xlsx.SkillActivate.All.filter(({ActorId, Group}) => ActorId === id && Group === CS.PlayerSkillGroup.Attack);
  return blows.length / blows.reduce((sum, {ActdurStrict}) => sum + ActdurStrict, 0);
}

// From 0 to 1, in the order of the chart's directions.
function strengths(id) {
  const {AttackDistance: reach, MoveSpeed: speed} = CS.Xlsx.HeroConfig.Get(id);
  const values = {life: life(id), haste: haste(id), reach, speed, power: attribute(id, 'AtkBase')};
  return Object.keys(limits).map(name => Math.min(1, values[name] / limits[name]));
}

const all = () => CS.Xlsx.HeroConfig.All.map(({Id}) => Id);
const skins = id => CS.Xlsx.HeroConfig.Get(id).Skin;

const open = () => all().filter(id => isOpen[id]?.());

// The player has seen in the lobby who can be played.
const met = () => saves.active().get('met', [first]);
const unmet = () => open().filter(id => !met().includes(id));
function meet(id) {
  if (!met().includes(id)) saves.active().set('met', [...met(), id]);
}
// What each can do
const tellSkill = (id, mark = name => name) => fill('list.colon', mark(translate(`skill.${id}`)), translate(`skill.${id}.text`));
const tell = (news, key = news.length > 1 ? 'heroes.new' : 'hero.new') => (news.length > 0 ? fill(key, list(news.map(id => translate(`hero.${id}`)))) : '');

function chosen() {
  const id = player().get('Hero');
  return isOpen[id]?.() ? id : first;
}
// Who plays with others may choose any, also one whom he has yet to free.
function shared() {
  const id = player().get('SharedHero');
  return all().includes(id) ? id : chosen();
}
// Whoever plays along at the same screen has another at first, so that nobody mixes them up.
function partner() {
  const id = player().get('Partner');
  return all().includes(id) ? id : all().find(one => one !== shared());
}
const skinId = (id, skin) => CS.Xlsx.ClientSkinConf.All.find(({HeroId, SkinName}) => HeroId === id && SkinName === skin)?.Id ?? 0;
const skinOf = id => skins(id).find(skin => skin === player().get(`Skin${id}`)) ?? skins(id)[0];

// On his stand in a window. Without a coat he is a shadow.
function show(stand, id, skin = 'closed') {
  const preview = stand.Find('Figure').GetComponent(CS.ActorPreviewControl);
  preview.PreviewData.InitForHero(id);
  preview.PreviewData.Skin = skin;
  preview.Rebuild();
}

// What each has of his own, whatever he finds.
const gifts = {103501: 92001, 101401: 92011, 102901: 92021, 103801: 92031};

function endow(hero) {
  const node = CS.PlayerTriggerMgr.NewTriggerNode(gifts[hero.BaseID], 1);
  Object.assign(node, {Source: CS.PlayerTriggerNodeSource.Talent, BlessID: hero.BaseID, Quality: 1, Icon: `Talent_${hero.BaseID}`});
  hero.TriggerMgr.AddTriggerNode(node);
}

// Once enough lamps burn, their light protects him while he uses his skill.
const glow = 93001;

function awaken(hero) {
  const node = CS.PlayerTriggerMgr.NewTriggerNode(glow, 1);
  Object.assign(node, {Source: CS.PlayerTriggerNodeSource.Potential, BlessID: glow, Icon: 'Potential'});
  hero.TriggerMgr.AddTriggerNode(node);
}

// Whom a crowd has hit is safe until he can get away.
const steady = 93011;

function steel(hero) { hero.TriggerMgr.AddTriggerNode(CS.PlayerTriggerMgr.NewTriggerNode(steady, 1)); }

// What belongs to the place and isn't somebody
const reach = {x: 1.8, y: 2.5};
const strikes = ({ActionMgr, Position: at}, {x, y}) =>
  ActionMgr.CurrentActionName.startsWith('attack') && Math.abs(x - at.x) < reach.x && Math.abs(y - at.y) < reach.y;

module.exports = {
  reach, strikes, endow, awaken, steel, glow, life, strengths, all, open, unmet, meet, tell, tellSkill, skins, chosen, shared, partner, skinOf, skinId, show,
  isOpen: id => isOpen[id](),
  isResting: ({ActionMgr}) => ActionMgr.CurrentActionName === 'stand',
  choose(id) { player().set('Hero', id); },
  chooseShared(id) { player().set('SharedHero', id); },
  choosePartner(id) { player().set('Partner', id); },
  // Of the second of two who play together: the same hero wears something else.
  skinBeside(id, other) {
    const worn = skinOf(id);
    return id === other ? skins(id).find(one => one !== worn) ?? worn : worn;
  },
  dress(id, skin) { player().set(`Skin${id}`, skin); },
};
