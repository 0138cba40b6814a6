const FightMode = require('GamePlay/Battle/FightMode').default;
const fight = require('lib/fight');
const oils = require('lib/oils');
const together = require('lib/together');
const {translate} = require('lib/window');

const poisonStarts = 45, poisonSpreads = 20;  // seconds
const poisonDamage = 4;                       // a second
const doorOpens = 60;
const wayOut = 3;                             // seconds at a door
const reach = 1.5;
const treasures = [20, 40];
const lastLook = 1500;  // milliseconds at who has fallen

const {BattleUtils} = CS;

// Everybody against everybody, in rooms where grass hides and poison spreads. One wins by getting out through a door. All
// clients run this in the same steps: chance is the battle's, and the own hero counts only for what is seen.
exports.default = class ArenaMode extends FightMode {
  isShared = true;
  isArena = true;
  doors = [];          // {actor, waits: seconds that each hero has stood there}
  clean = undefined;   // rooms without poison

  get hero() { return this.battle.PlayerSelf; }
  get players() { return together.players(this.hero).filter(({isOwn}) => isOwn); }  // nobody tells who the others are
  get rules() { return CS.PvpGameLogic.Instance; }
  get left() { return {what: 'arena.left', count: this.heroes.length}; }
  get isOut() { return this.rules.selfEnd; }
  get heroes() { return together.heroes().filter(hero => !isOut(hero)); }

  // Once for the battle alone, and again when everybody is there.
  init() {
    if (!this.hero) return;
    fight.place = 'shared';
    fight.begin(this.battle);
    this.clean = [...this.battle.WorldMgr.Stages];
  }

  enterStage() {}

  tick() {
    if (this.isRunning) return;
    this.isRunning = true;
    this.battle.BattleStart();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
    this.rules.ShowBoards();
  }

  showMap(window) {
    this.battle.BattleScene.OnBattleUICreate(window);
    this.battle.WorldMgr.CreateMiniMapAndFog('ArenaMap');
    this.rules.InitializePvpMiniMap();
    this.rules.m_minimap.m_playerCentered = true;  // it is smaller than others
  }

  spawn(actor) {
    if (actor.IsMonster && actor.BaseID !== CS.PvpDefine.ExitID) this.monsters.push(actor);
  }

  second(seconds) {
    if (!this.clean) return;
    if (treasures.includes(seconds)) this.hideTreasure();
    if (this.doors.length === 0 && (seconds >= doorOpens || this.heroes.length === 1)) this.openDoor();
    this.battle.PhaseTimeOut = this.doors.length === 0 ? doorOpens : 0;  // which the display counts down
    if (seconds >= poisonStarts && (seconds - poisonStarts) % poisonSpreads === 0) this.poison();
    this.hurtThePoisoned();
    for (const door of this.doors) this.letOut(door);
  }

  die(dead, killer) {
    if (dead.PVPTreasureBox > 0 && killer) this.reward(killer);
    this.monsters = this.monsters.filter(monster => monster !== dead);
    this.deadCount++;
    if (this.rules.selfEnd && this.rules.GetMainPlayer() === dead) setTimeout(() => !this.isLeft && this.rules.ChangeWatchPlayer(), lastLook);
  }

  // ---- Poison takes one room after the other, but for the last

  poison() {
    if (this.clean.length > 1) take(this.clean).CreatePoison();
  }

  hurtThePoisoned() {
    for (const hero of this.heroes) {
      const room = this.battle.WorldMgr.FindRoomByPos(hero.PositionFp);
      if (room?.PoisonState !== 2) continue;
      BattleUtils.ActorDirectDamage(null, hero, BattleUtils.GetFpForTS(poisonDamage), CS.EAttrElementType.None);
    }
  }

  // ---- Treasure and doors

  findPlace(places) {
    const rooms = this.clean.map(room => places.get(room.RoomIndex)).filter(found => found?.length > 0);
    return rooms.length > 0 ? take([...take(rooms)]) : undefined;
  }

  hideTreasure() {
    const place = this.findPlace(this.rules.treasureMap), box = place && this.rules.CreateTreasure(900003, place, 1);
    if (box) BattleUtils.AddInteractObjOnActorBase(box, '_Treasure', 'Tip_BattleInteract').ParamSet.Set('Owner', box);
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
    node.Icon = oils.icon(oil);
    if (hero === this.hero) CS.Moxa.UI.UIManager.Instance.ShowTips(oils.describe(oil).name, 3);
  }

  openDoor() {
    const place = this.findPlace(this.rules.exitMap);
    const actor = place && this.rules.CreateTransport(place, wayOut, true);
    if (actor) this.doors.push({actor, waits: new Map()});
  }

  letOut({actor, waits}) {
    for (const hero of this.heroes) {
      const isNear = Math.abs(hero.Position.x - actor.Position.x) < reach && Math.abs(hero.Position.y - actor.Position.y) < reach;
      const before = waits.get(hero.UniqueId) ?? 0, now = isNear ? before + 1 : 0;
      waits.set(hero.UniqueId, now);
      if (hero === this.hero && now === 1) this.rules.EnterTransport(wayOut, actor.UniqueId);
      if (hero === this.hero && now < before) this.rules.ExitTransport();
      if (now === wayOut) this.rules.PlayerExitFromDoor(hero, actor);
    }
  }

  // ---- The end

  get fate() { return this.hero.PVPExit ? 'watch.free' : 'watch.fallen'; }
  get watched() { return this.rules.curWatchPlayer; }
  get mayChoose() { return this.heroes.length > 1; }
  watchAnother() {
    const {heroes, watched} = this;
    this.rules.SetWatchPlayer(heroes[(heroes.indexOf(watched) + 1) % heroes.length]);
  }

  end(isWon) {
    const free = together.players(this.hero).filter(({hero}) => hero.PVPExit).map(({name}) => name);
    if (free.length > 0) this.record = translate('arena.free').replace('{0}', free.join(', '));
    super.end(isWon);
  }

  leave() { this.rules.QuitFight(0); }
  QuitToLobby() { this.end(this.hero.PVPExit); }
  OnPlayerExitSucceed() { this.rules.ChangeWatchPlayer(); }
};

const isOut = hero => hero.PVPExit || hero.Attr.IsHPZero;

function take(list) {
  const [taken] = list.splice(BattleUtils.RandomRangeInt(0, list.length), 1);
  return taken;
}
