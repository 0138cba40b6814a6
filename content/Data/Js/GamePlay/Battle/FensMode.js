// The fens: a world of rooms. A lamp goes on where nothing lives any more, and all lamps have to. Teams of several devices run it, too:
// what happens in a step goes by `rooms`, `visitorOf` and `team`, since `hero` and the current room are others on each device.

const FightMode = require('GamePlay/Battle/FightMode').default;
const book = require('lib/book');
const {addBuff, forever} = require('lib/buffs');
const coats = require('lib/coats');
const {Daylight} = require('lib/daylight');
const {Device} = require('lib/devices');
const events = require('lib/events');
const fight = require('lib/fight');
const {player} = require('lib/files');
const {harden, isAsleep, woundOf} = require('lib/foes');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const lamps = require('lib/lamps');
const lore = require('lib/lore');
const meeting = require('lib/meeting');
const narrator = require('lib/narrator');
const {Nerves} = require('lib/nerves');
const oils = require('lib/oils');
const {Onward} = require('lib/onward');
const {Planks} = require('lib/planks');
const passages = require('lib/passages');
const plunge = require('lib/plunge');
const question = require('lib/question');
const runs = require('lib/runs');
const saves = require('lib/saves');
const {Sign} = require('lib/sign');
const sounds = require('lib/sounds');
const {showTip} = require('lib/tips');
const {Trials} = require('lib/trials');
const {Vistas, boundCamera} = require('lib/vistas');
const {fill, later, list, translate} = require('lib/window');

const bruteId = 900002, large = [bruteId, 900005];
const light = ['small', 'fly', 'pond'];  // kinds of foes that one meets first
const old = 6;  // lamps, after which blows no longer stop whoever is large; fewer where more blows fall
const inSight = 7.5;
const apart = 2.5, elbow = 1;  // from whom a film shows to the hero, and to others
const lampSight = {x: 7, y: 4};  // from a lamp to who comes to it
const arrival = 4;  // seconds, until those who are there notice who has come
const closeUp = 4;  // from the hero to the camera, when a film begins
const growth = {bite: 1.6, life: 3.6, guard: 0.55, crowd: 0.3};  // of monsters, until the last lamp; life grows late, as oils do. Its guard bites hard by himself
const wealth = {growth: 0.05, least: 0.75};  // of the life of who has a bar of his own: for each level of oil beyond one for each lamp
const dusk = 0.4;  // of a night's heat, before the first lamp burns
const layout = 'Fens';
const pool = 'fens';
const linked = 2;  // lamps, between which one can travel
const bright = 3;  // lamps that wake what is in a hero
const scores = {BaseScore: 50, FullScore: 60};  // what the monsters of a room are worth, before its share of them
const kinds = CS.EExploreDungeonRoomDetailType;
const withLamp = [kinds.Normal, kinds.EliteJump, kinds.RestJump, kinds.GambleJump, kinds.ShopJump, kinds.BigBossJump];
const withoutOil = [kinds.RestJump, kinds.ShopJump];  // they have something else
const {EHeatPunishType: Punish, EHeatEffectType: Grant} = CS;
const lampPrefab = 'GamePlay/Map/Element/Prefab/Fens/Lamp';
const flare = 1.5;      // seconds in which a lamp flares up, and nothing covers it
const wayToLast = 900, triumph = 4500;  // milliseconds, until the picture is at the last one, and until the result covers it
const rest = 3;  // seconds without enemies, until the fallen get up
const wary = 3;  // lamps, after which more foes want to be struck in the right moment, or from behind
const entrance = [5, 2.05];
const spring = {id: 1, prefab: 'GamePlay/Map/Element/Prefab/Fens/Spring', above: 2};  // so far above it stands its mark
const usual = {x: 2.9, y: 2};  // where something stands in a room that has no place for it

const regionsOf = ({Model: {Logic}}) => [...Logic.GetComponentsInChildren(CS.SpawnRegionByPoolAndScore, true)];

