const FightMode = require('GamePlay/Battle/FightMode').default;
const heroes = require('lib/heroes');

const secondPlayer = 1;

// Two players at one screen, on the same side. Whoever has fallen stands up again with the next wave.
exports.default = class CouchMode extends FightMode {
  get team() { return [this.hero, this.partner]; }

  enterStage() {
    this.battle.IsLocalCoopMode = true;
    this.partner = this.invite(this.battle.BattleContextBase.HeroID);
    super.enterStage();
    this.makeWind(this.partner);
    const view = this.battle.CameraDirector, both = view.transform.Find('Both');
    CS.CameraUtil.SetCameraFollowMultiPlayers(both.GetComponent(CS.CameraFollowMultiPlayer), true, ...this.team, null, null);
    both.gameObject.SetActive(true);
    view.TeleportToTarget();
  }

  // Another hero, so that nobody mixes them up; or the same in other clothes.
  invite(first) {
    const id = heroes.all().find(one => one !== first && heroes.isOpen(one)) ?? first;
    const worn = heroes.skinOf(id), skin = id === first ? heroes.skins(id).find(one => one !== worn) ?? worn : worn;
    const partner = this.battle.CreatePlayerSelf(id, -3.5, 0.05, 'stand', skin, null, false, '');
    partner.Input.m_PlayerId = secondPlayer;
    partner.ScriptMgr.OnCreatedByBattleOK();
    this.battle.PlayerSelf = null;  // the next one becomes that
    return partner;
  }

  beginWave(wave, waveCount) {
    super.beginWave(wave, waveCount);
    const standing = this.team.find(hero => !hero.Attr.IsHPZero);
    for (const hero of this.team) if (hero.Attr.IsHPZero) hero.Revive(standing.PositionFp);
  }

  die(dead) {
    const isOneLeft = this.team.some(hero => !hero.Attr.IsHPZero);
    if (!this.team.includes(dead) || !isOneLeft) super.die(dead === this.partner ? this.hero : dead);
  }
};
