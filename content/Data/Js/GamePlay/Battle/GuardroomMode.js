// The guardroom. Both of its gratings hang from one winch: whoever strikes it lets them fall on all who stand below, himself too.

const FloorMode = require('GamePlay/Battle/FloorMode').default;
const {addBuff} = require('lib/buffs');
const fight = require('lib/fight');
const heroes = require('lib/heroes');
const lamps = require('lib/lamps');
const sounds = require('lib/sounds');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {BattleUtils: {ActorDirectDamage, GetFloatForTS: number, GetFpForTS}} = CS;
const raised = 4.6, falling = 18, rising = 0.9;  // units, and units a second
const creaks = 0.5;                              // seconds, in which one can still get away
const lands = creaks + raised / falling, lifts = lands + 1, isUp = lifts + raised / rising;
const below = {x: 1.3, y: 3};
const weight = {hero: 15, boss: 0.1, others: 0.6};  // hit points; shares of their life
const dazed = 1.5;
const captain = 900023, deputy = {MonsterID: 900022, AI: 'Beacon'};  // for who has beaten the captain in the fens
const told = 5;  // seconds, when the name of the place is gone

function heightAt(time) {
  if (time < creaks) return raised - 0.1 * Math.abs(Math.sin(40 * time));
  return time < lifts ? Math.max(0, raised - falling * (time - creaks)) : Math.min(raised, rising * (time - lifts));
}

exports.default = class GuardroomMode extends FloorMode {
  time = isUp;  // since the winch was struck

  drawFoes() {
    super.drawFoes();
    if (fight.guard !== captain) return;
    const region = this.battle.MapMgr.CurStageModel.Logic.transform.Find('Commander').GetComponent(CS.SpawnRegion), [post] = region.FixedSpawnList;
    region.FixedSpawnList = [Object.assign(post.Clone(), deputy)];
  }

  beginStage() {
    super.beginStage();
    this.winch = CS.GameObject.Find('Winch').transform;
    this.gratings = ['GratingLeft', 'GratingRight'].map(name => CS.GameObject.Find(name).transform);
  }

  get isReady() { return this.time >= isUp; }

  tick(milliseconds) {
    if (!this.winch || this.isLeft) return;
    if (this.isReady) {
      if (!this.isOver && heroes.strikes(this.hero, this.winch.position)) this.release();
      return;
    }
    const before = this.time;
    this.time += milliseconds / 1000;
    if (before < lands && this.time >= lands) this.land();
    if (this.isReady) lamps.show(this.winch, true);
    for (const grating of this.gratings) grating.position = new CS.Vector3(grating.position.x, heightAt(this.time), 0);
  }

  release() {
    this.hasReleased = true;
    this.time = 0;
    lamps.show(this.winch, false);
    sounds.play('sfx_gate');
    for (const grating of this.gratings) this.playEffect('monster/bolt_mark', grating, false, -raised);
  }

  land() {
    sounds.play('sfx_shell_clang');
    const isBelow = ({Position: at}) => at.y < below.y && this.gratings.some(({position: {x}}) => Math.abs(x - at.x) < below.x);
    for (const actor of [this.hero, ...this.monsters].filter(isBelow)) this.crush(actor);
  }

  crush(actor) {
    if (actor.Attr.IsHPZero || actor.GetInvincipalLevel() > 0) return;
    const share = actor.TagMgr.HasTag('Boss') ? weight.boss : weight.others;
    ActorDirectDamage(actor.IsMonster ? this.hero : null, actor, GetFpForTS(actor.IsMonster ? share * number(actor.Attr.MaxHp) : weight.hero), 0);
    if (actor.IsMonster) addBuff(actor, 'unaware', dazed);
  }

  // Until somebody has found out
  second() {
    super.second();
    if (!this.hasReleased && Math.floor(this.battle.AccumulatedFightTime) === told) showTip(translate('guardroom.winch'), 5);
  }
};
