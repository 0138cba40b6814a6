// A fight: the hero against two waves of monsters.

const waves = [
  [{id: 900001, x: 4}, {id: 900001, x: 6}],
  [{id: 900002, x: 5}, {id: 900001, x: -6}],
];

const boss = 900002;
const trees = {900001: 'Mossling', 900002: 'Stumper'};
const closeBy = 5;
const lastLook = 1200;  // milliseconds for the last blow, before the result covers it

exports.default = class FightMode {
  wave = 0;
  monsters = [];

  enterStage() {
    const {HeroID, RandSeed} = this.battle.BattleContextBase;
    CS.BattleUtils.InitBattleRandom(RandSeed);
    this.hero = this.battle.CreatePlayerSelf(HeroID, -2, 0.05, 'stand', '', null, false, '');
    this.hero.ScriptMgr.OnCreatedByBattleOK();
    this.battle.ClearCamAndPlayerBoundsRegion();  // to those of the whole stage
    this.battle.CameraDirector.TeleportToTarget();
    this.sendWave();
    this.battle.BattleStart();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
  }

  get waveCount() { return waves.length; }
  get boss() { return this.monsters.find(monster => monster.BaseID === boss); }

  sendWave() {
    this.monsters = waves[this.wave++].map(({id, x}) => this.battle.CreateNpc(id, 'Monster', x, 0.05));
    for (const monster of this.monsters) {
      monster.TargetMgr.SetTarget(this.hero);  // so that they come
      monster.TagMgr.AppendTag('thinks');  // what its actions would do by themselves, its tree decides
      monster.StartAI(trees[monster.BaseID], true, true, null);
    }
  }

  die(dead) {
    if (dead === this.hero) {
      this.battle.TriggerBattleLose();
      return this.end(false);
    }
    this.monsters = this.monsters.filter(monster => monster !== dead);
    if (this.monsters.length > 0) return;
    if (this.wave < waves.length) this.sendWave();
    else this.battle.TriggerBattleWin();
  }

  // Calm until enemies are close.
  second() {
    const place = this.hero.Position.x;
    const isClose = this.monsters.some(monster => Math.abs(monster.Position.x - place) < closeBy);
    this.playMusic(!isClose ? 'calm' : this.boss ? 'boss' : 'fight');
  }

  playMusic(block) { CS.Moxa.Sonavox.SonavoxAudioManager.Instance.PlaySoundBgm('bgm_fight', block); }

  win() { this.end(true); }

  end(isWon) {
    this.isOver = true;
    this.isWon = isWon;
    this.playMusic('calm');
    setTimeout(() => {
      if (this === require('lib/fight').mode) CS.Moxa.UI.UIManager.Instance.AcquireWindow('Result');
    }, lastLook);
  }
};
