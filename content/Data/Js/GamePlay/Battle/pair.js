// Two players at one screen, on the same side, in any fight. It is lost when both have fallen.

const heroes = require('lib/heroes');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const secondPlayer = 1;
const beside = 1.5;
const reach = 17;  // from one to the other, as far as pictures of any shape hold both
const ahead = 4.5;  // so much more each of them sees
const pause = 8000;  // milliseconds, before somebody is told the same again

const pair = Mode => class extends Mode {
  comfort = 'couch.fallen.wave';  // tells when the fallen get up

  get team() { return [this.hero, this.partner]; }
  get players() { return this.team.map((hero, seat) => ({hero, name: String(seat + 1), isOwn: false})); }

  createHero(x, y) {
    this.battle.IsLocalCoopMode = true;
    this.battle.InteractableObjCheckMode = CS.InteractableObjCheckMode.MultiPlayer;
    this.partner = this.invite(this.battle.BattleContextBase.HeroID, x - beside, y);
    const hero = super.createHero(x, y);
    for (const one of [hero, this.partner]) one.NetActor = true;  // the fallen stay in the battle
    return hero;
  }

  invite(first, x, y) {
    const id = require('lib/fight').run?.partner.hero ?? heroes.partner();
    const partner = this.battle.CreatePlayerSelf(id, x, y, 'stand', heroes.skinBeside(id, first), null, false, '');
    partner.Input.m_PlayerId = secondPlayer;
    partner.ScriptMgr.OnCreatedByBattleOK();
    heroes.endow(partner);
    this.battle.PlayerSelf = null;  // the next one becomes that
    return partner;
  }

  get bosses() { return this.boss ? [this.boss] : []; }

  enterStage() {
    super.enterStage();
    const picture = this.battle.CameraDirector.transform.Find('Fighters').GetComponent(CS.CameraFollowMultiPlayer_DualMode);
    picture.MarginForEachPlayer = new CS.Vector2(ahead, picture.MarginForEachPlayer.y);
    this.showFighters();
    this.battle.CameraDirector.TeleportToTarget();
  }

  showFighters() {
    if (this.standing.length > 0) this.frame(this.standing, this.bosses);
    else this.frame([this.hero], []);
  }

  tick() {
    super.tick?.();
    this.keepTogether();
  }

  // Whoever goes away from the other stops before he leaves the picture.
  keepTogether(held = this.team) {
    const places = this.team.map(hero => hero.Position), before = this.places ?? places;
    this.places = places;
    if (Math.abs(places[0].x - places[1].x) <= reach || this.standing.length < 2) return;
    for (const hero of held) {
      const seat = this.team.indexOf(hero), other = before[1 - seat].x, {x} = before[seat];
      if (Math.abs(places[seat].x - other) <= Math.abs(x - other)) continue;
      hero.PositionFp = CS.BattleUtils.GetFp2ForTS(x, places[seat].y);
      places[seat] = hero.Position;
      this.callBack();
    }
  }

  callBack() {
    if (this.wasCalled) return;
    this.wasCalled = true;
    setTimeout(() => { this.wasCalled = false; }, pause);
    showTip(translate('couch.together'));
  }

  // Beside the one who still stands
  helpUp() {
    const [standing] = this.standing;
    for (const hero of this.team) if (standing && hero.Attr.IsHPZero) hero.Revive(standing.PositionFp);
  }

  beginWave(wave, waveCount) {
    super.beginWave(wave, waveCount);
    this.helpUp();
  }

  die(dead) {
    if (!this.team.includes(dead) || this.standing.length === 0) super.die(dead === this.partner ? this.hero : dead);
    else if (this.wave < this.waveCount) showTip(translate(this.comfort), 4);
  }
};

module.exports = Object.assign(pair, {beside});
