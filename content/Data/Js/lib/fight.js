// The fight that runs.

const {addBuff, forever} = require('lib/buffs');
const finale = require('lib/finale');
const flow = require('lib/flow');
const {rouse} = require('lib/garrison');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const narrator = require('lib/narrator');
const oils = require('lib/oils');
const places = require('lib/places');
const runs = require('lib/runs');
const saves = require('lib/saves');
const stories = require('lib/stories');
const tower = require('lib/tower');
const {fill, later, translate} = require('lib/window');

const ways = {fens: 'stairwell', stairwell: 'landing', landing: 'guardroom', guardroom: 'lantern', lantern: 'cellar'};
const otherOrder = {stairwell: 'guardroom', guardroom: 'landing', landing: 'lantern'};  // of the floors, on some ways down
const wells = ['Stairwell/Well2', 'Stairwell/Well'];  // the run's seed decides
const rounds = {landing: 1, guardroom: 2, lantern: 3};  // of the last phase
const growth = {bite: 0.15, life: 0.2, lead: 0.06};  // of monsters, for each level of the oils that one brings; whoever leads lives longer still
const warmth = 30;  // hit points, of the ferrywoman's lamp
const shares = {stairwell: 0.6, landing: 0.2, guardroom: 0.2, lantern: 0.3};  // of it, where they are strong by themselves
const leaders = {stairwell: {bite: 0, life: -0.4}, landing: {bite: 0, life: 1.5}, guardroom: {bite: -0.15, life: 0.6}, lantern: {bite: -0.05, life: 0}};  // how much harder who has a bar of his own is
const inOtherOrder = {landing: 0.2, guardroom: -0.2};  // how much harder all are there: whoever comes later asks more
const late = 500;  // milliseconds, in which presses are still meant for a window that has closed by itself
const dear = 3;  // from this night on, whoever falls further down pays for it

let mode, place = 'fight', stage, luggage = [], isWarmed = false, run;
let night;  // how hot it was in the fens that one comes from
let guard;  // who stood at the last lamp there
let otherWay;  // down, which would take the place of one that was left before
let known;  // heroes who could be played before
let lead;  // the way in, once the player has said how
let isTurned = false;  // whether the floors come in the other order

// Whoever knows the story to its end has lit the tower with its hall, and needn't hear it again.
function wayOn() {
  if (place === 'lantern' && stories.areTold) return undefined;
  return (isTurned && otherOrder[place]) || ways[place];
}
// By the seed of the stairwell, in whose other half lies which of its layouts it has.
const drawOrder = ({RandSeed}) => stories.areTold && Math.floor(RandSeed / wells.length) % 2 === 1;

function drawStage() { stage = rounds[place] && finale.stage(rounds[place]); }

function goToPlace() {
  if (!(place in places)) throw new Error(`there is no place ${place}`);
  flow.enter('SceneFight');
}

