const dialog = require('lib/dialog');
const fight = require('lib/fight');
const {player} = require('lib/files');
const heroes = require('lib/heroes');
const lounge = require('lib/lounge');
const seats = require('lib/seats');
const sounds = require('lib/sounds');
const {TipsWindow} = require('lib/tips_window');
const together = require('lib/together');
const {after, fill, linkControls, list, translate} = require('lib/window');

const fens = 'ScenePvpBreed', modes = ['ScenePvpBoss', fens, 'ScenePvp'];
const withoutHost = modes.filter(mode => mode !== fens);  // the run is his
const hosts = 1;  // his seat
const betweenVisits = 1;  // seconds
const returns = ['Join_Closed', 'Join_NoHost', 'Join_TooManyTries'];  // the host may open it again; others may have his port until then

// Also for the next match, and another evening
const chosen = () => modes.find(mode => mode === player().get('SharedGame')) ?? modes[0];

// Friends are here before a match and between two. Each chooses a hero, and the host what is played, or another one while he stays
// away.
exports.default = class Lounge extends TipsWindow {
  texts = {'Panel/Title': 'lobby.together', 'Panel/Mode': 'together.mode', 'Panel/Hero': 'lounge.hero', 'Panel/Copy': 'together.copy', 'Panel/Rename': 'lounge.rename', Back: 'lounge.leave'};
  clicks = {'Panel/Mode/Choice': 'nextMode', 'Panel/Hero/Choice': 'nextHero', 'Panel/Copy': 'copy', 'Panel/Rename': 'Name', 'Panel/Begin': 'begin', Back: 'back'};

  setup() {
    super.setup();
    this.find('Cancel').GetComponent(CS.ButtonAction).InputTag = 'lounge.leave';
    this.rename = this.find('Panel/Rename');
    this.cards = Array.from({length: seats.count}, (_, place) => this.find(`Panel/Seats/${place + 1}`));
    this.cards.forEach((card, place) => card.Find('SendAway').GetComponent(CS.Button).onClick.add(() => this.part(place + 1)));
  }

  open() {
    this.state = lounge.state;
    if (this.isHost && modes.includes(this.state.scene)) player().set('SharedGame', this.state.scene);
    this.refusal = '';
    this.shown = [];
    this.untilVisit = 0;
    this.isLeft = this.begins = false;
    this.wish = this.isHost ? chosen() : this.state.scene;
    this.isBack = this.state.seats.length > 1;  // from a match
    this.name = together.name;
    this.group.m_defaultSelectable = this.find('Panel/Begin').GetComponent(CS.Button);
    super.open();
    this.loss = together.takeLoss();
    if (this.loss) this.tips.show(translate(this.loss), 6);
    this.tellNewCode();
    if (lounge.code && together.isNameless) CS.Moxa.UI.UIManager.Instance.AcquireWindow('Name');
  }

  tellNewCode() { if (lounge.takeNewCode()) this.tips.show(translate('lounge.newCode'), 10); }

  get reason() { return this.loss || (this.refusal === 'Join_Closed' ? 'lounge.isClosed' : 'together.lost'); }
  get isHost() { return lounge.isHost; }
  get present() { return this.state.seats.filter(({state}) => state === 'ESS_Here'); }
  get isBackOpen() { return !this.refusal && this.state.hasPart && together.isAway; }  // to a match that this player has left
  get leads() { return this.isHost || (this.state.leader === this.state.own && !this.refusal); }
  get canBegin() { return this.isBackOpen || (this.leads && !this.state.isPlaying && this.present.length > 1); }
  get canCall() { return !this.leads && !this.isBackOpen && !this.refusal && !this.state.isPlaying && this.present.some(({seat}) => seat === hosts); }
  get games() { return this.isHost ? modes : withoutHost; }
  get game() { return this.games.find(mode => mode === this.wish) ?? this.games[0]; }  // that he would begin

  // What it waits for
  get news() {
    const {isHost, isBackOpen, state: {hasPart, isPlaying, scene, own, seats: all}} = this, away = all.filter(({state, seat}) => state === 'ESS_Away' && seat !== own);
    const missed = away.find(({seat}) => seat === hosts);
    if (this.refusal) return fill(hasPart && scene === fens ? 'lounge.closed.fens' : 'lounge.closed', translate(this.reason));
    if (isBackOpen) return translate('lounge.goesOn');
    if (isPlaying) return translate('lounge.others');
    if (missed) return this.tellMissed(missed);
    if (away.length > 0) return fill('lounge.away', list(away.map(({name}) => name)));
    if (all.length < 2) return translate('lounge.invite');
    const {dark} = ((isHost ? this.game : scene) === fens && all.find(({seat}) => seat === hosts)) || {};
    if (dark) return fill(isHost ? 'lounge.runWaits' : 'lounge.runWaits.guest', dark);
    return translate(isHost ? 'lounge.ready' : 'lounge.hostBegins');
  }

  // The host. Alone nobody can begin, but then he reads who waits for him.
  tellMissed({name}) {
    const {leader, seats: all} = this.state;
    if (this.present.length < 2) return fill('lounge.hostAway', name);
    if (leader === hosts) return fill('lounge.hostAway.soon', name);
    return this.leads ? fill('lounge.leads', name) : fill('lounge.otherLeads', name, all.find(({seat}) => seat === leader)?.name);
  }

  showTexts() {
    super.showTexts();
    const {leads, canCall} = this;
    this.setText('Panel/Code', lounge.code);
    this.setText('Panel/Mode/Choice', translate(`together.${leads ? this.game : this.state.scene || this.game}`));
    this.setText('Panel/Hero/Choice', translate(`hero.${heroes.shared()}`));
    this.setText('Panel/Begin', translate(this.isBackOpen ? 'lounge.goBack' : canCall ? 'lounge.ready.guest' : 'waiting.begin'));
    this.setText('Panel/News', this.news);
    this.find('Panel/Begin').gameObject.SetActive(leads || this.isBackOpen || canCall);
    this.find('Panel/Begin').GetComponent(CS.Button).interactable = this.canBegin || canCall;
    this.find('Panel/Mode/Choice').GetComponent(CS.Button).interactable = leads;
    this.find('Panel/Mode/Choice/Next').gameObject.SetActive(leads);
    this.lead('Panel/Begin', this.canBegin);
    this.lead('Panel/Copy', !this.canBegin && this.state.seats.length < 2);
    this.cards.forEach((card, place) => this.showSeat(card, place + 1));
    linkControls(this.component);  // some have come or gone
  }

  showSeat(card, seat) {
    const friend = this.state.seats.find(one => one.seat === seat), isOwn = seat === this.state.own;
    const {hero, coat, state, isLate} = friend ?? {};
    const isSeen = !isOwn && !this.refusal, isPlaying = isSeen && state === 'ESS_Playing' && !isLate;
    seats.mark(card.Find('Mark'), seat);
    const name = card.Find('Name').GetComponent(CS.Label);
    name.text = friend?.name ?? translate('together.free');
    name.color = seats.color(seat);
    card.Find('Own').gameObject.SetActive(isOwn);
    card.Find('SendAway').gameObject.SetActive(this.isHost && Boolean(friend) && !isOwn && state !== 'ESS_Playing');
    if (isOwn) this.rename.position = new CS.Vector3(card.position.x, this.rename.position.y, card.position.z);
    card.Find('Hero').GetComponent(CS.Label).text = isPlaying ? translate('lounge.playing') : hero ? translate(`hero.${hero}`) : '';
    card.GetComponent(CS.CanvasGroup).alpha = isOwn || isPlaying || (isSeen && state === 'ESS_Here') ? 1 : 0.45;
    card.Find('Stand').gameObject.SetActive(Boolean(hero));
    if (!hero || this.shown[seat] === hero + coat) return;
    this.shown[seat] = hero + coat;
    heroes.show(card.Find('Stand'), hero, coat);
  }

  update(seconds) {
    super.update(seconds);
    if (together.name !== this.name) this.changeName();
    this.untilVisit -= seconds;
    if (this.untilVisit <= 0 && !this.isAsking) this.visit();
  }

  async visit() {
    const {begins} = this;
    this.begins = false;
    this.isAsking = true;
    const answer = await lounge.visit(this.leads ? this.game : '', begins);
    this.isAsking = false;
    this.untilVisit = betweenVisits;
    if (this.isLeft) return;
    const refusal = answer === 'Join_Closed' && this.openAgain() ? '' : answer;
    if (refusal && !returns.includes(refusal)) return this.sendAway(refusal);
    this.learn(lounge.state);
    if (refusal && !this.refusal) this.tips.hide();  // the news tell it as long as one waits
    this.refusal = refusal;
    if (!refusal) this.loss = '';
    if (!this.state.hasPart) together.endAbsence();
    else if (!refusal && !together.isAway) return this.enter();
    this.showTexts();
    if (this.isBack && this.canBegin) this.showWayOn();
  }

  // It closes by itself once nobody has been there for long, and its host comes back all the same.
  openAgain() {
    if (!this.isHost || !lounge.open()) return false;
    this.state = lounge.state;
    this.tellNewCode();
    return true;
  }

  // Where the host has opened the room anew, all come back one after the other.
  learn(state) {
    const gone = this.state.seats.filter(({seat}) => state.seats.every(one => one.seat !== seat));
    if (gone.length > 0 && !this.refusal) this.tips.show(fill('together.left', list(gone.map(({name}) => name))), 5);
    if (this.isHost) this.hear(state.seats);
    if (!this.leads) this.wish = state.scene;  // whoever leads begins with that
    this.state = state;
  }

  // Friends who wait for him to begin
  hear(all) {
    const before = seat => this.state.seats.find(one => one.seat === seat)?.calls ?? Infinity;
    const callers = all.filter(({seat, calls}) => calls > before(seat));
    if (callers.length === 0) return;
    sounds.play('sfx_ui_09');
    this.tips.show(fill('lounge.ready.friend', list(callers.map(({name}) => name))), 10);
  }

  // Unless the player has gone elsewhere already
  showWayOn() {
    this.isBack = false;
    if (this.group.CurrentSelectable?.gameObject.name === 'Copy') this.chooseAnew();
  }

  enter() {
    this.isLeft = true;  // an answer on its way leads nowhere
    together.enter();
  }

  sendAway(reason) {
    this.depart();
    together.explain(reason);
    together.meet();
  }

  // The others learn it at once.
  tell() {
    this.untilVisit = 0;
    this.showTexts();
  }

  nextMode(step) {
    if (!this.leads) return;
    this.wish = after(this.game, this.games, step);
    if (this.isHost) player().set('SharedGame', this.wish);
    this.tell();
  }

  // Somebody else may have got the code.
  async part(seat) {
    const {name} = this.state.seats.find(one => one.seat === seat);
    if (!await dialog.ask(fill('lounge.sendAway', name), translate('dialog.no'), true) || this.isLeft) return;
    await lounge.sendAway(seat);
    this.tell();
  }

  nextHero(step) {
    heroes.chooseShared(after(heroes.shared(), heroes.all(), step));
    this.change();
    this.tips.show(`<size=75%>${heroes.tellSkill(heroes.shared())}`, 8);
  }

  changeName() {
    this.name = together.name;
    this.change();
  }

  change() {
    this.state = lounge.state;
    this.tell();
  }

  copy() {
    CS.Clipboard.text = lounge.code;
    this.tips.show(translate('together.copied'), 4);
  }

  // A window may ask first about the run through the fens.
  begin() {
    if (this.isBackOpen) return this.enter();
    if (this.canCall) return this.callHost();
    if (this.game === fens) fight.enter('team', () => this.leadIn());
    else this.leadIn();
  }

  callHost() {
    lounge.callHost();
    this.tell();
    this.tips.show(translate('lounge.ready.told'), 4);
  }

  leadIn() {
    CS.Moxa.UI.UIManager.Instance.OnNavigation('Lounge');
    this.begins = true;
    this.tell();
  }

  depart() {
    lounge.leave();
    this.leave();
  }

  close() { this.isLeft = true; }

  // With the host all others have to go, and friends may be typing the code. Guests find the way back, or to other friends.
  async back() {
    const question = this.isHost ? 'lounge.leave.ask' : 'lounge.leave.guest', isGuest = lounge.code && !this.isHost;
    if ((this.isHost || !this.refusal) && !await dialog.ask(translate(question), translate('dialog.no'), true)) return;
    this.depart();
    if (isGuest) together.meet();
  }
};
