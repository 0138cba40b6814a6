// The fens: a world of rooms. A lamp goes on where nothing lives any more, and all lamps have to.

const FightMode = require('GamePlay/Battle/FightMode').default;
const book = require('lib/book');
const {Daylight} = require('lib/daylight');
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
const {Trials} = require('lib/trials');
const {Vistas, boundCamera} = require('lib/vistas');
const {translate} = require('lib/window');

const bruteId = 900002, large = [bruteId, 900005];
const old = 6;  // lamps, after which blows no longer stop whoever is large
const inSight = 7.5;
const arrival = 4;  // seconds, until those who are there notice who has come
const film = 'Meeting', closeUp = 4;
const growth = {bite: 2.2, life: 5};  // of monsters, until the last lamp; life grows late, as oils do
const layout = 'Fens';
const pool = 'fens';
const bright = 3;  // lamps that wake what is in a hero
const warmth = 20;  // of each lamp that burns, in hit points
const scores = {BaseScore: 50, FullScore: 60};  // what the monsters of a room are worth, before its share of them
const kinds = CS.EExploreDungeonRoomDetailType;
const {EHeatPunishType: Punish, EHeatEffectType: Grant} = CS;
const lamp = {prefab: 'GamePlay/Map/Element/Prefab/Fens/Lamp', floor: 2, dark: new CS.Color(0.3, 0.36, 0.36, 1), lit: new CS.Color(1, 1, 1, 1)};
const flare = 1.5;      // seconds in which a lamp flares up, and nothing covers it
const wayToLast = 900, triumph = 4500;  // milliseconds, until the picture is at the last one, and until the result covers it
const peace = 5, watched = 7;  // seconds on a way that is lit, and lamps, until somebody hunts who goes there
const sign = {place: 0.65, y: 2, reach: {x: 0.9, y: 2}};  // where it is in a room, by its width
const inReach = {x: 16, y: 6};  // it is pointed to from here
const spring = {id: 1, prefab: 'GamePlay/Map/Element/Prefab/Fens/Spring', x: 2.9, y: 2};

