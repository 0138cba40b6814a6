const FightMode = require('GamePlay/Battle/FightMode').default;
const fight = require('lib/fight');
const oils = require('lib/oils');
const {Poison} = require('GamePlay/Battle/poison');
const {nameVictor, sumUp} = require('GamePlay/Battle/standings');
const seats = require('lib/seats');
const {showTip} = require('lib/tips');
const together = require('lib/together');
const {boundCamera} = require('lib/vistas');
const {after, fill, translate} = require('lib/window');

const doorOpens = 60;   // seconds, like the next ones
const wayOut = 3;       // at a door
const treasures = [20, 40];
const reach = 2.1;      // as wide as the gate
const chest = 900003;
const sight = {x: 12, y: 6};  // from a hero to whom his player sees
const lastLook = 1500;  // milliseconds at who has fallen
const farewell = 2000;  // until the result, once it is decided

const {AssetHelper} = CS.Moxa.Asset;
const {BattleUtils} = CS;

// Everybody against everybody, or teams, in rooms where grass hides and poison spreads. A side wins by getting out through a
// door, or as the last one that stands. All clients run this in the same steps: chance is the battle's, and the own hero counts
// only for what is seen.
exports.default = class ArenaMode extends FightMode {
  isShared = true;
  isArena = true;
  doors = [];          // {actor, place, waits: seconds that each hero has stood there}
  chests = [];         // {box, room, object: what one sees of it}
  victors = new Map(); // by whom they have beaten, none when it was the poison

  get hero() { return this.battle.PlayerSelf; }
  get players() { return together.players(this.hero); }
  get rules() { return CS.PvpGameLogic.Instance; }
  get left() { return {what: 'arena.left', count: this.heroes.length}; }
  get isOut() { return Boolean(this.rules?.selfEnd); }  // none are left once the match has closed
  get heroes() { return together.heroes().filter(hero => !isOut(hero)); }

  // Once for the battle alone, and again when everybody is there.
  init() {
    if (!this.hero) return;
    fight.place = 'shared';
    fight.begin(this.battle);
    this.poison = new Poison(this.battle.WorldMgr);
  }

  enterStage() {}

  tick(milliseconds) {
    if (!this.isRunning) this.comeIn();
    if (this.isOver) this.lookOn(milliseconds);
    else if (this.isDecided) this.end();
    else this.tellDown();
  }

  comeIn() {
    this.isRunning = true;
    this.battle.BattleStart();
    boundCamera(this.battle.WorldMgr.Stages);
    fight.uncover();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
    this.rules.ShowBoards();
    together.nameHeroes();
    together.showLives(this.players);
  }

  // All of it can be seen from the beginning.
  showMap(window) {
    this.battle.BattleScene.OnBattleUICreate(window);
    this.battle.WorldMgr.CreateMiniMapAndFog('ArenaMap');
    this.rules.InitializePvpMiniMap();
    const map = this.rules.m_minimap;
    map.m_playerCentered = true;  // it is smaller than others
    map.Mask.gameObject.SetActive(false);
    map.m_scaleAndDragHandler.EnableDrag = false;  // fingers go on steering the hero
    this.poison.showOn(map);
  }

  spawn(actor) {
    if (actor.IsMonster && actor.BaseID !== CS.PvpDefine.ExitID) this.monsters.push(actor);
  }

  second(seconds) {
    const {heroes} = this;
    if (!this.poison || this.isOver) return;
    if (treasures.includes(seconds)) this.hideTreasure();
    if (seconds === doorOpens) this.openDoor();
    this.battle.PhaseTimeOut = this.doors.length === 0 ? doorOpens : 0;  // which the display counts down
    this.poison.second(seconds, heroes, this.hero);
    this.explainReeds(heroes);
    for (const door of this.doors) this.letOut(door);
  }

  // His life is down to one point, and a bar above him runs out.
  tellDown() {
    const {hero} = this, {nearDeath: isDown} = hero;
    if (isDown === this.wasDown) return;
    this.wasDown = isDown;
    const hasMate = this.heroes.some(one => one !== hero && one.Faction === hero.Faction && !one.nearDeath);
    if (isDown) showTip(translate(hasMate ? 'arena.down.mate' : 'arena.down'), 5);
  }

  // Once each: when they hide the own hero, and when a rival whom he has just seen vanishes there.
  explainReeds(heroes) {
    const {hero, inSight = []} = this, {x, y} = hero.Position;
    const hidden = inSight.find(other => heroes.includes(other) && !other.IsVisibleGrass);
    this.inSight = heroes.filter(({IsVisibleGrass, Position: at}) => IsVisibleGrass && Math.abs(at.x - x) < sight.x && Math.abs(at.y - y) < sight.y);
    if (hidden && !this.knowsHiding) {
      this.knowsHiding = true;
      showTip(fill('arena.hides', together.nameOfHero(hidden)), 5);
    } else if (hero.GrassID > 0 && !this.isOut && !this.knowsReeds) {
      this.knowsReeds = true;
      showTip(translate('arena.hidden'), 4);
    }
  }

  die(dead, killer) {
    if (dead.PVPTreasureBox > 0 && killer) this.reward(killer);
    this.monsters = this.monsters.filter(monster => monster !== dead);
    this.removeChest(dead);
    if (dead.PVPActor && dead.Attr.IsHPZero) this.tellDefeat(dead, dead.TargetMgr.GetPvpDownAttacker() ?? killer);
    this.deadCount++;
    const watchAnother = () => { if (!this.isLeft && !this.isOver) this.rules.ChangeWatchPlayer(); };
    if (this.rules.selfEnd && this.rules.GetMainPlayer() === dead) setTimeout(watchAnother, lastLook);
  }

  // Whoever has knocked him down has beaten him. Who leaves wasn't beaten, and who comes back isn't told of each.
  tellDefeat(hero, victor) {
    this.victors.set(hero, victor);
    const {players} = this, {name, member, isOwn} = players.find(one => one.hero === hero), by = nameVictor(victor, players);
    if (member.netState === 0 && !CS.PvpDefine.IsPVPReconnect()) showTip(isOwn ? fill('arena.beatenBy', by) : fill('arena.hasBeaten', by, name));
  }

  // Their heroes stand still until they are back.
  NetPlayerStatusChanged(status) {
    if (status === 'EosOffline' && !this.isOver) showTip(translate('arena.away'));
  }

  removeChest(opened) {
    const found = this.chests.find(({box}) => box === opened);
    if (!found) return;
    this.chests = this.chests.filter(one => one !== found);
    CS.GameObject.Destroy(found.object);
  }

  get isPoisoned() { return !this.isOut && Boolean(this.poison?.hasReached(this.hero)); }

  // ---- Treasure and doors

  // What the display points to while it is outside of the picture
  get landmarks() {
    if (this.isOver) return [];
    const seen = this.rules.GetMainPlayer();
    const rivals = this.players.filter(({hero}) => hero !== seen && !isOut(hero) && hero.IsVisibleGrass && hero.IsVisibleHide);
    return [
      ...this.doors.map(({place}) => ({place, text: translate('PvpFunciton_Exitdoor'), isHelp: true})),
      ...this.chests.map(({box}) => ({place: box.Position, text: translate('arena.treasure'), isHelp: true})),
      ...rivals.map(({hero, name, seat}) => ({place: hero.Position, text: name, color: seats.color(seat)})),
    ];
  }

  hideTreasure() {
    const {treasureMap} = this.rules, isFree = room => treasureMap.get(room.RoomIndex)?.length > 0 && this.chests.every(other => other.room !== room);
    const rooms = this.poison.clean.filter(isFree), room = rooms.length > 0 && draw(rooms);
    const box = room && this.rules.CreateTreasure(chest, draw(treasureMap.get(room.RoomIndex)), 1);
    if (!box) return;
    const handle = BattleUtils.AddInteractObjOnActorBase(box, '_Treasure', 'Tip_BattleInteract');
    handle.ParamSet.Set('Owner', box);
    handle.IsAutoTrigger = true;
    this.chests.push({box, room, object: furnish(box, 'Chest')});
  }

  // Only on the device whose player does it; the box opens once the relay has told all.
  interact(target) {
    if (target.name === '_Treasure') this.hero.EnterPickState(target.ParamSet.Get('Owner'), 1);
  }

  // Each device finds the same oil in it.
  reward(hero) {
    hero.Attr.SetHPToMax();
    const [oil] = oils.offer(hero), node = oil && CS.PvpGameLogic.AddBless(hero, oil.Id, oil.Quality, true, 0);
    if (!node) return;
    oils.mix(hero, node, oil);
    if (hero === this.hero) showTip(oils.tellGain(oil), 6);
  }

  // Where nobody is near, so that all have to go there. Poison takes that room last.
  openDoor() {
    const exitsOf = room => this.rules.exitMap.get(room.RoomIndex).map(at => ({room, at, way: this.shortestWayTo(at)}));
    const {room, at} = this.poison.clean.flatMap(exitsOf).reduce((far, exit) => (exit.way > far.way ? exit : far));
    this.poison.spare(room);
    const actor = this.rules.CreateTransport(at, wayOut, false), place = actor.Position, name = translate('PvpFunciton_Exitdoor');
    this.rules.m_minimap?.RegisterNewMarkerPoint(CS.PvpMiniMapMarkerType.ExitDoor, new CS.Vector2(place.x, place.y), '', '#FFF4E0', name);
    actor.RecheckInfoBoard(true)?.ActiveTeamInfo(name);
    furnish(actor, 'Door');
    this.doors.push({actor, place, waits: new Map()});
  }

  shortestWayTo(at) {
    const {GetFloatForTS: round} = BattleUtils, x = round(at.x), y = round(at.y);
    return Math.min(...this.heroes.map(({Position}) => Math.abs(Position.x - x) + Math.abs(Position.y - y)));
  }

  free(hero, door) {
    this.rules.PlayerExitFromDoor(hero, door);
    if (hero === this.hero) showTip(translate(this.fate));
    together.showLife(hero, false);
  }

  letOut({actor, place, waits}) {
    for (const hero of this.heroes) {
      const isNear = Math.abs(hero.Position.x - place.x) < reach && Math.abs(hero.Position.y - place.y) < reach;
      const before = waits.get(hero.UniqueId) ?? 0, now = isNear ? before + 1 : 0;
      waits.set(hero.UniqueId, now);
      if (hero === this.hero && now === 1) this.rules.EnterTransport(wayOut, actor.UniqueId);
      if (hero === this.hero && now < before) this.rules.ExitTransport();
      if (now === wayOut) this.free(hero, actor);
      else if (hero === this.hero && now > 0) showTip(fill('arena.stay', wayOut - now), 1.2);
    }
  }

  // ---- The end

  // Nobody is left, or only one side, and all others have fallen.
  get isDecided() {
    const [first] = this.heroes;
    return !first || together.heroes().every(hero => hero.Faction === first.Faction || hasFallen(hero));
  }

  get fate() {
    if (this.hero.PVPExit) return 'watch.free';
    return isOut(this.hero) && !this.isWon ? 'watch.fallen' : 'watch.last';  // the others of a team may have won
  }
  get watched() { return this.rules.curWatchPlayer; }
  get mayChoose() { return this.heroes.length > 1; }
  watchAnother() {
    const {heroes, watched} = this;
    this.rules.SetWatchPlayer(after(watched, heroes));
  }

  get spared() { return this.heroes; }  // not everybody has won

  // In the same step for all.
  end() {
    const {isWon, summary, record} = sumUp(this.hero, this.players, this.victors, this.battle.FightTime, this.fate);
    Object.assign(this, {summary, record});
    this.battle.PhaseTimeOut = 0;
    super.end(isWon);
    showTip(isWon ? translate(this.fate) : `${record}`, farewell / 1000);
  }

  concludeAfter() { this.lastLook = farewell; }

  // Nobody is gone before all have seen how it has ended.
  lookOn(milliseconds) {
    if (this.lastLook <= 0) return;
    this.lastLook -= milliseconds;
    if (this.lastLook <= 0) this.rules.RequestQuitFight(0);
  }

  conclude() {
    if (!this.isConcluded) super.conclude();
    this.isConcluded = true;
  }

  leave() {
    this.hasGivenUp = true;
    this.rules.QuitFight(0);
  }
  onClosed() { this.conclude(); }
  QuitToLobby() {
    if (this.hasGivenUp) return;
    this.end();
    this.conclude();
  }
  OnPlayerExitSucceed() { if (!this.isOver) this.rules.ChangeWatchPlayer(); }
  ShowOneLineTip(text) { if (!this.isOver) showTip(text); }
};

const isOut = hero => hero.PVPExit || hero.Attr.IsHPZero;
const hasFallen = hero => !hero.PVPExit && hero.Attr.IsHPZero;

const draw = list => list[BattleUtils.RandomRangeInt(0, list.length)];

// Stands where such an actor is; bodies are used again by others.
function furnish({Position: {x, y}}, prefab) {
  const object = AssetHelper.InstantiatePrefab(`GamePlay/Map/Element/Prefab/Arena/${prefab}`);
  object.transform.position = new CS.Vector3(x, y, 0);
  return object;
}
