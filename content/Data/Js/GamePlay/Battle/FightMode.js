// A fight: the hero against the waves of the stage. Its level script sends them, and knows when the fight is won.

const {addBuff, forever} = require('lib/buffs');
const {crown, isAsleep} = require('lib/foes');
const heroes = require('lib/heroes');
const narrator = require('lib/narrator');
const oils = require('lib/oils');
const practice = require('lib/practice');
const sounds = require('lib/sounds');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {RewardType} = CS.GamePlay.BattleGrimhold;

const closeBy = {x: 5, y: 4};  // on the same floor
const comes = {x: 12, y: 6};  // from where enemies come for a hero
const untilCalm = 7;  // seconds without them
const inPicture = 18;  // from the hero to a boss
const besideSight = 5;  // from the hero to the middle of the last picture, at most
const reminder = 8;  // seconds
const firstLook = 900;  // milliseconds, before one takes what has just appeared under one's feet
const themes = {900008: 'machine', 900022: 'machine', 900023: 'captain'};  // music of some bosses; the others share one
const elbowRoom = 1.2, slide = {all: 12, others: 8.5};  // between heroes, and how fast they make it, or those beside one who stays
const lastLook = 1200;  // milliseconds for the last blow, before the result covers it
const darkness = 1600;  // and for a hero who lies in the dark

