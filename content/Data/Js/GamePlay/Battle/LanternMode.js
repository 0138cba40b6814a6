// The lantern hall. The storm blows its lamps out as it weakens. Whoever strikes one lights it again, and the flare dazes the storm.

const FightMode = require('GamePlay/Battle/FightMode').default;
const {addBuff} = require('lib/buffs');
const heroes = require('lib/heroes');
const lamps = require('lib/lamps');
const sounds = require('lib/sounds');
const stories = require('lib/stories');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const number = CS.BattleUtils.GetFloatForTS;
const gusts = [0.75, 0.4];  // of the storm's life
const dazed = 3;            // seconds

exports.default = class LanternMode extends FightMode {
  song = 'bgm_tower';
  gusts = [...gusts];
  out = [];

  second() {
    super.second();
    const [gust = 0] = this.gusts;
    if (!this.boss || number(this.boss.Attr.HP) > gust * number(this.boss.Attr.MaxHp)) return;
    this.gusts.shift();
    this.blow();
  }

  blow() {
    this.out = ['LanternLeft', 'LanternRight'].map(name => CS.GameObject.Find(name).transform);
    for (const lamp of this.out) lamps.show(lamp, false);
    sounds.play('sfx_ice');
    showTip(translate('lantern.out'), 5);
  }

  fell(boss) {
    super.fell(boss);
    for (const lamp of this.out) lamps.show(lamp, true);
    this.out = [];
  }

  // Nothing comes after it for whoever knows the story.
  leaveOil() { if (!stories.areTold) super.leaveOil(); }

  get landmarks() { return [...super.landmarks, ...this.out.map(({position}) => ({place: position, text: translate('cellar.lamp'), isHelp: true}))]; }

  tick() {
    const struck = this.out.find(({position}) => heroes.strikes(this.hero, position));
    if (struck) this.kindle(struck);
  }

  kindle(lamp) {
    this.out = this.out.filter(one => one !== lamp);
    lamps.show(lamp, true);
    sounds.play('sfx_lamp');
    this.playEffect('role/flare', lamp.Find('Light'));
    this.boss.ActionMgr.ChangeAction('stand');
    addBuff(this.boss, 'unaware', dazed);
  }
};
