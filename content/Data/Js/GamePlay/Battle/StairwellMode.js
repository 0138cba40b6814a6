// The stairwell of the tower: a long way down, with gates, a lift and a chest. Its keeper has to fall before the way out
// opens. Lamps on the way know whoever has come to them.

const FightMode = require('GamePlay/Battle/FightMode').default;
const {addBuff, forever} = require('lib/buffs');
const fight = require('lib/fight');
const {floorAt} = require('lib/floors');
const {isAsleep, wound, woundOf} = require('lib/foes');
const {drawMood, manPosts} = require('lib/garrison');
const narrator = require('lib/narrator');
const oils = require('lib/oils');
const runs = require('lib/runs');
const saves = require('lib/saves');
const level = require('GamePlay/Battle/BattleJsExternCall');
const {showTip} = require('lib/tips');
const {fill, translate} = require('lib/window');

const {LanguageChanged} = CS.Localization.LocalizationManager;
const {RewardType} = CS.GamePlay.BattleGrimhold;
const {EHeatEffectType: Grant} = CS;

const keeper = 900008, watchman = 900007, ferrywoman = 101401, beam = 901230, fixtures = [901220, beam, watchman];
const gate = 45;  // from here on one stands before it
const fall = 500;  // milliseconds; then the picture is dark, and soon after he would be gone
const quiet = 2200;  // after the keeper's end
const wakings = 3;  // that the lamps have for one way down
const reading = 5;  // seconds for each oil
const sociable = 5;  // how near one is to the watchman when he turns

const floorOf = ({Position: {y}}) => floorAt(y);
const isFoe = actor => actor.IsMonster && !fixtures.includes(actor.BaseID);

