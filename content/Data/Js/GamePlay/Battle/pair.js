// Two players at one screen, on the same side, in any fight. It is lost when both have fallen.

const heroes = require('lib/heroes');

const secondPlayer = 1;
const beside = 1.5;

module.exports = Mode => class extends Mode {
  get team() { return [this.hero, this.partner]; }
  get players() { return this.team.map((hero, seat) => ({hero, name: String(seat + 1), isOwn: false})); }

  createHero(x, y) {
    this.battle.IsLocalCoopMode = true;
    this.partner = this.invite(this.battle.BattleContextBase.HeroID, x - beside, y);
    const hero = super.createHero(x, y);
    for (const one of [hero, this.partner]) one.NetActor = true;  // the fallen stay in the battle
    return hero;
  }

  // Another hero, so that nobody mixes them up; or the same in other clothes.
  invite(first, x, y) {
    const id = heroes.all().find(one => one !== first && heroes.isOpen(one)) ?? first;
    const worn = heroes.skinOf(id), skin = id === first ? heroes.skins(id).find(one => one !== worn) ?? worn : worn;
    const partner = this.battle.CreatePlayerSelf(id, x, y, 'stand', skin, null, false, '');
    partner.Input.m_PlayerId = secondPlayer;
    partner.ScriptMgr.OnCreatedByBattleOK();
    heroes.endow(partner);
    this.battle.PlayerSelf = null;  // the next one becomes that
    return partner;
  }

  enterStage() {
    super.enterStage();
    const view = this.battle.CameraDirector, both = view.transform.Find('Both');
    CS.CameraUtil.SetCameraFollowMultiPlayers(both.GetComponent(CS.CameraFollowMultiPlayer), true, ...this.team, null, null);
    both.gameObject.SetActive(true);
    view.TeleportToTarget();
  }

  // Beside the one who still stands
  helpUp() {
    const standing = this.team.find(hero => !hero.Attr.IsHPZero);
    for (const hero of this.team) if (standing && hero.Attr.IsHPZero) hero.Revive(standing.PositionFp);
  }

  beginWave(wave, waveCount) {
    super.beginWave(wave, waveCount);
    this.helpUp();
  }

  die(dead) {
    const isOneLeft = this.team.some(hero => !hero.Attr.IsHPZero);
    if (!this.team.includes(dead) || !isOneLeft) super.die(dead === this.partner ? this.hero : dead);
  }
};
