const FensMode = require('GamePlay/Battle/FensMode').default;
const inTeam = require('GamePlay/Battle/team');
const {addBuff} = require('lib/buffs');
const codec = require('lib/codec');
const heroes = require('lib/heroes');
const oils = require('lib/oils');
const question = require('lib/question');
const runs = require('lib/runs');
const {showTip} = require('lib/tips');
const together = require('lib/together');
const {fill, later, list, translate} = require('lib/window');

const {BattleUtils, FightExDataType: Code} = CS;

const toughness = 0.8;  // more life of foes, for each player beside the first
const glance = 8;       // units, between two looks at a room that was seen before
const untilNext = 1.5;  // seconds, until it is looked again who chooses
const arm = 3;          // units, from who chooses to what he was asked about; somebody may have pushed him meanwhile

// Players of several devices go through the fens. Each chooses the oils for his own lamp while the others fight on; what else
// somebody is asked is for all. Every choice travels inside the frames.
exports.default = class TeamFensMode extends inTeam(FensMode) {
  restore = {code: Code.TsBreedReconRestoreRooms, type: 'FightExDataBreedRestoreRoom'};
  comfort = 'couch.fallen';  // tells when the fallen get up
  consolation = 'forsaken.fens';
  mayRise = true;
  gifts = [];  // of each player: {due: oils that he may still choose, choice: those of which he can take one now}
  entrances = new Map();  // where each hero has come into the room in which he is
  choosing = [];  // who may have a window open, since the last second
  healths = [];  // that each had when he was there last: who is away lies there without any

  get rules() { return CS.PvpBreedLogic.Instance; }
  get seat() { return together.heroes().indexOf(this.hero); }
  get isHost() { return this.seat === this.carrier; }
  get carrier() { return Math.max(0, CS.PvpDefine.ls_info.playerList.findIndex(({extraInfo}) => extraInfo)); }  // of the run
  get crowd() { return 1 + toughness * (this.team.length - 1); }
  get rooms() { return this.roomsOf(this.standing); }
  get fate() { return 'watch.rest'; }

  roomsOf(some) { return some.map(({PositionFp}) => this.battle.WorldMgr.FindRoomByPos(PositionFp)).filter(Boolean); }

  // The host has brought the run that goes on.
  enterStage() {
    super.enterStage();
    this.run ??= {heat: {}, ...codec.fromJson(CS.PvpDefine.ls_info.playerList[this.carrier]?.extraInfo || '{}')};
    this.open(this.run);
  }

  leaveStage() {
    super.leaveStage();
    this.daylight?.stop();
    for (const {gameObject} of this.furniture) CS.GameObject.Destroy(gameObject);
    this.battle.WorldMgr.RemoveAllRooms(true, true);
  }

  // As they were, at the lamp that was lit last, or where the others are to whom somebody comes back
  gather() {
    const all = together.heroes(), {team = [], nerves, time = 0} = this.run;
    this.boss = null;
    this.calm = 0;
    this.isWaiting = false;
    this.battle.AccumulatedFightTimeBase = time;
    all.forEach(heroes.endow);
    this.wake(nerves);
    const dealt = team.length > 0 ? deal(team, all) : [];
    if (this.deeds.length === 0) this.recall(dealt.map(({deeds}) => deeds));
    this.gifts = all.map((hero, seat) => ({due: dealt[seat]?.due ?? 0, choice: runs.unpacked(dealt[seat]?.choice ?? [])}));
    dealt.forEach((one, seat) => {
      const hero = all[seat];
      if (hero.netState !== 0) return;  // he lies there, unseen
      runs.wake(hero, one);
      runs.refresh(hero);  // nobody begins half dead
      if (one.hero !== hero.BaseID) hero.Attr.SetHPToMax();
    });
    this.rules.GatherAt(this.findEntrance() ?? BattleUtils.GetFp2ForTS(...this.refuge), 0);
  }

  // It is a peer's word.
  findEntrance() {
    const {x, y} = this.meeting ?? {};
    this.meeting = undefined;
    const place = Number.isFinite(x) && Number.isFinite(y) && BattleUtils.GetFp2ForTS(x, y);
    return place && this.battle.WorldMgr.FindRoomByPos(place) ? place : undefined;
  }

  walkIn() { this.battle.BattleStart(); }

  // ---- In each step

  tick(milliseconds) {
    super.tick(milliseconds);
    this.goAround();
    this.stayThere();
  }

  look() {
    const {Position} = this.watched ?? this.hero;
    this.vistas.show(Position, [Position]);
  }

  second() {
    this.lookAround();
    this.choosing = this.isOver ? [] : this.standing.filter(hero => this.isChoosing(hero));
    super.second();
    for (const {Position} of this.standing) this.reveal(Position);
    this.standing.forEach(hero => this.noteEntrance(hero));
    this.healths = together.heroes().map((hero, seat) => this.healthOf(hero, seat));
  }

  healthOf(hero, seat) {
    const {netState, playerUid} = CS.PvpDefine.ls_info.playerList[seat], now = runs.pack(hero).health;
    const isAway = netState !== 0 || playerUid === CS.LockStepManager.Instance.m_reconnectPlayerId;
    return isAway ? this.healths[seat] ?? now : now;
  }

  noteEntrance(hero) {
    const room = this.battle.WorldMgr.FindRoomByPos(hero.PositionFp)?.RoomId, {x, y} = hero.Position;
    if (room !== undefined && room !== this.entrances.get(hero)?.room && !hero.ActorPosition.IsOffGround) this.entrances.set(hero, {room, x, y: y + 0.05});
  }

  helpUp() { this.rules.ReviveAllPlayer(); }

  hasCompany(some = this.standing) { return super.hasCompany(some); }

  nearestTo({x, y}) {
    const wayTo = ({Position}) => Math.abs(Position.x - x) + Math.abs(Position.y - y);
    return this.standing.reduce((nearest, hero) => (wayTo(hero) < wayTo(nearest) ? hero : nearest), this.standing[0] ?? together.heroes()[0]);
  }
  visitorOf({GlobalRect}) { return this.nearestTo(GlobalRect.center()); }
  sendAt(monster) { monster.TargetMgr.SetTarget(this.nearestTo(monster.Position)); }
  meetFirstBrute() {}  // nobody waits for a film

  die(dead) {
    this.note(dead);
    super.die(dead);
    this.lookAround();
    this.lightIfFree(dead.GroupID);
  }

  // All see the last lamp.
  win() {
    this.helpUp();
    super.win();
  }

  // ---- What all have seen is on everybody's map

  showMap(window) {
    super.showMap(window);
    for (const {SaveData, GlobalRect: {x, y, width, height}} of this.battle.WorldMgr.Stages) {
      for (let at = glance / 2; SaveData.Visited && at < width; at += glance) this.reveal({x: x + at, y: y + height / 2});
    }
  }

  reveal({x, y}) { this.battle.WorldMgr.FogOfWar?.EraseRound(x / 2, y / 2); }

  // ---- Choices. A window opens while nothing bites, and gives way when somebody comes.

  get guests() { return [this.hero]; }  // the others may fight elsewhere
  get isBothered() { return this.isOut || this.hasCompany(this.guests); }

  // All draw for everybody.
  bringOil() {
    this.gifts.forEach((gift, seat) => {
      gift.due++;
      this.offerTo(seat);
    });
  }

  offerTo(seat) {
    const gift = this.gifts[seat];
    if (gift.due > 0 && gift.choice.length === 0) gift.choice = oils.offer(together.heroes()[seat]);
    if (gift.choice.length === 0) gift.due = 0;  // the lamp is full
  }

  // Who comes there first is asked, until he is gone.
  comeToSign() {
    const all = together.heroes(), isThere = hero => this.standing.includes(hero);
    for (const sign of this.signs.filter(one => !isThere(all[one.guest]) || !isAt(one, all[one.guest]))) {
      sign.guest = all.findIndex(hero => isThere(hero) && sign.isReachedBy(hero) && !this.hasCompany([hero]));
    }
  }

  // Whether a window may be open on his device. All know it, whatever that one shows.
  isChoosing(hero) {
    const isAsked = this.gifts[together.heroes().indexOf(hero)].choice.length > 0 || this.isAskedThere(hero);
    return isAsked && !this.hasCompany([hero]);
  }

  // About what he could choose nowhere else
  isAskedThere(hero) {
    const isAtSpring = isAt(this.springPlace, hero) && heroes.isResting(hero) && this.spring.isNeeded(this);
    return isAtSpring || this.signs.some(({guest}) => guest === together.heroes().indexOf(hero));
  }

  // Whoever chooses sees nothing but the window: the dark takes neither nerves nor life from him.
  feel() {
    const {choosing} = this;
    for (const hero of choosing) addBuff(hero, 'chooses', untilNext);
    super.feel(this.roomsOf(this.standing.filter(hero => !choosing.includes(hero))));
  }

  offer() {
    const {choice} = this.gifts[this.seat], sign = this.signs.find(({guest}) => guest === this.seat), windows = CS.Moxa.UI.UIManager.Instance;
    if (CS.LockStepManager.Instance.m_isReplay) return;  // whoever looks on isn't asked
    if (this.isWaiting || this.isFlaring || this.isBothered || this.isOver || !windows.IsTopWindow('Fight', true)) return;
    if (this.battle.WorldMgr.MiniMap?.IsOpenMap) return;  // he means to travel, not to choose
    if (sign) return this.ask(sign.ask(this.partyOf(this.hero)), 'sign');
    if (choice.length === 0) return;
    this.oils = choice;
    windows.AcquireWindow('Oils');
  }

  ask(asked, about) { super.ask(this.put(asked, about)); }
  put({text, choices}, about) { return {text, about, choices: choices.map((one, choice) => ({...one, choose: () => this.say({about, choice})}))}; }

  // A blow may throw him away from what he is asked about.
  stayThere() {
    const {about} = question;
    if (!about) return;
    const place = about === 'spring' ? this.springPlace : this.signs.find(({guest}) => guest === this.seat);
    if (!place || !isAt(place, this.hero)) question.withdraw(translate('choice.tooFar'));
  }

  pourIn(oil) { this.say({about: 'oil', choice: this.oils.indexOf(oil)}); }
  travel(x, y) { this.say({about: 'lamp', choice: this.battle.WorldMgr.FindRoomByPos(BattleUtils.GetFp2ForTS(x, y)).RoomId}); }

  say(told) {
    this.isWaiting = true;  // for its own word
    CS.PVP.InputManager.Instance.AddExDataCmd_Buffer(Code.TsDungeonDelta, codec.toBytes(told));
  }

  receive(seat, code, bytes) {
    super.receive(seat, code, bytes);
    if (code !== Code.TsDungeonDelta) return;
    if (seat === this.seat) this.isWaiting = false;
    const {about, choice} = codec.fromBytes(bytes);
    const mayChoose = !this.isOver && this.standing.includes(together.heroes()[seat]) && Number.isInteger(choice);
    if (mayChoose) this.answers[about]?.(seat, choice);
  }

  // It is a peer's word: what nobody was asked has no answer.
  answers = {
    oil: (seat, choice) => {
      const gift = this.gifts[seat], oil = gift.choice[choice];
      if (!oil) return;
      oils[seat === this.seat ? 'pour' : 'add'](together.heroes()[seat], oil);
      Object.assign(gift, {due: gift.due - 1, choice: []});
      this.offerTo(seat);
    },
    sign: (seat, choice) => {
      const sign = this.signs.find(({guest}) => guest === seat);
      if (!sign) return;
      this.leaveSign(sign);
      this.choose(seat, sign, choice);
    },
    spring: (seat, choice) => {
      const {left} = this.spring;
      if (isAt(this.springPlace, together.heroes()[seat])) this.choose(seat, this.spring, choice);
      if (seat !== this.seat && this.spring.left < left) this.shareSpring(together.nameAt(seat));
    },
    lamp: (seat, room) => {
      const all = together.heroes(), traveller = all[seat], isOwn = seat === this.seat;
      if (!this.lamps.has(room) || this.dark.has(room)) return;
      if (!this.mayTravel(traveller)) return isOwn && showTip(translate('map.hindrance'), 4);  // foes have come while he looked at the map
      const {x, y} = this.lamps.get(room).position;
      const staying = this.standing.filter(hero => hero !== traveller && (this.hasCompany([hero]) || this.isAskedThere(hero)));
      this.rules.GatherAt(BattleUtils.GetFp2ForTS(x, y + 0.05), staying.reduce((places, hero) => places | 1 << all.indexOf(hero), 0));
      this.arrive();
      if (isOwn) this.tellCompany(staying);
      else if (this.standing.includes(this.hero) && !staying.includes(this.hero)) this.comeAlong(seat);
    },
  };

  // Who fights, or is asked something, stays there.
  mayTravel(hero) { return !this.isOver && !this.hasCompany([hero]); }
  get canTravel() { return this.mayTravel(this.hero); }

  tellCompany(staying) {
    if (staying.length > 0) showTip(fill('fens.stay', list(staying.map(together.nameOfHero))), 5);
    else if (this.standing.length > 1) showTip(translate('fens.tookAlong'), 4);
  }

  // What he was just asked about is far away now.
  comeAlong(seat) { question.withdraw(fill('fens.broughtAlong', together.nameAt(seat))); }

  // Another has drunk, and it has helped all.
  shareSpring(name) {
    const {left} = this.spring, isAsked = question.about === 'spring';
    if (left === 0 && isAsked) return question.withdraw(fill('device.emptied', name));
    showTip(fill(left > 0 ? 'device.shared' : 'device.emptied', name), 5);
    if (isAsked) question.change(this.put(this.spring.ask(this), 'spring'));
  }

  choose(seat, what, choice) {
    const chosen = what.ask(this.partyOf(together.heroes()[seat])).choices[choice];
    if (chosen?.isOpen) chosen.choose();
  }

  // Who is asked, and with whom he shares what comes of it. They read from whom they have it.
  partyOf(hero) {
    const report = (told, event) => this.report(hero === this.hero ? told : fill('event.shared', translate(`event.${event}.name`), together.nameOfHero(hero), told));
    return {hero, team: this.standing, nerves: this.nerves, findOil: () => this.findOil(), reader: this.hero, report};
  }

  // Each finds one of his own.
  findOil() {
    const found = together.heroes().map(hero => {
      const [oil] = oils.offer(hero);
      if (oil) oils[hero === this.hero ? 'pour' : 'add'](hero, oil);
      return oil;
    });
    return found[this.seat];
  }

  // ---- The run, which its host can go on with, and whoever comes back

  // What whoever comes back was told a moment ago holds no more.
  light(room) {
    super.light(room);
    if (CS.LockStepManager.Instance.m_fightReconnectData) this.askWitness();
  }

  describeRun() {
    const {world: {mapFog, ...world}, ...fens} = runs.describe(this);
    const team = together.heroes().map((hero, seat) => ({
      ...runs.pack(hero), health: this.healthOf(hero, seat), deeds: this.deedsOf(hero), due: this.gifts[seat].due, choice: runs.inPairs(this.gifts[seat].choice),
    }));
    return {...fens, world, team};
  }

  save() {
    const run = this.describeRun();
    if (this.isHost) runs.saveTeam(run);
  }
  get isBeforeLast() { return false; }  // all go back to their room
  forget() {
    if (this.isForsaken) this.save();
    else if (this.isHost) runs.forget('team');
  }
  leave() {
    if (!this.isOver) this.save();
    super.leave();
  }

  get memory() {
    const [first] = this.standing, entrance = this.entrances.get(first);
    return {...super.memory, run: this.describeRun(), meeting: entrance && {...entrance, seat: together.heroes().indexOf(first)}};
  }

  goOnFrom(told, memory) {
    Object.assign(this, {run: memory.run, meeting: memory.meeting, host: memory.meeting?.seat});
    super.goOnFrom(told, memory);
  }

  // In whose room all meet is known only as it begins anew.
  welcome(name) {
    return later(() => {
      const {host} = this, isKnown = Boolean(together.heroes()[host]);
      const where = host === this.seat ? translate('together.room.own') : isKnown ? fill('together.room', together.nameAt(host)) : translate('together.room.lamp');
      return name ? fill('together.returned.fens', name, where) : fill('together.isBack.fens', where);
    });
  }

  // Where states differ, nobody knows who is right. So it's the first one.
  FightReset() {
    this.giveTurn(CS.PvpDefine.ls_info.playerList.find(({netState}) => netState === 0), true);
  }
};

const isAt = ({x, y}, {Position: at}) => Math.abs(at.x - x) + Math.abs(at.y - y) < arm;

// Whoever plays the same hero as before has his oils; the others go on with those of who is missing, or with the same as somebody.
function deal(team, all) {
  const left = [...team];
  const own = all.map(({BaseID}) => {
    const place = left.findIndex(({hero}) => hero === BaseID);
    return place < 0 ? undefined : left.splice(place, 1)[0];
  });
  return own.map((one, seat) => one ?? left.shift() ?? team[seat % team.length]);
}
