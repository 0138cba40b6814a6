// The dark wears a hero's nerves down, and lamps give some of them back. Tables tell, by bands, what that does to him.

const {draw} = require('lib/chance');
const {player} = require('lib/files');
const sounds = require('lib/sounds');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {PlayerTriggerMgr, PlayerTriggerNodeSource, Xlsx} = CS;
const inDark = -1, atLamp = 1;     // a second, in whole points
const breath = 8;                   // from a lamp that lights up
const calm = 60, calmest = 100;     // as far as lamps help, and all else
const uneasy = 45;                  // below that one sees and hears it
const low = 38;                     // time to tell what the line below his life is

const has = san => ({SanMin, SanMax}) => SanMin <= san && san < SanMax;

exports.Nerves = class Nerves {
  constructor(heroes, san = 70) {
    this.heroes = heroes;  // who go together feel the same
    this.felt = [];        // all that has come over them
    for (const {Attr} of heroes) Attr.SetSan(CS.BattleUtils.GetFpForTS(san));
  }

  get left() { return this.heroes[0].Attr.San; }
  get room() { return calmest - this.left; }  // for more
  get fear() { return Math.max(0, 1 - this.left / uneasy); }  // from 0 to 1

  breathe(by = breath) { return this.change(Math.max(0, Math.min(by, calm - this.left))); }

  // Ways between the rooms are neither dark nor bright.
  second(isDark, isAtLamp) {
    const felt = isDark ? this.change(inDark) : this.breathe(isAtLamp ? atLamp : 0);
    if (this.fear > 0.4 && (this.beat = !this.beat)) sounds.play('sfx_hero_heart');
    if (felt && felt !== this.told) return this.tell(this.told = felt);
    if (isDark && this.left <= low) this.explain();
  }

  // What they are: once, and once more to whoever shares them, since a friend's darkness wears them down, too.
  learn() {
    const [known, text] = this.heroes.length > 1 ? ['knowsSharedNerves', 'nerves.shared'] : ['knowsNerves', 'nerves'];
    if (player().get(known)) return '';
    player().set(known, true);
    return text;
  }

  explain() {
    const text = this.learn();
    if (text) this.tell(translate(text));
  }

  tell(text) { showTip(text, 6); }

  // Tells what has come over him, if anything has.
  change(by) {
    for (const {Attr} of this.heroes) Attr.ChangeSanBy(CS.BattleUtils.GetFpForTS(by));
    const pool = Xlsx.BreedDungeonSanValueConf.All.find(has(this.left))?.SanBuffPool ?? 0;
    return pool === this.pool ? '' : this.feel(pool);
  }

  feel(pool) {
    this.pool = pool;
    for (const {TriggerMgr} of this.heroes) {
      for (const {Conf} of TriggerMgr.FindTriggersBySource(PlayerTriggerNodeSource.San, true)) TriggerMgr.RemoveTriggerNodeByIdx(Conf.Idx);
    }
    const chosen = draw(Xlsx.BreedDungeonSanBuffPoolConf.All.filter(({PoolId}) => PoolId === pool), ({Weight}) => Weight);
    if (!chosen) return '';
    const {Trigger} = Xlsx.BreedDungeonSanBuffLevelConf.Get(chosen.BuffId, 1);
    for (const {TriggerMgr} of Trigger ? this.heroes : []) {
      const node = PlayerTriggerMgr.NewTriggerNode(Trigger.Id, Trigger.Level);
      Object.assign(node, {Source: PlayerTriggerNodeSource.San, BlessID: chosen.BuffId});
      TriggerMgr.AddTriggerNode(node);
    }
    this.felt.push(chosen.BuffId);
    return translate(`nerves.${chosen.BuffId}`);
  }
};