module.exports = {
  get mode() { return mode; },
  get place() { return place; },
  set place(name) {  // of the next one
    place = name;
    stage = undefined;
    luggage = [];
    isWarmed = false;
    run = undefined;
    night = guard = undefined;
    isTurned = false;
  },

  // A window asks first whoever has something to choose.
  enter(name, goIn = goToPlace) {
    module.exports.place = name;
    lead = goIn;
    if (runs.saved(name) || (module.exports.hasHeat && heat.isOpen())) CS.Moxa.UI.UIManager.Instance.AcquireWindow('Run');
    else goIn();
  },
  goIn() { lead(); },
  get hasHeat() { return ['fens', 'team', 'stairwell'].includes(place); },
  // Over the tower lies the night that one has brought, or else the one that was chosen.
  get heat() { return new heat.Heat(Object.values(ways).includes(place) ? night : {}); },

  // How much of it is done, as a text; empty where there is nothing to count.
  get progress() {
    const {progress, wave, waveCount, room = ''} = mode;
    return waveCount > 1 ? `${room}   ${translate(progress)} ${wave} / ${waveCount}`.trim() : room;
  },

  // A run goes on with the oils that the hero has, now or later.
  get leadsOn() { return mode.isWon && !mode.partner && Boolean(wayOn()); },
  goOn() { module.exports.goOnWith(runs.saved('stairwell')); },
  get hasOtherWay() { return Boolean(otherWay); },
  takeOtherWay() { runs.descend(mode.hero, otherWay); },
  get isRun() { return place in ways || place === 'cellar'; },  // which one can go on with another day
  // Whoever has lost at the last lamp of the fens goes back there; everybody else begins with what he has brought.
  get wayBack() { return place === 'fens' && !mode.isWon ? runs.saved(place) : undefined; },
  tryAgain() {
    const {wayBack} = module.exports;
    if (wayBack) module.exports.goOnWith(wayBack);
    else run = undefined;
  },
  get hasLuggage() { return luggage.length > 0; },
  get isStoryOver() { return mode.isWon && place === 'cellar'; },
  get isTowerLit() { return mode.isWon && ['lantern', 'cellar'].includes(place) && !wayOn(); },
  // Whoever plays with others could play them before.
  get news() {
    return heroes.tell(heroes.open().filter(id => !known.includes(id)), mode.partner || mode.isWithOthers ? 'hero.new.alone' : undefined);
  },
  reward() {
    if (mode.oilsLeft > 0) mode.tale = finale.reward(mode.hero, mode.oilsLeft);
    if (module.exports.leadsOn) {
      const {levels} = mode.heat ?? module.exports.heat, left = runs.saved('stairwell');
      if (place === 'stairwell') isTurned = drawOrder(mode.battle.BattleContextBase);
      const way = {where: wayOn(), isTurned, isWarmed: isWarmed || mode.isWarmed, heat: levels, guard: mode.trials?.guard.id ?? guard};
      if (place === 'fens' && left && runs.hasBegun(left)) otherWay = way;
      else runs.descend(mode.hero, way);
    }
    if (!module.exports.isTowerLit) return;
    runs.forget('stairwell');
    heat.keepTower(module.exports.heat);
    if (place === 'lantern') mode.tale = [later(() => translate(tower.end())), later(heat.tellHardestTower)];
    saves.active().set('tower', 'lit');
  },
  // As the way back in the fens does
  payForFall() {
    const last = luggage.at(-1);
    if (!last || !(place in rounds) || module.exports.heat.level < dear) return;
    luggage = runs.payFurtherDown(luggage);
    mode.tale = [later(() => fill('fens.return', translate(`oils.${last.Id}`)))];
  },
  unpack(hero) {
    for (const oil of luggage) oils.pour(hero, oil);
    oils.recall(hero, run?.offered);
    if (isWarmed) module.exports.warm(hero);
  },
  warm(hero) {
    addBuff(hero, 'warmed', forever, warmth);  // besides what chests give
    hero.Attr.ChangeHPBy(CS.BattleUtils.GetFpForTS(warmth));
  },
  // Whoever waits further down is a match for what one brings.
  match(monster) {
    const brought = oils.levelsOf(luggage), levels = brought * (shares[place] ?? 1), leads = monster.TagMgr.HasTag('Boss');
    const {bite, life} = (leads && leaders[place]) || {bite: 0, life: 0}, more = (isTurned && inOtherOrder[place]) || 0;
    const longer = life + more + (leads ? growth.lead * brought : 0);
    rouse(monster, mode.mood, module.exports.heat, {bite: growth.bite * levels + bite + more, life: growth.life * levels + longer});
  },

  begin(battle) {
    otherWay = undefined;
    mode = battle.BattleJs.BindingObject.mode;
    known = heroes.open();
  },

  // While a window covers it. Others fight on.
  hold(isHeld) {
    CS.GameInputManager.Instance.SetActorActionLock(CS.Moxa.Input.LockFlag.SpecialLogic, isHeld);
    if (!CS.LockStepManager.Instance.IsActive()) CS.Moxa.GameTime.timeScale = isHeld ? 0 : 1;
    if (isHeld) narrator.interrupt();
    else narrator.goOn();
  },

  // A window over it has closed by itself. Whoever was about to answer means neither to strike nor to jump.
  ignoreLatePresses() {
    const ignore = isOn => CS.GameInputManager.Instance?.SetActorActionLock(CS.Moxa.Input.LockFlag.Dialog, isOn);
    ignore(true);
    setTimeout(() => ignore(false), late);
  },

  // What lies over the display of a shared fight doesn't outlast its stage.
  uncover() {
    const windows = CS.Moxa.UI.UIManager.Instance;
    if (windows.FindWindow('Fight')) windows.OnNavigation('Fight');
    if (windows.FindWindow('Gathering')) windows.RecycleWindow('Gathering', true);
  },

  // One of several devices, once this one knows its room. All begin it in the same step: the relay waits until they have
  // loaded.
  share(scene, where) {
    module.exports.place = 'shared';
    const battle = scene.CreateBattleBase(Object.assign(new CS.BattleContextBase(), where));
    module.exports.begin(battle);
    scene.CreatePlayerList();
  },

  get run() { return run; },  // that goes on
  get guard() { return guard; },  // of the fens, whom nobody meets again further down
  goOnWith(saved) {
    const {where = 'fens'} = saved;
    module.exports.place = where;
    run = saved;
    if (where === 'fens') return;  // they remember more
    luggage = runs.unpacked(saved.oils);
    isWarmed = Boolean(saved.isWarmed);
    night = saved.heat ?? {};
    guard = saved.guard;
    isTurned = Boolean(saved.isTurned);
    drawStage();
  },

  start() {
    if (!stage && !places[place].Stage) drawStage();  // for who comes straight to it
    const context = new CS.BattleContextBase();
    context.HeroID = runs.heroOf(run);
    context.RandSeed = run?.seed ?? 1 + Math.floor(Math.random() * 1e6);
    Object.assign(context, places[place], stage && {Stage: stage});
    if (place === 'stairwell') context.Stage = wells[context.RandSeed % wells.length];
    const battle = CS.SceneFight.Instance.CreateBattleBase(context);
    module.exports.begin(battle);
    battle.BattlePreCreate();  // the first shots find their bullets made
    battle.EnterStage(context, null);
  },
};