exports.default = class FightMode {
  progress = 'fight.wave';  // what the display counts
  countsLeft = true;        // those who stand in the way
  wave = 0;
  waveCount = 0;
  monsters = [];  // that are alive
  mood = {};      // what is special about them
  deadCount = 0;
  seconds = 0;    // that it has taken
  #boss = null;   // who has a bar of his own
  oil = null;     // that a boss has left
  sight = null;   // what is worth a look at the end
  way = '';       // a text that tells where it leads on
  lingers = 0;    // seconds since nothing else is left to do
  air = '';       // what the place sounds like
  song = 'bgm_fight';
  ground = 'stone';  // and steps on it
  peace = untilCalm;  // seconds since an enemy was after somebody
  danger = 'fight';   // the music until then

  get team() { return [this.hero]; }  // heroes who fight side by side
  get standing() { return this.team.filter(hero => !hero.Attr.IsHPZero); }
  get left() { return {what: 'fight.left', count: this.monsters.length}; }
  deedsOf({Statistics: {HitTimes, TotalDamage}}) { return {hits: HitTimes, damage: Math.round(CS.BattleUtils.GetFloatForTS(TotalDamage))}; }
  get records() { return require('lib/fight').place === 'fight' ? 'records' : ''; }  // where the best ones are kept
  get isOut() { return false; }  // the own hero, while others fight on
  get isWithOthers() { return Boolean(this.isShared) && !this.isAlone; }  // who have devices of their own

  get boss() { return this.#boss; }
  set boss(boss) {
    if (boss && boss !== this.#boss) {
      sounds.play('sfx_boss');
      crown(boss);
    }
    this.#boss = boss;
    this.showFighters();
  }

  // Level scripts may end it as lost. Only the state tells.
  hearState = () => {
    const {BattleState: state, m_alreadyNotifyBattleResult: isWon} = this.battle;
    if (state === CS.BattleState.End && !isWon) this.lose();
  };

  init() {
    CS.BattleListener.BattleStateChange.add(this.hearState);
    this.playMusic('calm');
    if (this.air) this.breath = sounds.play(this.air);
  }

  enterStage() {
    CS.BattleUtils.InitBattleRandom(this.battle.BattleContextBase.RandSeed);
    this.drawFoes();
    this.hero = this.createHero(-2, 0.05);
    require('lib/fight').unpack(this.hero);
    for (const hero of this.team) {
      this.makeWind(hero);
      hero.AudioAssist?.SetSelectorLabel(this.ground);
    }
    this.battle.ClearCamAndPlayerBoundsRegion();  // to those of the whole stage
    this.battle.CameraDirector.TeleportToTarget();
    this.beginStage();
    this.battle.BattleStart();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
  }

  createHero(x, y) {
    const {HeroID} = this.battle.BattleContextBase;
    const hero = this.battle.CreatePlayerSelf(HeroID, x, y, 'stand', heroes.skinOf(HeroID), null, false, '');
    hero.ScriptMgr.OnCreatedByBattleOK();
    heroes.endow(hero);
    return hero;
  }

  drawFoes() {}  // before anything else that chance decides: they are the same for each hero

  beginStage() { this.battle.BllContainer.EnableTrigger('Fight'); }

  // Grass lies down before heroes. Crowds would cost too much.
  makeWind(hero) {
    const wind = CS.Moxa.Asset.AssetHelper.InstantiatePrefab('GamePlay/Map/Element/Prefab/Wind').transform;
    wind.SetParent(hero.ActorModel.transform, false);
  }

  // Its monsters have just come.
  beginWave(wave, waveCount) {
    this.monsters = this.monsters.filter(monster => !monster.Attr.IsHPZero);
    Object.assign(this, {wave, waveCount});
    sounds.play('sfx_wave');
  }

  spawn(actor) {
    if (!actor.IsMonster || actor.Faction === this.hero.Faction) return;
    this.monsters.push(actor);
    require('lib/fight').match(actor);
  }

  // Two heroes have as many to fight, each.
  sendAt(monster, place) {
    const {standing} = this;
    monster.TargetMgr.SetTarget(standing[place % standing.length] ?? this.hero);
  }

  die(dead) {
    this.strikeOff(dead);
    if (dead !== this.hero) return;
    this.battle.TriggerBattleLose();
    this.lose();
  }

  strikeOff(dead) {
    this.monsters = this.monsters.filter(monster => monster !== dead);
    this.deadCount++;
    if (dead === this.boss) this.fell(dead);
  }

  // A boss ends with a blow that everybody feels.
  fell(boss) {
    const seconds = CS.BattleUtils.GetFpForTS;
    this.boss = null;
    this.grave = boss.Position.x;
    this.playEffect('monster/downfall', boss.ActorModel, false);
    this.battle.BattleTimeControl.SetSlowMotion(seconds(1.1), seconds(0.12), seconds(0.7), false);
    for (const hero of this.standing) this.recover(hero);
  }

  // As much of what he has lost as his attributes say.
  recover(hero) {
    const number = CS.BattleUtils.GetFloatForTS, {HP, MaxHp} = hero.Attr;
    CS.ActorFuncUtils.BreedRestoreHPOnBossKill(hero, Math.round(number(HP) / number(MaxHp) * 10000));
  }

  // The light that he had drunk lies where he fell, for the hero's lamp.
  leaveOil() {
    this.oil = CS.Moxa.Asset.AssetHelper.InstantiatePrefab('GamePlay/Map/Element/Prefab/Stairwell/Oil');
    this.oil.transform.position = new CS.Vector3(this.grave, 0, 0);
    setTimeout(() => { if (this.oil && !this.isLeft) this.oil.GetComponent(CS.InteractableObj).enabled = true; }, firstLook);
  }

  // The one that was chosen
  pourIn(oil) { for (const hero of this.team) oils.pour(hero, oil); }

  takeOil() {
    sounds.play('sfx_oil');
    this.oil.SetActive(false);
    this.oil = null;
    this.lingers = 0;  // the next task is told at once
    showTip('', 0);
    this.oils = oils.offer(this.hero);
    if (this.oils.length > 0) CS.Moxa.UI.UIManager.Instance.AcquireWindow('Oils');
  }

  get landmarks() { return this.oil ? [{place: this.oil.transform.position, text: translate('event.oil'), isHelp: true}] : []; }

  // What is left to do, where no enemy shows it.
  get task() { return this.way || (this.oil ? 'fight.oil' : ''); }

  // A treasure box was opened, or a flask reached.
  interact(box) {
    if (this.oil && box.name === this.oil.name) return this.takeOil();
    if (!box.rewardList) return;
    sounds.play('sfx_chest');
    for (const reward of box.rewardList) this.give(reward);
    box.TryPlayAside();
    box.Close();
  }

  give({type, id, level: strength, value}) {
    if (type === RewardType.AddHealthFlask) this.heal(value);
    if (type === RewardType.AddHpMax) addBuff(this.hero, 'hearty', forever, value);
    if (type !== RewardType.AddBless) return;
    const oil = CS.Xlsx.BlessQualityConf.Get(id, strength);
    oils.pour(this.hero, oil);
    showTip(oils.tellGain(oil), 6);
  }

  heal(points) {
    sounds.play('sfx_heal');
    const {x, y} = this.hero.Position;
    this.hero.Attr.ChangeHPBy(CS.BattleUtils.GetFpForTS(points));
    CS.BattleUtils.PlayTextEffect('scene/healed', CS.BattleUtils.GetFp2ForTS(x, y + 2), `+${points}`);
  }

  // Whether enemies are close.
  hasCompany(some = this.team) {
    return some.some(({Position: {x, y}}) => this.monsters.some(({Position: at}) => Math.abs(at.x - x) < closeBy.x && Math.abs(at.y - y) < closeBy.y));
  }

  // Who sleeps or is far away hunts nobody.
  get isHunted() {
    const awake = this.monsters.filter(monster => !isAsleep(monster));
    return this.team.some(({Position: {x, y}}) => awake.some(({Position: at}) => Math.abs(at.x - x) < comes.x && Math.abs(at.y - y) < comes.y));
  }

  // The music knows of a fight as soon as enemies come, and forgets it only after a while, and so it does a boss.
  followFight() {
    this.peace = this.isHunted ? 0 : this.peace + 1;
    const isCalm = this.peace >= untilCalm;
    if (this.boss) this.danger = themes[this.boss.BaseID] ?? 'boss';
    else if (isCalm) this.danger = 'fight';
    this.playMusic(isCalm ? 'calm' : this.danger);
  }

  second() {
    this.showFighters();
    if (!this.isOver) this.followFight();
    if (this.task && !this.isOver && this.lingers++ % reminder === 0) showTip(translate(this.task), 4);
  }

  // The picture holds a boss too, unless he is far away.
  showFighters() {
    const {boss, hero} = this;
    const isNear = Boolean(boss) && !hero.Attr.IsHPZero && Math.abs(boss.Position.x - hero.Position.x) < inPicture;
    this.frame(isNear ? [hero] : [], [boss]);
  }

  // Heroes are seen in any case, the others as far as there is room. Without heroes the camera follows the own one again.
  frame(heroes, others) {
    const place = this.battle.CameraDirector?.transform.Find('Fighters');
    if (!place) return;
    const picture = place.GetComponent(CS.CameraFollowMultiPlayer_DualMode), [first = null, second = null] = heroes;
    CS.CameraUtil.SetCameraFollowMultiPlayers(picture, true, first, second, null, null);
    picture.Others = others;
    if (!place.gameObject.activeSelf && heroes.length > 0) picture.CalculateLookPos(0);  // it begins where they are now
    place.gameObject.SetActive(heroes.length > 0);
  }

  playMusic(block) { CS.Moxa.Sonavox.SonavoxAudioManager.Instance?.PlaySoundBgm(this.song, block); }

  // Their grate goes up, and light falls through.
  openStairs(text) {
    const bars = CS.GameObject.Find('Bars');
    bars.GetComponent(CS.TweenAnimation).CreateTween();
    bars.transform.parent.Find('Light').gameObject.SetActive(true);
    sounds.play('sfx_gate');
    this.way = text;
  }

  win() { if (!this.isOver) this.end(true); }
  lose() { if (!this.isOver) this.end(false); }
  jumpTo() { this.win(); }  // the player chooses where to

  playEffect(name, place = this.hero.ActorModel, bind = true, height = 1) {
    const effect = Object.assign(new CS.Moxa.VFX.EffectPlayParam(), {name, target: place?.transform, bind});
    effect.localPosition = new CS.Vector3(0, height, 0);
    CS.Moxa.VFX.VFXManager.Instance?.PlayEffect(effect);
  }

  // Who stands in another's place slides out of it, so that the last picture shows each. The own hero stays in its middle, unless
  // several devices have to agree.
  standApart() {
    const heroes = this.standing.sort((one, other) => one.Position.x - other.Position.x);
    const [middle, speed] = this.isShared ? [(heroes.length - 1) / 2, slide.all] : [heroes.indexOf(this.hero), slide.others];
    const isCrowded = heroes.some((hero, place) => place > 0 && hero.Position.x - heroes[place - 1].Position.x < elbowRoom);
    if (isCrowded) heroes.forEach((hero, place) => hero.ActorPosition.AddVelocity(CS.BattleUtils.GetFp2ForTS((place - middle) * speed, 0)));
  }

  // The picture goes there, and stays. Whoever is far away is still in it.
  lookAt(place) {
    const sight = place.Find('Sight'), {x, y, z} = sight.position, hero = this.hero.Position.x;
    sight.position = new CS.Vector3(Math.min(Math.max(x, hero - besideSight), hero + besideSight), y, z);
    sight.gameObject.SetActive(true);
    this.sight = place;
  }

  // The camera comes nearer, as it does when people talk.
  showWinner() {
    if (this.sight) return;
    const camera = this.battle.CameraDirector?.GetComponentInChildren(CS.ZarnDialogue.DialogCameraControl);
    camera?.Prepare('Default', true);
    setTimeout(() => { if (!this.isLeft) camera?.In(false, 0); }, lastLook / 3);
  }

  // Who has won or lost does nothing more.
  freeze(isFrozen) { CS.GameInputManager.Instance?.SetActorActionLock(CS.Moxa.Input.LockFlag.SpecialLogic, isFrozen); }

  exit() {
    this.isLeft = true;
    if (this.breath) sounds.stop(this.breath);
    CS.BattleListener.BattleStateChange.remove(this.hearState);
    this.freeze(false);
    narrator.stop();
  }

  // The last place leads home.
  conclude() {
    if (require('lib/fight').isStoryOver) require('lib/stories').tell('homeward');
    else CS.Moxa.UI.UIManager.Instance.AcquireWindow('Result');
  }

  end(isWon) {
    this.isOver = true;
    this.isWon = isWon;
    showTip('', 0);  // the way is known now
    if (this.isShared) require('lib/fight').uncover();
    this.freeze(true);
    this.seconds = this.battle.AccumulatedFightTime;
    if (this.records) this.record = practice.record(this);
    this.showFighters();  // the picture no longer follows enemies
    this.playMusic(isWon ? 'won' : 'lost');
    if (!isWon) narrator.stop();  // else he may finish
    this.playEffect(isWon ? 'scene/won' : 'scene/lost');
    for (const hero of this.spared) addBuff(hero, 'untouchable', forever);
    if (isWon) this.celebrate();
    else if (!this.isShared) {
      this.leaveInPeace();
      require('lib/fight').payForFall();
    }
    const delays = isWon ? this.team.map(hero => hero.GetStageClearDelayTimeMs()) : [];
    this.concludeAfter(Math.max(this.farewell, ...delays));
  }

  get farewell() { return this.isWon ? lastLook : darkness; }  // milliseconds

  // Nobody strikes at who lies there.
  leaveInPeace() {
    for (const monster of this.monsters) {
      monster.StopAI(false);
      monster.TargetMgr.SetTarget(null);
    }
  }

  // Nothing harms them any more, not even what they have brought with them. All devices must name the same ones.
  get spared() { return this.isWon ? this.standing : []; }

  celebrate() {
    this.standApart();
    this.showWinner();
    require('lib/fight').reward();
  }

  concludeAfter(milliseconds) {
    setTimeout(() => {
      if (!this.isLeft) this.conclude();
    }, milliseconds);
  }
};
