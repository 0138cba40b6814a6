// The fens: a world of rooms. A lamp goes on where nothing lives any more, and all lamps have to.

const FightMode = require('GamePlay/Battle/FightMode').default;
const book = require('lib/book');
const {Device} = require('lib/devices');
const events = require('lib/events');
const fight = require('lib/fight');
const {harden} = require('lib/foes');
const {Heat} = require('lib/heat');
const heroes = require('lib/heroes');
const narrator = require('lib/narrator');
const {Nerves} = require('lib/nerves');
const oils = require('lib/oils');
const {Planks} = require('lib/planks');
const runs = require('lib/runs');
const saves = require('lib/saves');
const {Vistas, boundCamera} = require('lib/vistas');
const {translate} = require('lib/window');

const bruteId = 900002;
const inSight = 7.5;
const arrival = 4;  // seconds, until those who are there notice who has come
const film = 'Meeting', closeUp = 4;
const growth = {bite: 3, life: 2};  // of monsters, until the last lamp
const layout = 'Fens';
const pool = 'fens';
const bright = 3;  // lamps that wake what is in a hero
const warmth = 10;  // of each lamp that burns, in hit points
const scores = {BaseScore: 50, FullScore: 60};  // what the monsters of a room are worth, before its share of them
const kinds = CS.EExploreDungeonRoomDetailType;
const {EHeatPunishType: Punish, EHeatEffectType: Grant} = CS;
const lamp = {prefab: 'GamePlay/Map/Element/Prefab/Fens/Lamp', floor: 2, dark: new CS.Color(0.3, 0.36, 0.36, 1), lit: new CS.Color(1, 1, 1, 1)};
const spring = {id: 1, prefab: 'GamePlay/Map/Element/Prefab/Fens/Spring', x: 2.9, y: 2};