exports.default = class FensMode extends FightMode {
  progress = 'fens.rooms';
  here = 0;  // seconds since he came
  daylight = new Daylight();
  trials = new Trials();
  quiet = 0;  // since somebody was near, or it was dark
  offers;  // windows that whoever has lit a lamp will see
  refuge;  // where whoever goes on begins: at the lamp that he lit last
  sign;    // something in a room that asks for a choice, once somebody comes to it

  enterStage() {
    CS.BattleUtils.InitBattleRandom(this.battle.BattleContextBase.RandSeed);
    const world = this.battle.WorldMgr, {run} = fight;
    this.heat = new Heat(run?.heat);
    const more = 1 + this.heat.punish(Punish.MoreMonster) / 100;
    for (const [kind, score] of Object.entries(scores)) world.ScoreLogic[kind] = Math.round(score * more);
    this.saved = run && runs.world(run);
    world.InstantiateRoomModelsFromRoomStSave(this.saved?.Rooms ?? this.layOut());
    const regions = [...world.Stages].flatMap(({Model: {Logic}}) => [...Logic.GetComponentsInChildren(CS.SpawnRegionByPoolAndScore, true)]);
    for (const region of regions) region.MaxCount = Math.ceil(region.MaxCount * more);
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
    if (run?.sign) this.placeSign(run.sign);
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

  placeSign({event, x, y}) {
    const object = CS.Moxa.Asset.AssetHelper.InstantiatePrefab(events.prefab(event));
    object.transform.position = new CS.Vector3(x, y, 0);
    this.sign = {event, x, y, object};
  }

  get landmarks() {
    const {event, object, x, y} = this.sign ?? {}, {Position: here} = this.hero;
    if (!object || Math.abs(x - here.x) > inReach.x || Math.abs(y - here.y) > inReach.y) return [];
    return [{place: object.transform.position, text: translate(`event.${event}.name`), isHelp: true}];
  }

  // It stays, but asks only once.
  comeToSign() {
    const {x, y} = this.hero.Position, {event, x: left, y: bottom} = this.sign;
    if (Math.abs(x - left) > sign.reach.x || Math.abs(y - bottom) > sign.reach.y || this.isFlaring || this.hasCompany()) return;
    if (!CS.Moxa.UI.UIManager.Instance.IsTopWindow('Fight', true)) return;
    this.sign.object.transform.Find('Glimmer').gameObject.SetActive(false);
    this.sign = undefined;
    this.ask(events.ask(this, event));
  }

  // Nobody drinks while something bites, nor means to who is pushed there.
  interact({name}) {
    if (name !== 'Spring' || this.hasCompany()) return;
    if (this.spring.isNeeded(this)) this.ask(this.spring.ask(this));
    else CS.Moxa.UI.UIManager.Instance.ShowTips(translate('device.later'), 4);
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
    this.daylight.stop();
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
    harden(monster, {bite: this.heat.punish(Punish.MonsterAtkUp) / 100 + growth.bite * rage, life: growth.life * rage ** 2});
    if (this.wave > old && large.includes(monster.BaseID)) monster.BuffMgr.AddBuff('steadfast', 9999, 1, 1, monster, null, 0, null);
  }

  tick() {
    this.vistas.show(this.battle.PlayerSelf.Position);
    if (this.sign && !this.isOver) this.comeToSign();
  }

  second() {
    this.here++;
    this.lookAround();
    if (!this.monsters.includes(this.boss)) this.boss = null;
    this.trials.second(this);
    this.lightForsaken();
    this.meetFirstBrute();
    const isDark = this.dark.has(this.battle.WorldMgr.CurrentRoom?.RoomId);
    if (!this.hasFilm) this.nerves.second(isDark);
    if (!isDark) this.planks.second(this.hero);
    this.hunt(isDark);
    this.listen();
    this.offer();
    super.second();
  }

  // A long way back isn't an empty one.
  hunt(isDark) {
    this.quiet = isDark || this.hasCompany() || this.offers.length > 0 ? 0 : this.quiet + 1;
    if (this.quiet !== peace || this.wave < watched || this.isOver) return;
    CS.Moxa.UI.UIManager.Instance.ShowTips(translate(this.hunted ? 'fens.travel' : 'fens.hunted'), 4);
    if (!this.hunted) this.trials.hunt(this);
    this.hunted = true;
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
    if (dead === this.boss) this.fell(dead);
    this.lookAround();
    this.lightIfFree(dead.GroupID);
  }

  // Some go in other ways than by a blow.
  lightForsaken() {
    const {WorldMgr: world} = this.battle, {Active} = CS.WorldRoomLogicStatus;
    for (const room of [...this.dark]) if (world.GetRoomModelById(room).Status === Active) this.lightIfFree(room);
  }

  lightIfFree(room) {
    if (this.isOver || this.monsters.some(({GroupID}) => GroupID === room) || !this.dark.has(room) || this.trials.begin(this, room)) return;
    this.dark.delete(room);
    this.daylight.calm();
    const {x, y} = this.lamps.get(room).position;
    this.refuge = [x, y + 0.05];
    this.wave = this.waveCount - this.dark.size;
    if (this.dark.size > 0) return this.light(room);
    this.last = room;
    this.battle.TriggerBattleWin();
  }

  get isFlaring() { return this.battle.AccumulatedFightTime - this.litAt < flare; }

  flareUp(room) {
    this.litAt = this.battle.AccumulatedFightTime;
    this.showLamp(room);
    this.playEffect('role/flare', this.lamps.get(room).Find('Light'));
    CS.Moxa.Sonavox.SonavoxAudioManager.Instance?.PlaySoundUI('sfx_hero_flare');
  }

  // The picture goes to the last lamp. It flares up, and it gets day.
  showWinner() {
    const lamp = this.lamps.get(this.last);
    if (!lamp) return super.showWinner();
    lamp.Find('Sight').gameObject.SetActive(true);
    setTimeout(() => {
      if (this.isLeft) return;
      this.flareUp(this.last);
      lamp.Find('Dawn').gameObject.SetActive(true);
      this.daylight.rise();
    }, wayToLast);
  }

  concludeAfter(milliseconds) { super.concludeAfter(this.isWon ? Math.max(milliseconds, triumph) : milliseconds); }

  // Every lamp warms and brings oil, and every second one shows something else in its light, while there are events.
  light(room) {
    this.flareUp(room);
    for (const hero of this.team) hero.BuffMgr.AddBuff('1100', 0.1, warmth, 1, hero, null, 0, null);
    if (this.wave === bright) {
      this.team.forEach(heroes.awaken);
      CS.Moxa.UI.UIManager.Instance.ShowTips(translate('glow.lit'), 4);
    }
    this.offers.push('oil');
    if (this.wave % 2 === 0 && this.events > 0 && !this.sign) {
      this.events--;
      const {x, y, width} = this.battle.WorldMgr.GetRoomModelById(room).GlobalRect;
      this.placeSign({event: events.draw(), x: x + width * sign.place, y: y + sign.y});
    }
    this.save();  // the device may fall silent before the player leaves
  }
};