exports.default = class FensMode extends FightMode {
  progress = 'fens.rooms';
  air = 'sfx_fens_loop';
  ground = 'moss';
  here = 0;  // seconds since he came
  calm = 0;  // in which somebody lies there and nobody bites the others
  offers = [];  // windows that whoever has lit a lamp will see
  refuge;  // where whoever goes on begins: at the lamp that he lit last
  signs = [];  // that nobody has come to yet
  wound = 0;  // the share of its life that the guard of the last lamp lacks when it wakes
  furniture = [];  // of the rooms, which it doesn't belong to
  beaten = new Set();  // kinds of foes

  enterStage() {
    CS.BattleUtils.InitBattleRandom(this.battle.BattleContextBase.RandSeed);
    const {run} = fight;
    this.open(run);
    this.hero = this.createHero(...this.refuge);
    this.wake(run?.nerves);
    this.offers = [...run?.offers ?? []];
    if (run) [run, run.partner].forEach((saved, seat) => saved && runs.wake(this.team[seat], saved));
    this.battle.AccumulatedFightTimeBase = run?.time ?? 0;
    this.battle.WorldMgr.ForceRefreshRoomStatus();  // the camera stands on the ground of a room that is awake
    this.battle.CameraDirector.TeleportToTarget();
    this.battle.BattleStart();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
  }

  // The fens, anew or as they were left.
  open(left) {
    const world = this.battle.WorldMgr, run = left?.world ? runs.mend(left) : left;
    Object.assign(this, {here: 0, litAt: undefined, trials: new Trials(this), onward: new Onward(this), daylight: new Daylight(), furniture: []});
    this.heat = new heat.Heat(run?.heat);
    this.saved = run?.world && runs.world(run);
    this.openRooms(world);
    this.placeLamps(world, run?.dark);
    this.crowdRooms(world);
    this.refuge = this.findRefuge(world, run?.place ?? entrance);
    this.planks = new Planks(world.Stages);
    this.vistas = new Vistas(world.Stages);
    this.placeSpring(run?.spring);
    this.events = run?.events ?? this.heat.grant(Grant.MoreEvent);
    this.met = [...run?.met ?? (this.isShared ? [] : events.recent())];
    this.signs = [...run?.signs ?? []].map(sign => this.placeSign(sign));
    this.hasHeard = Boolean(this.saved);
    this.hasMetBrute = Boolean(run?.hasMetBrute) || bruteId in book.read().beaten;
    this.hasLearned = Boolean(run?.hasLearned);
    this.wound = run?.wound ?? 0;
  }

  // Those who go through them
  wake(nerves) {
    this.team.forEach(heroes.steel);
    if (this.wave >= bright) this.team.forEach(heroes.awaken);
    this.nerves = new Nerves(this.team, nerves);
  }

  // Nobody has an oil yet when the night begins, so it comes into its heat with the lamps.
  heatBy(punishment) { return this.heat.punish(punishment) / 100 * (dusk + (1 - dusk) * Math.min(1, 2 * this.rage)); }

  // Where more monsters are wanted, a room that wakes is worth more of them, and its regions hold more.
  crowdRooms({ScoreLogic, Stages}) {
    const more = 1 + this.heatBy(Punish.MoreMonster) + growth.crowd * this.rage;
    for (const [kind, score] of Object.entries(scores)) ScoreLogic[kind] = Math.round(score * more);
    if (this.wave < wary) return;
    for (const region of Stages.flatMap(regionsOf)) {
      const {RandCates: some} = region;
      if (some.Count > 1) region.RandCates = [...some].map(kind => (kind === 'small' ? 'guard' : kind));
    }
  }

  openRooms(world) {
    const most = 1 + this.heat.punish(Punish.MoreMonster) / 100 + growth.crowd;
    this.crowdRooms(world);
    world.InstantiateRoomModelsFromRoomStSave(this.saved?.Rooms ?? this.layOut());
    for (const region of world.Stages.flatMap(regionsOf)) region.MaxCount = Math.ceil(region.MaxCount * most);
    const early = this.isFamiliar ? light : light.slice(0, 1);
    for (const region of world.Stages.filter(({SaveData}) => this.isNearStart(SaveData)).flatMap(regionsOf)) region.RandCates = early;
    CS.WorldMgrUtils.ResetWorldMoveBounds();
    boundCamera(world.Stages);
  }

  // Whoever has been there meets more than mosslings at once. Of a team nobody knows what the others have seen.
  get isFamiliar() { return !this.isShared && bruteId in book.read().beaten; }

  // Up to what lies beyond the first way
  isNearStart({RoomDetailType: kind, ParentRoomId}) {
    const {WorldMgr: world} = this.battle, way = world.GetRoomSaveDataById(ParentRoomId);
    return kind === kinds.Start || (Boolean(way) && world.GetRoomSaveDataById(way.ParentRoomId)?.RoomDetailType === kinds.Start);
  }

  placeLamps(world, dark) {
    const rooms = world.Stages.filter(({RoomDetailType: kind}) => withLamp.includes(kind)).map(room => room.RoomId);
    this.waveCount = rooms.length;
    this.dark = new Set(rooms.filter(id => dark?.includes(id) ?? true));  // a saved room may be gone since an update
    this.wave = this.waveCount - this.dark.size;
    this.lamps = new Map(rooms.map(id => [id, this.placeLamp(world.GetRoomModelById(id))]));
    for (const room of world.Stages) this.markLamp(room);
    for (const id of rooms) this.showLamp(id);
  }

  // Where its stage has room for it now: a saved one may have been built otherwise.
  placeLamp({GlobalRect: {x, y}, ModelBrief}) {
    const [at] = [...ModelBrief.GetMapObjsByType(CS.MapObjectType.TransPoint)];
    return this.furnish(lampPrefab, {x: x + at.x, y: y + at.y});
  }

  furnish(prefab, {x, y}) {
    const place = CS.Moxa.Asset.AssetHelper.InstantiatePrefab(prefab).transform;
    place.position = new CS.Vector3(x, y, 0);
    this.furniture.push(place);
    return place;
  }

  // At the lamp of that room
  findRefuge(world, [x, y]) {
    const room = world.Stages.find(({GlobalRect}) => GlobalRect.Contains(new CS.Vector2(x, y)));
    return this.lamps.has(room?.RoomId) ? this.besideLamp(room.RoomId) : [x, y];
  }
  besideLamp(room) {
    const {x, y} = this.lamps.get(room).position;
    return [x, y + 0.05];
  }

  // Besides its lamp
  placeOfFind({GlobalRect: {x, y}, ModelBrief}) {
    const place = [...ModelBrief.GetMapObjsByType(CS.MapObjectType.BornPos)][0] ?? usual;
    return {x: x + place.x, y: y + place.y};
  }

  // The map leads out of no fight.
  get canTravel() { return !this.isOver && !this.hasCompany(); }

  // The map has flames where one could travel to; here these are the lamps.
  markLamp({RoomId, SaveData, GlobalRect}) {
    const place = this.lamps.get(RoomId)?.position;
    SaveData.TransferPointEnable = Boolean(place);
    if (place) Object.assign(SaveData, {TransferPointLocalPosX: place.x - GlobalRect.x, TransferPointLocalPosY: place.y - GlobalRect.y});
  }

  showLamp(room) {
    const isLit = !this.dark.has(room), {WorldMgr: world} = this.battle;
    lamps.show(this.lamps.get(room), isLit);
    world.GetRoomModelById(room).SaveData.TransferPointActivate = isLit;
    world.MiniMap?.SetRoomMarkerStatus(room, CS.MinimapRoomMarkerStatus.Normal);
  }

  placeSpring(left) {
    this.spring = new Device(spring.id, left);
    const {Stages: rooms} = this.battle.WorldMgr;
    this.springRoom = rooms.find(({RoomDetailType: kind}) => kind === kinds.RestJump) ?? rooms[0];
    this.springPlace = this.placeOfFind(this.springRoom);
    this.furnish(spring.prefab, this.springPlace);
    this.springMark = undefined;  // each battle has a map of its own
  }

  // On the map from when somebody has been there, until it is dry.
  markSpring() {
    const {MiniMap: map} = this.battle.WorldMgr, {RoomId, SaveData, GlobalRect} = this.springRoom;
    if (!map || !SaveData.Visited) return;
    if (!this.springMark) {
      const {x, y} = this.springPlace, place = new CS.Vector2(x - GlobalRect.x, y - GlobalRect.y + spring.above);
      this.springMark = map.AddMarker(map.FindByRoomId(RoomId), place, CS.WorldMinimapMarkerType.None);
      this.springMark.SetIcon('UI/Atlas/Fight/Fight', 'ImgMapSpring', lamps.lit);
    }
    this.springMark.gameObject.SetActive(this.spring.left > 0);
  }

  placeSign(sign) { return new Sign(sign, this.furnish(events.prefab(sign.event), sign)); }

  get landmarks() {
    const signs = this.signs.flatMap(sign => sign.landmarksFor(this.hero));
    const place = this.onward?.place;
    return place ? [...signs, {place, text: translate('fens.next'), isHelp: true}] : signs;
  }

  comeToSign() {
    const sign = this.signs.find(one => one.isReachedBy(this.hero));
    if (!sign || this.isFlaring || this.hasCompany()) return;
    if (!CS.Moxa.UI.UIManager.Instance.IsTopWindow('Fight', true)) return;
    this.leaveSign(sign);
    this.ask(sign.ask(this));
  }

  leaveSign(sign) {
    this.signs = this.signs.filter(one => one !== sign);
    sign.dim();
  }

  // What has come of a choice, in his words whose device it is
  get reader() { return this.hero; }
  report(told) { showTip(told, 6); }

  // One that is poured in at once
  findOil() {
    const [oil] = oils.offer(this.hero);
    if (oil) this.pourIn(oil);
    return oil;
  }

  // Who is asked what to do there
  get guests() { return this.team; }

  interact({name}) { this.hasCome = name === 'Spring'; }

  // Nobody drinks while something bites, nor means to who is pushed there or walks past.
  stopAtSpring() {
    if (!this.hasCome || this.battle.InteractableObj?.name !== 'Spring' || !this.guests.every(hero => hero.Attr.IsHPZero || heroes.isResting(hero))) return;
    if (this.isOver || this.hasCompany(this.guests) || !CS.Moxa.UI.UIManager.Instance.IsTopWindow('Fight', true)) return;
    this.hasCome = false;
    if (this.spring.isNeeded(this)) this.ask(this.spring.ask(this), 'spring');
    else showTip(translate(this.spring.left > 0 ? 'device.later' : 'device.dry'), 4);
  }

  // Whoever is offered calm for the first time reads what it is good for.
  ask(about) {
    const isOfNerves = about.choices.some(({gains = []}) => gains.some(({what}) => what === 'event.nerves'));
    question.ask({...about, note: isOfNerves && this.nerves.learn()});
  }

  layOut() {
    return CS.WorldMgrRandomRoomGen.CreateWorldFromPaintedWorld(layout, new CS.WorldGenInputParams(), this.battle, pool).RoomsStList;
  }

  // Whoever leaves may go on later, unless nothing has happened yet.
  leave() { if (!this.isOver && (this.beaten.size > 0 || this.team.some(hero => oils.pack(hero).length > 0))) this.save(); }
  save() { runs.save(this); }
  forget() { runs.forget(); }

  end(isWon) {
    const mayReturn = !isWon && this.isBeforeLast;
    if (!mayReturn) this.forget();
    super.end(isWon);
    if (isWon) this.record = this.keepNight();
    if (!this.isForsaken) this.tale = lore.tell(this);
    if (mayReturn) this.leaveWayBack();
    else if (!isWon && !this.isShared) this.tale.push(later(() => translate(this.dark.size > 1 ? 'fens.noReturn' : 'fens.unpaid')));
  }

  // Nobody who has come so far has to begin anew, as long as he can pay for it. He begins at the burning lamp that is nearest to the last one.
  get isBeforeLast() { return this.dark.size === 1 && this.team.every(runs.spentBy); }
  leaveWayBack() {
    const spent = this.team.map(hero => runs.spentBy(hero).Id);
    const guard = this.monsters.find(monster => this.trials.isGuard(monster) && !isAsleep(monster));
    if (guard) this.wound = woundOf(guard);
    const [last] = this.dark, burning = [...this.lamps.keys()].filter(id => id !== last);
    this.refuge = this.besideLamp(passages.nearest(this.battle.WorldMgr, last, burning).id);
    this.hasLearned = true;
    runs.saveFallen(this);
    const cost = later(() => fill('fens.return', list(spent.map(id => translate(`oils.${id}`)))));
    const left = this.wound > 0 && later(() => fill('fens.wound', Math.round(100 * (1 - this.wound))));
    this.tale = [cost, left, ...this.tale];
  }

  // For each hero who was played here, with the coats that it brings him.
  keepNight() {
    const played = this.isShared ? [this.hero] : this.team, before = played.map(({BaseID}) => heat.hardest(BaseID));
    const better = played.map(hero => heat.win(hero, this.heat)).indexOf(true);
    if (better < 0) return undefined;
    const {BaseID: id} = played[better], won = coats.wonBetween(id, before[better], this.heat.level);
    return later(() => [heat.tellHardest(id), ...won.map(coat => fill('coat.won', translate(`coat.${id}.${coat}`)))].join('\n'));
  }

  skipFilm() { meeting.skip(); }

  exit() {
    this.skipFilm();
    this.daylight?.stop();
    super.exit();
  }

  win() {
    saves.active().set('fens', 'lit');
    super.win();
  }

  // One after the other, when nothing else is open.
  offer() {
    const windows = CS.Moxa.UI.UIManager.Instance;
    if (this.offers.length === 0 || this.isFlaring || !windows.IsTopWindow('Fight', true)) return;
    this.offers.shift();
    this.oils = oils.offer(this.hero, lore.known());  // now, since the window may take a while to come
    fight.hold(true);
    windows.AcquireWindow('Oils');
  }

  showMap(window) {
    this.battle.BattleScene.OnBattleUICreate(window);
    this.battle.WorldMgr.CreateMiniMapAndFog();
    if (this.saved) this.battle.WorldMgr.FogOfWar.Load(this.saved.MapFog);
  }

  // Those of rooms that fall asleep are gone, and their objects come back as others. Who sleeps himself is only a part of the place.
  lookAround() {
    this.monsters = this.battle.PlayerObjMgr.ActorList.filter(actor => actor.IsMonster && !actor.Attr.IsHPZero && !isAsleep(actor));
  }

  spawn(player) {
    if (player.IsMonster) {
      this.sendAt(player, this.monsters.length);
      this.standBeside(player);
      if (player.Caster) player.GroupID = player.Caster.GroupID;  // who was called lives where he was called from
      if (!this.trials.isGuard(player)) {
        if (isAsleep(player)) player.ActionMgr.ChangeAction('rest');
        else this.harden(player);
      }
      if (this.here < arrival) addBuff(player, 'unaware', arrival - this.here);
    }
    this.lookAround();
  }

  // Crowded rooms have fewer places than monsters: one to two steps away, towards the middle, everybody is seen.
  standBeside(monster) {
    this.lookAround();  // who was known before may be of a stage that has begun anew
    const {x, y} = monster.Position, room = this.battle.WorldMgr.FindRoomByPos(monster.PositionFp);
    const isNear = ({Position: at}) => Math.abs(at.x - x) < elbow / 2 && Math.abs(at.y - y) < elbow / 2;
    const company = this.monsters.filter(other => other !== monster && isNear(other)).length;
    if (!room || company === 0) return;
    const way = Math.sign(room.GlobalRect.center().x - x) || 1;
    monster.PositionFp = CS.BattleUtils.GetFp2ForTS(x + way * company * 1.3 * elbow, y);
  }

  // With each lamp that burns, what is left of the dark lives longer and bites harder.
  get rage() { return this.wave / (this.waveCount || 1); }
  biteBy(growth) { return this.heatBy(Punish.MonsterAtkUp) + growth * this.rage; }
  get bite() { return this.biteBy(growth.guard); }  // of the guard
  harden(monster) {
    harden(monster, {bite: this.biteBy(growth.bite), life: (1 + growth.life * this.rage ** 2) * this.crowd - 1});
    if (this.wave > old / this.crowd && large.includes(monster.BaseID)) addBuff(monster, 'steadfast', forever);
  }

  get mates() { return this.standing.filter(hero => hero !== this.battle.PlayerSelf); }
  get lead() {
    const levels = this.team.reduce((sum, hero) => sum + oils.levelsOf(oils.pack(hero)), 0) / this.team.length;
    return Math.max(wealth.least, 1 + wealth.growth * (levels - this.wave));
  }
  get crowd() { return 1; }  // how many times as strong those are who go there

  // Where they are
  get rooms() { return [this.battle.WorldMgr.CurrentRoom].filter(Boolean); }
  // For whom others come to a room
  visitorOf() { return this.hero; }

  tick() { this.goAround(); }

  goAround() {
    this.look();
    this.daylight.shine();
    if (this.signs.length > 0 && !this.isOver) this.comeToSign();
  }

  look() { this.vistas.show(this.battle.PlayerSelf.Position, this.standing.map(({Position}) => Position)); }

  second() {
    this.here++;
    this.lookAround();
    if (!this.monsters.includes(this.boss)) this.boss = null;
    this.trials.second(this);
    this.lightForsaken();
    this.tellOfLair();
    this.meetFirstBrute();
    const isDark = this.rooms.some(({RoomId}) => this.dark.has(RoomId));
    const isTold = meeting.isShown() || this.isOver || this.boss;  // before a boss nobody finds a lamp to rest at
    if (!isTold) this.feel(this.rooms);
    this.daylight.follow(this.rage, this.nerves.fear);
    if (!isDark) this.planks.second(this.hero);
    plunge.second(this.hero);
    this.markSpring();
    this.onward.second(isDark || super.isHunted);
    this.listen();
    this.offer();
    this.stopAtSpring();
    super.second();
    this.raiseFallen();
  }

  // What the rooms do to their nerves
  feel(rooms) {
    this.nerves.second(rooms.some(({RoomId}) => this.dark.has(RoomId)), rooms.length > 0 && rooms.every(({RoomId}) => this.lamps.has(RoomId)));
  }

  // Of several, in their own way. Nobody who held out has less life then than who fell.
  raiseFallen() {
    const {standing} = this, isQuiet = standing.length < this.team.length && !this.hasCompany(standing);
    this.calm = isQuiet ? this.calm + 1 : 0;
    if (this.calm < rest || this.isOver) return;
    this.calm = 0;
    this.helpUp();
    this.standing.forEach(runs.refresh);
  }

  // By the map.
  travel(x, y) {
    player().set('hasTravelled', true);
    this.goTo(x, y);
  }

  goTo(x, y) {
    this.battle.PlayerSelf.PositionFp = CS.BattleUtils.GetFp2ForTS(x, y);
    this.arrive();
  }

  arrive() {
    this.battle.WorldMgr.ForceRefreshRoomStatus();
    this.battle.CameraDirector.TeleportToTarget();
  }

  get isHunted() { return this.here > arrival && super.isHunted; }

  // On the way to the first lamp, the first time that somebody goes there.
  listen() {
    if (this.hasHeard || this.isOver || this.here <= arrival || this.monsters.length > 0) return;
    this.hasHeard = true;
    narrator.introduce('Fens');
  }

  // The film begins where the camera is.
  isFollowed() {
    return !this.battle.CameraDirector || Math.abs(this.battle.CameraDirector.transform.position.x - this.hero.Position.x) < closeUp;
  }

  // Its name stands above it, for whoever sees it from the same ground, apart from others. The film cuts no blow in two.
  meetFirstBrute() {
    const {x, y} = this.hero.Position, near = this.monsters.filter(({Position: at}) => Math.abs(at.x - x) < inSight && Math.abs(at.y - y) < 3);
    const brute = near.find(({BaseID, Attr, Position: at}) => BaseID === bruteId && Attr.IsHpMax && at.x > x + apart && Math.abs(at.y - y) < 1);
    if (this.hasMetBrute || !brute) return;
    const isHidden = near.some(other => other !== brute && Math.abs(other.Position.x - brute.Position.x) < elbow);
    const isFought = near.some(({ActionMgr}) => ActionMgr.CurrentActionType === CS.ActionType.Attack);
    if (isHidden || isFought || !this.isFollowed()) return;
    this.hasMetBrute = true;
    meeting.show(this.hero, brute);
  }

  die(dead) {
    this.note(dead);
    if (dead === this.hero) return this.lose();
    if (dead === this.boss) this.fell(dead);
    this.lookAround();
    this.lightIfFree(dead.GroupID);
  }

  // What will be told of it
  note(dead) { if (dead.IsMonster) this.beaten.add(dead.BaseID); }

  // Where nothing lives, a lamp waits for who comes to it.
  lightForsaken() {
    const {WorldMgr: world} = this.battle, {Active} = CS.WorldRoomLogicStatus;
    for (const id of [...this.dark]) {
      const room = world.GetRoomModelById(id), lamp = this.lamps.get(id).position, {x, y} = this.visitorOf(room).Position;
      if (room.Status === Active && Math.abs(lamp.x - x) < lampSight.x && Math.abs(lamp.y - y) < lampSight.y) this.lightIfFree(id);
    }
  }

  lightIfFree(room) {
    if (this.isOver || this.monsters.some(({GroupID}) => GroupID === room) || !this.dark.has(room) || this.isGuarded(room) || this.trials.begin(this, room)) return;
    this.dark.delete(room);
    this.daylight.calm();
    this.refuge = this.besideLamp(room);
    this.wave = this.waveCount - this.dark.size;
    if (this.dark.size > 0) return this.light(room);
    this.last = room;
    this.battle.TriggerBattleWin();
  }

  // The last lamp wants to be the last.
  isGuarded(room) {
    return this.dark.size > 1 && this.battle.WorldMgr.GetRoomModelById(room).RoomDetailType === kinds.BigBossJump;
  }

  tellOfLair() {
    const here = this.battle.WorldMgr.CurrentRoom?.RoomId;
    if (this.knowsLair || !this.dark.has(here) || !this.isGuarded(here)) return;
    this.knowsLair = true;
    showTip(translate('fens.lair'), 5);
  }

  get isFlaring() { return this.battle.AccumulatedFightTime - this.litAt < flare; }

  flareUp(room) {
    this.litAt = this.battle.AccumulatedFightTime;
    this.showLamp(room);
    this.playEffect('role/flare', this.lamps.get(room).Find('Light'));
    sounds.play('sfx_lamp');
  }

  // The picture goes to the last lamp. It flares up, and it gets day.
  showWinner() {
    const lamp = this.lamps.get(this.last);
    if (!lamp) return super.showWinner();
    this.lookAt(lamp);
    setTimeout(() => {
      if (this.isLeft) return;
      this.flareUp(this.last);
      lamp.Find('Dawn').gameObject.SetActive(true);
      this.daylight.rise();
    }, wayToLast);
  }

  get farewell() { return this.isWon ? triumph : super.farewell; }

  // Most lamps bring oil. What else one finds shows itself in their light, in more rooms where it is hot.
  light(room) {
    const model = this.battle.WorldMgr.GetRoomModelById(room), {RoomDetailType: kind} = model;
    this.flareUp(room);
    this.crowdRooms(this.battle.WorldMgr);
    this.onward.begin();
    this.nerves.breathe();
    if (this.wave === bright) {
      this.team.forEach(heroes.awaken);
      showTip(translate('glow.lit'), 4);
    }
    if (!withoutOil.includes(kind)) this.bringOil();
    if (kind === kinds.ShopJump) this.show(events.drawChest(this.met), model);
    else if (kind === kinds.GambleJump) this.show(events.draw(this.met), model);
    else if (kind === kinds.Normal && this.wave % 2 === 0 && this.events > 0) {
      this.events--;
      this.show(events.draw(this.met), model);
    }
    this.save();  // the device may fall silent before the player leaves
  }

  bringOil() { this.offers.push('oil'); }

  show(event, room) {
    this.signs.push(this.placeSign({event, ...this.placeOfFind(room)}));
    this.met.push(event);
    if (!this.isShared) events.remember(this.met);
  }
};