exports.default = class FensMode extends FightMode {
  progress = 'fens.rooms';
  here = 0;  // seconds since he came
  offers;  // windows that whoever has lit a lamp will see
  refuge;  // where whoever goes on begins: at the lamp that he lit last

  enterStage() {
    CS.BattleUtils.InitBattleRandom(this.battle.BattleContextBase.RandSeed);
    const world = this.battle.WorldMgr, {run} = fight;
    this.heat = new Heat(run?.heat);
    const more = 1 + this.heat.punish(Punish.MoreMonster) / 100;
    for (const [kind, score] of Object.entries(scores)) world.ScoreLogic[kind] = Math.round(score * more);
    this.saved = run && runs.world(run);
    world.InstantiateRoomModelsFromRoomStSave(this.saved?.Rooms ?? this.layOut());
    CS.WorldMgrUtils.ResetWorldMoveBounds();
    boundCamera([...world.Stages]);
    const rooms = world.GetRoomModelsByType(kinds.Normal).map(room => room.RoomId);
    this.waveCount = rooms.length;
    this.dark = new Set(run?.dark ?? rooms);
    this.wave = this.waveCount - this.dark.size;
    this.lamps = new Map(rooms.map(id => [id, this.placeLamp(world.GetRoomModelById(id).GlobalRect)]));
    for (const room of world.Stages) this.markLamp(room);
    for (const id of rooms) this.showLamp(id);

    this.refuge = run?.place ?? [5, 2.05];
    this.hero = this.createHero(...this.refuge);
    this.team.forEach(heroes.steel);
    if (this.wave >= bright) this.team.forEach(heroes.awaken);
    this.nerves = new Nerves(this.team, run?.nerves);
    this.planks = new Planks([...world.Stages]);
    this.vistas = new Vistas([...world.Stages]);
    this.placeSpring(run?.spring);
    this.events = run?.events ?? 1 + this.heat.grant(Grant.MoreEvent);
    this.offers = [...run?.offers ?? []];
    if (run) runs.wake(this.hero, run);
    this.battle.AccumulatedFightTimeBase = run?.time ?? 0;
    this.battle.CameraDirector.TeleportToTarget();
    this.battle.BattleStart();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Fight');
    this.hasHeard = Boolean(run);
  }

  placeLamp({x, y, width}) {
    const place = CS.Moxa.Asset.AssetHelper.InstantiatePrefab(lamp.prefab).transform;
    place.position = new CS.Vector3(x + width * 0.3, y + lamp.floor, 0);
    return place;
  }

  // The map has flames where one could travel to; here these are the lamps.
  markLamp({RoomId, SaveData, GlobalRect}) {
    const place = this.lamps.get(RoomId)?.position;
    SaveData.TransferPointEnable = Boolean(place);
    if (place) Object.assign(SaveData, {TransferPointLocalPosX: place.x - GlobalRect.x, TransferPointLocalPosY: place.y - GlobalRect.y});
  }

  showLamp(room) {
    const place = this.lamps.get(room), isLit = !this.dark.has(room), {WorldMgr: world} = this.battle;
    place.GetComponent(CS.SpriteRenderer).color = isLit ? lamp.lit : lamp.dark;
    place.Find('Light').gameObject.SetActive(isLit);
    world.GetRoomModelById(room).SaveData.TransferPointActivate = isLit;
    world.MiniMap?.SetRoomMarkerStatus(room, CS.MinimapRoomMarkerStatus.Normal);
  }

  placeSpring(left) {
    this.spring = new Device(spring.id, left);
    const place = CS.Moxa.Asset.AssetHelper.InstantiatePrefab(spring.prefab).transform;
    place.position = new CS.Vector3(spring.x, spring.y, 0);
  }

  // Nobody drinks while something bites, nor means to who is pushed there.
  interact({name}) {
    if (name === 'Spring' && !this.hasCompany()) this.ask(this.spring.ask(this));
  }

  ask(question) {
    this.asked = question;
    fight.hold(true);
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Choice');
  }

  layOut() {
    return CS.WorldMgrRandomRoomGen.CreateWorldFromWorldGenResultAsset(layout, new CS.WorldGenInputParams(), this.battle, pool).RoomsStList;
  }

  // Whoever leaves may go on later.
  leave() { if (!this.isOver) this.save(); }
  save() { runs.save(this); }
  forget() { runs.forget(); }

  end(isWon) {
    this.forget();
    if (!isWon && this.wave > 0) this.record = translate('fens.lost');
    super.end(isWon);
  }

  get hasFilm() { return Boolean(CS.CustomTimeline.CinemaManager.Instance?.IsCinemaExist(film)); }
  skipFilm() { if (this.hasFilm) CS.CustomTimeline.CinemaManager.Instance.StopCinema(film); }

  exit() {
    this.skipFilm();
    super.exit();
  }

  win() {
    saves.active().set('fens', 'lit');
    super.win();
  }

  // One after the other, when nothing else is open.
  offer() {
    const windows = CS.Moxa.UI.UIManager.Instance;
    if (this.offers.length === 0 || !windows.IsTopWindow('Fight', true)) return;
    if (this.offers.shift() === 'event') return this.ask(events.ask(this));
    this.oils = oils.offer(this.hero);  // now, since the window may take a while to come
    fight.hold(true);
    windows.AcquireWindow('Oils');
  }

  showMap(window) {
    this.battle.BattleScene.OnBattleUICreate(window);
    this.battle.WorldMgr.CreateMiniMapAndFog();
    if (this.saved) this.battle.WorldMgr.FogOfWar.Load(this.saved.MapFog);
  }

  // Those of rooms that fall asleep are gone, and their objects come back as others.
  lookAround() {
    this.monsters = [...this.battle.PlayerObjMgr.ActorList].filter(actor => actor.IsMonster && !actor.Attr.IsHPZero);
  }

  spawn(player) {
    if (player.IsMonster) {
      this.sendAt(player, this.monsters.length);
      this.harden(player);
      if (this.here < arrival) player.BuffMgr.AddBuff('unaware', arrival - this.here, 1, 1, player, null, 0, null);
    }
    this.lookAround();
  }

  // With each lamp that burns, what is left of the dark lives longer and bites harder.
  harden(monster) {
    const rage = this.wave / this.waveCount;
    harden(monster, {bite: this.heat.punish(Punish.MonsterAtkUp) / 100 + growth.bite * rage, life: growth.life * rage});
  }

  tick() { this.vistas.show(this.battle.PlayerSelf.Position); }

  second() {
    this.here++;
    this.lookAround();
    this.lightForsaken();
    this.meetFirstBrute();
    const isDark = this.dark.has(this.battle.WorldMgr.CurrentRoom?.RoomId);
    if (!this.hasFilm) this.nerves.second(isDark);
    if (!isDark) this.planks.second(this.hero);
    this.listen();
    this.offer();
    super.second();
  }

  // On the way to the first lamp.
  listen() {
    if (this.hasHeard || this.here <= arrival || this.monsters.length > 0) return;
    this.hasHeard = true;
    narrator.tell('Fens');
  }

  // The film begins where the camera is.
  isFollowed() {
    return !this.battle.CameraDirector || Math.abs(this.battle.CameraDirector.transform.position.x - this.hero.Position.x) < closeUp;
  }

  // A short film shows what it can do, once.
  meetFirstBrute() {
    const place = this.hero.Position.x;
    const brute = this.monsters.find(({BaseID, Position: {x}}) => BaseID === bruteId && x > place && x < place + inSight);
    if (!brute || this.hasMetBrute || !this.isFollowed()) return;
    this.hasMetBrute = true;
    brute.TagMgr.AppendTag('met');
    const films = CS.CustomTimeline.CinemaManager.Instance;
    if (!films.LoadCinema(film, true)) return;
    narrator.interrupt();
    const hear = (name, told) => { if (name === 'CsCinema') book.meet(+told.split(' ')[2]); };
    CS.JsManager.Instance.OnCsEvent.add(hear);
    const goOn = () => {
      films.FinishCallback.remove(goOn);
      CS.JsManager.Instance.OnCsEvent.remove(hear);
      narrator.goOn();
    };
    films.FinishCallback.add(goOn);
    films.InitCinemaControl(film);
    films.InitCinemaDirector(film);
    films.PlayCinema(film);
  }

  die(dead) {
    if (dead === this.hero) return this.end(false);
    this.lookAround();
    this.lightIfFree(dead.GroupID);
  }

  // Some go in other ways than by a blow.
  lightForsaken() {
    const {WorldMgr: world} = this.battle, {Active} = CS.WorldRoomLogicStatus;
    for (const room of [...this.dark]) if (world.GetRoomModelById(room).Status === Active) this.lightIfFree(room);
  }

  lightIfFree(room) {
    if (this.isOver || this.monsters.some(({GroupID}) => GroupID === room) || !this.dark.delete(room)) return;
    this.showLamp(room);
    const {x, y} = this.lamps.get(room).position;
    this.refuge = [x, y + 0.05];
    this.wave = this.waveCount - this.dark.size;
    if (this.dark.size === 0) return this.battle.TriggerBattleWin();
    this.light();
  }

  // Every lamp warms and brings oil, and every second one something else, while there are events.
  light() {
    for (const hero of this.team) hero.BuffMgr.AddBuff('1100', 0.1, warmth, 1, hero, null, 0, null);
    if (this.wave === bright) {
      this.team.forEach(heroes.awaken);
      CS.Moxa.UI.UIManager.Instance.ShowTips(translate('glow.lit'), 4);
    }
    this.offers.push('oil');
    if (this.wave % 2 === 0 && this.events > 0) {
      this.events--;
      this.offers.push('event');
    }
    this.save();  // the device may fall silent before the player leaves
  }
};