exports.default = class StairwellMode extends FightMode {
  progress = 'stairwell.fallen';
  air = 'sfx_stairwell_loop';
  song = 'bgm_tower';
  countsLeft = false;  // most wait further down
  wound = 0;           // the share of his life that the keeper lacks when he wakes
  beaten = [];         // who stay away when the run goes on; the keeper has to open the way again

  enterStage() {
    CS.BattleUtils.InitBattleRandom(this.battle.BattleContextBase.RandSeed);
    level.forget();
    const map = this.battle.DynamicMapMgr, {x, y} = map.GetKeyPointData('Start').Pos, {lamp, beaten = [], time = 0} = fight.run ?? {};
    const posts = [...map.GetAllDynamicMonsterData()], absent = this.drawFoes(posts);
    this.wakings = fight.run?.wakings ?? wakings;
    this.wound = fight.run?.wound ?? 0;
    this.lamp = lamp;
    this.beaten = [...beaten];
    this.wave = beaten.length;
    map.MonsterCtrl.KilledMonsterIds = [...beaten, ...absent];
    this.waveCount = posts.filter(({Tag, UniqueId}) => !Tag.includes('Trap') && !absent.includes(UniqueId)).length;
    this.hero = this.createHero(...lamp ?? [x, y]);
    fight.unpack(this.hero);
    this.battle.AccumulatedFightTimeBase = time;
    if (saves.active().get('ferry') === 'oil') this.placeFerrywoman(map.GetKeyPointData('End').Pos);
    this.battle.ClearCamAndPlayerBoundsRegion();
    this.battle.CameraDirector.TeleportToTarget();
    this.battle.BattleStart();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
  }

  drawFoes(posts) {
    this.mood = drawMood(false);
    return manPosts(posts, fight.heat);
  }

  // She waits where the stairs end, for whoever has shared the oil with her. Nobody meets herself: then only the lamp is there.
  placeFerrywoman(end) {
    this.ferrywoman = CS.Moxa.Asset.AssetHelper.InstantiatePrefab('Plot/Ferrywoman').transform;
    this.ferrywoman.Find('Figure').gameObject.SetActive(this.hero.BaseID !== ferrywoman);
    this.ferrywoman.position = new CS.Vector3(end.x - 4, end.y, 0.1);
  }

  // Her lamp heals whoever stands by it, and some of its warmth goes along down the stairs.
  meetFerrywoman() {
    const {x, y} = this.hero.Position, place = this.ferrywoman?.position;
    if (!place || this.boss || Math.abs(x - place.x) > 3 || Math.abs(y - place.y) > 2) return;
    addBuff(this.hero, 'warmth', 1.5);
    if (this.isWarmed) return;
    this.isWarmed = true;
    fight.warm(this.hero);
    if (this.hero.BaseID !== ferrywoman) narrator.introduce('Waiting');
  }

  // What was seen of the stairwell stays known.
  showPlan(plan) {
    this.plan = plan;
    this.fog = this.battle.MapMgr.CurStageModel.Logic.GetComponentInChildren(CS.GamePlay.Map.FogUpdate);
    const seen = saves.active().get('stairwell');
    if (seen) this.fog.DeserializeFogData(new Uint8Array(seen));
  }

  spawn(actor) {
    if (fixtures.includes(actor.BaseID)) actor.TagMgr.AppendTag('NoDynamicDelete');  // posts stand apart, and beams turn on when nobody looks
    if (actor.BaseID === watchman) this.seat(actor);
    if (!isFoe(actor)) return;
    actor.TargetMgr.SetTarget(this.hero);
    super.spawn(actor);
    if (actor.BaseID === keeper) wound(actor, this.wound);
  }

  // Whoever comes near hears him.
  seat(npc) {
    const place = CS.Moxa.Asset.AssetHelper.InstantiatePrefab('GamePlay/Map/Element/Prefab/Stairwell/Watchman').GetComponent(CS.NpcControl);
    place.Init('Well');
    place.BindNpc(npc);
    place.ToggleFunc(true);
    this.watchman = npc;
    this.nameWatchman();
  }

  nameWatchman = () => this.watchman?.RecheckInfoBoard(true)?.ActiveTeamInfo(translate('name.watchman'));

  init() {
    super.init();
    LanguageChanged.add(this.nameWatchman);
  }

  exit() {
    LanguageChanged.remove(this.nameWatchman);
    super.exit();
  }

  // He looks at whoever is near him.
  greet() {
    const {watchman, hero} = this;
    if (!watchman || floorOf(watchman) !== floorOf(hero)) return;
    const way = hero.Position.x - watchman.Position.x;
    if (Math.abs(way) < sociable) watchman.Dir = Math.sign(way) || 1;
  }

  interact(target) {
    if (target.name !== 'IWatchman') return super.interact(target);
    if (!this.hasListened) narrator.tell('Watchman');
    this.hasListened = true;
  }

  // Those that nobody sees any more are gone, and come back as others.
  second() {
    this.monsters = this.battle.PlayerObjMgr.ActorList.filter(actor => isFoe(actor) && !actor.Attr.IsHPZero);
    const isNear = monster => floorOf(monster) === floorOf(this.hero);
    for (const monster of this.monsters) if (!isNear(monster)) monster.TargetMgr.SetTarget(null);
    this.boss = this.monsters.find(monster => monster.BaseID === keeper && !isAsleep(monster) && isNear(monster)) ?? null;
    if (this.boss) this.putOutBeam();
    this.greet();
    this.meetFerrywoman();
    this.tellOfKeeper();
    this.plan?.SetFogUpdate(this.fog);  // marks appear where the fog has gone
    super.second();
  }

  // Whoever fights the keeper has enough to look out for.
  putOutBeam() {
    const lens = this.battle.PlayerObjMgr.ActorList.find(({BaseID}) => BaseID === beam);
    if (lens && lens.ActionMgr.CurrentActionName !== 'out') lens.ActionMgr.ChangeAction('out');
  }

  // At the last of these lamps he wakes when he falls, a few times, and can go on from there another day.
  rest(lamp) {
    if (lamp.join() === this.lamp?.join()) return;
    this.lamp = lamp;
    this.keepWay();
    showTip(fill('stairwell.rest', this.wakings), 5);
  }

  keepWay() {
    const {lamp, beaten, wound, wakings: left, battle} = this, {RandSeed: seed} = battle.BattleContextBase;
    runs.descend(this.hero, {
      where: 'stairwell', lamp, beaten: [...beaten], wound, time: battle.AccumulatedFightTime, wakings: left, seed, heat: fight.heat.levels, guard: fight.guard,
    });
  }

  // The chest holds another oil each time, and more on a hard night.
  give(reward) {
    if (reward.type !== RewardType.AddBless) return super.give(reward);
    const found = oils.offer(this.hero).slice(0, 1 + fight.heat.grant(Grant.MoreEvent));
    for (const oil of found) oils.pour(this.hero, oil);
    found.forEach((oil, place) => setTimeout(() => { if (!this.isOver && !this.isLeft) showTip(oils.tellGain(oil), reading); }, place * reading * 1000));
  }

  die(dead) {
    if (dead.BaseID === keeper && !this.isKeeperDown) {
      this.isKeeperDown = true;
      this.boss = dead;  // also one who hasn't woken
      setTimeout(() => this.leavePrize(), quiet);
    }
    if (dead.IsMonster) this.wave++;
    if (isFoe(dead) && dead.BaseID !== keeper) this.beaten.push(dead.UniqueId);
    if (dead !== this.hero || !this.lamp) return super.die(dead);
    if (this.wakings === 0) return this.loseWay();
    this.isDown = true;
    for (const foe of this.monsters) addBuff(foe, 'untouchable', forever);  // nobody dies of who lies there
    setTimeout(() => this.comeBack(), fall);
  }

  leavePrize() {
    if (this.isOver || this.isLeft) return;
    this.leaveOil();
    this.openStairs('stairwell.open');
  }

  // Whoever comes to the gate before that has to know why it stays shut.
  tellOfKeeper() {
    const {x, y} = this.hero.Position;
    if (!this.isKeeperDown && !this.boss && x > gate && y < 4) showTip(translate('stairwell.keeper'), 2);
  }

  // Whoever was awake waits at his own place again, with all of his life; the keeper is so large that only half of his wounds close.
  comeBack() {
    if (this.isOver || this.isLeft) return;
    const met = this.monsters.find(({BaseID}) => BaseID === keeper);
    if (met) this.wound = woundOf(met);
    for (const foe of this.monsters) foe.DeactivateOnDeadEnd();
    this.monsters = [];
    this.boss = null;
    this.hero.Revive(CS.BattleUtils.GetFp2ForTS(...this.lamp));
    this.hero.Attr.SetHPToMax();
    this.hero.ActionMgr.ChangeAction('stand');
    this.battle.CameraDirector.TeleportToTarget();
    this.isDown = false;
    this.wakings--;
    this.keepWay();
    showTip(fill('stairwell.wakings', this.wakings), 5);
  }

  // Then it leads from the top again, with what he has found.
  loseWay() {
    runs.descend(this.hero, {where: 'stairwell', heat: fight.heat.levels, guard: fight.guard});
    super.die(this.hero);
  }

  keepPlan() { this.fog.SerializeFogData(seen => saves.active().set('stairwell', Array.from(new Uint8Array(seen)))); }
  leave() { if (!this.isOver) this.keepPlan(); }

  end(isWon) {
    this.keepPlan();
    super.end(isWon);
  }
};
