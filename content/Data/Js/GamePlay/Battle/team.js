// Players of several devices on one side, in any fight. All clients run this in the same steps, so it asks nothing that could
// differ: no clock, no chance but the battle's own, and the own hero only for what is seen.

const codec = require('lib/codec');
const {isResting} = require('lib/heroes');
const {showTip} = require('lib/tips');
const together = require('lib/together');
const {fill, translate} = require('lib/window');

const endOfFight = 999;  // the command that ends it for all
const longestFall = 2500;  // milliseconds
const longestFight = 86400;  // seconds
const longestAnswer = 900;  // steps, also on a slow device
const elbowRoom = 1.2, slide = {one: 8.5, both: 6};  // between friends who rest, and how fast they make it
const longestWait = 300;  // until whoever hears nothing asks again

module.exports = Mode => class extends Mode {
  isShared = true;
  news = '';  // what is told as the next stage begins
  restore = {code: 0, type: ''};  // the message by which whoever comes back learns how far the others are
  deeds = [];  // of each player, in the stages before: {hits, damage}
  told = new Map();  // the first half of such a state, by the seat that tells it
  turns = new Map();  // of those who were to tell the state: {seat, state}, by the step
  questions = new Map();  // how the fight stands, by who comes back: {step, times}
  returnedAt = -Infinity;  // the step
  consolation = 'forsaken.text';  // for them, once all others have left

  get hero() { return this.battle.PlayerSelf; }
  get team() { return together.heroes().filter(hero => hero.netState === 0); }
  get players() { return together.players(this.hero); }
  get isOut() { return this.isRunning && this.hero.Attr.IsHPZero; }
  get rules() { throw new Error('Each mode has its own'); }

  // Heroes count anew in each stage.
  leaveStage() { this.deeds = together.heroes().map(hero => this.deedsOf(hero)); }

  deedsOf(hero) {
    const now = super.deedsOf(hero), {hits = 0, damage = 0} = this.deeds[together.heroes().indexOf(hero)] ?? {};
    return {hits: hits + now.hits, damage: damage + now.damage};
  }

  enterStage() {
    this.battle.ClearCamAndPlayerBoundsRegion();
    this.rules.PreloadFinished = true;
  }

  tick(milliseconds) {
    if (this.isOver) this.lookOn(milliseconds);
    if (!this.isRunning) this.comeIn();
    if (!this.passage?.IsFinished()) return;
    const {onPassed} = this;
    this.passage = null;
    onPassed();
  }

  second(...now) {
    super.second(...now);
    if (this.isRunning && !this.passage && !this.isOver) this.makeRoom();
  }

  // Whoever comes to rest inside a friend slides beside him: nobody could tell which of them he is.
  makeRoom() {
    const resting = this.standing.filter(isResting).sort((one, other) => one.Position.x - other.Position.x);
    const hasCome = hero => this.resting.get(hero) !== hero.Position.x;
    resting.slice(1).forEach((hero, place) => {
      const {x, y} = hero.Position, before = resting[place], {Position: at} = before;
      if (x - at.x >= elbowRoom || Math.abs(y - at.y) > elbowRoom) return;
      const coming = [before, hero].filter(hasCome), speed = coming.length > 1 ? slide.both : slide.one;
      for (const one of coming) one.ActorPosition.AddVelocity(CS.BattleUtils.GetFp2ForTS(one === hero ? speed : -speed, 0));
    });
    this.resting = new Map(resting.map(hero => [hero, hero.Position.x]));
  }

  comeIn() {
    this.isRunning = true;
    this.resting = new Map();  // and where they did a second ago
    this.gather();
    const windows = CS.Moxa.UI.UIManager.Instance;
    require('lib/fight').uncover();
    if (windows.FindWindow('Fight')) windows.RecycleWindow('Fight', true);  // that of the stage before
    windows.AcquireWindow('Fight');
    this.rules.ShowBoards();
    together.showLives(this.players);
    this.walkIn();
  }

  gather() {
    Object.assign(this, {monsters: [], deadCount: 0, boss: null, wave: 0, waveCount: 0});
    this.rules.BattleStart();
  }

  walkIn() {
    this.pass(new this.Entry(), () => {
      this.battle.BattleStart();
      this.beginStage();
    });
    CS.GameInputManager.Instance?.SetUIActionLock(CS.Moxa.Input.LockFlag.ScriptRequire, false);  // whoever wants to pause can do so on the way in
  }

  // The battle moves the heroes, or waits for them to go.
  pass(passage, onPassed) {
    Object.assign(this, {passage, onPassed});
    this.battle.RegisterBattleProcessAndStart(passage, '');
  }

  // Whoever has fallen stands up again with each wave.
  beginWave(wave, waveCount) {
    super.beginWave(wave, waveCount);
    this.rules.ReviveAllPlayer();
  }

  die(dead) {
    this.strikeOff(dead);
    if (this.isOver) return;
    if (CS.LockStepManager.Instance.AllPlayerDie()) {
      this.isForsaken = dead.netState !== 0 && this.team.length > 0;
      this.end(false);
    } else this.rules.ChangeWatchPlayer();
    if (!this.isOver && this.mayRise && dead !== this.hero && this.team.includes(dead)) showTip(translate(this.comfort), 4);
  }

  // Who lies there when the last friend leaves wasn't beaten.
  end(isWon) {
    super.end(isWon);
    if (this.isForsaken) this.tale = [translate(this.consolation)];
  }

  // By the steps of the fight: whoever comes back finds it decided for all, or for nobody.
  concludeAfter(milliseconds) { this.lastLook = milliseconds; }

  lookOn(milliseconds) {
    this.lastLook -= milliseconds;
    if (this.lastLook <= (this.isSomebodyFalling() ? -longestFall : 0)) this.conclude();
  }

  // Whoever hasn't vanished by then would stay in the picture.
  isSomebodyFalling() { return this.battle.PlayerObjMgr.ActorList.some(({IsMonster, Attr}) => IsMonster && Attr.IsHPZero); }

  // Everything stands still from now on. Those who don't know yet how it has ended learn that it has, before this client is gone.
  conclude() {
    if (this.isConcluded) return;
    this.isConcluded = true;
    const {InputManager} = CS.PVP;
    InputManager.Instance.AddCacheCmd(endOfFight, 0, 0, 0);
    InputManager.Instance.Tick(0);
    CS.LockStepManager.Instance.OnGameEndImpl(0);  // it won't hear its own command any more
    super.conclude();
  }

  get mayRise() { return this.wave < this.waveCount; }
  get fate() { return this.mayRise ? 'watch.down' : 'watch.fallen'; }
  get watched() { return this.rules.curWatchPlayer; }

  // It ends once all have left, and is free for another match.
  leaveRoom() { CS.LockStepManager.Instance.SendQuitLockstep(); }

  // The others see it at once. The relay isn't told, so the seat stays free for whoever comes back by the code.
  leave() {
    if (this.isAlone) return this.rules.QuitFight(0);
    const {InputManager} = CS.PVP, state = {$type: 'FightExDataGameStateSync', flag: CS.FightExDataGameStateFlag.Leave};
    InputManager.Instance.AddExDataCmd_Buffer(CS.FightExDataType.TsGameState, codec.encode(state));
    InputManager.Instance.Tick(0);  // before this client is gone
    together.showWayBack();
  }

  // ---- When a state differs, or somebody comes back who has missed a part, the stage begins anew for all

  get isDecided() { return this.isWon || this.isConcluded; }

  restart(seconds = 0) {
    if (this.isDecided) return;
    if (this.isOver) this.takeBack();
    const clock = CS.LockStepManager.Instance;
    clock.ForgetAnnouncements();
    if (clock.IsSimpleLogicPlay()) this.news = this.welcome();
    this.battle.ReleaseProcess();
    this.passage = null;
    this.battle.SetBattleState(CS.BattleState.NotStart);  // its clock waits for all
    this.battle.EnterStage(this.battle.BattleContextBase, null);  // what scripts have changed there is gone
    this.rules.RenewHeroes();
    this.battle.AccumulatedFightTimeBase = seconds;  // so long they have fought
    this.deeds = [];
    this.questions.clear();
    this.battle.BllContainer?.InitFresh(this.battle.CurStageModel, true);
    this.isRunning = false;
    clock.ClearHashError();
    clock.ClearFightReconnect();
    clock.ReconnectSucceed();
    clock.OnFighterReconnect();
  }

  // Whoever comes back in the last moment saves a fight that seemed lost.
  takeBack() {
    Object.assign(this, {isOver: false, isForsaken: false, tale: []});
    this.freeze(false);
  }

  // Without a name it is for this player.
  welcome(name) { return name ? fill(`together.returned${this.loss}`, name) : translate(`together.isBack${this.loss}`); }
  get loss() { return ''; }  // names the texts that tell what begins anew

  // Told as the stage begins anew: a tip would go with the old one's window.
  PlayerOnLine(index) {
    showTip('', 0);  // perhaps that he has left
    this.news = this.welcome(together.nameAt(index));
  }

  FightReset() { this.restart(); }

  // The last steps won't come any more.
  onClosed() { this.conclude(); }

  // The others have seen how it ended before this player was back.
  FightEnd() {
    together.explain('together.ended');
    this.rules.RequestQuitFight(0);
  }

  // The first of those who have been there tells it, which is the host. If nothing comes from that one, the next question is for
  // another.
  FightReconnectData(isAwaited) {
    if (isAwaited !== '1' || this.isWon) return;
    const {m_reconnectPlayerId: returning, m_logicFrame: step} = CS.LockStepManager.Instance, last = this.questions.get(returning);
    this.questions.set(returning, {step, times: step - last?.step <= longestWait ? last.times + 1 : 0});
    this.askWitness();
  }

  askWitness() {
    const {m_reconnectPlayerId: returning} = CS.LockStepManager.Instance;
    const witnesses = CS.PvpDefine.ls_info.playerList.filter(one => one.netState === 0 && one.playerUid !== returning);
    this.giveTurn(witnesses[(this.questions.get(returning)?.times ?? 0) % witnesses.length]);
  }

  // All know whose turn it is, and hear nobody else. Whoever has been there goes on from what he knows himself: only who comes back
  // has to believe it, or everybody, where their states differ.
  giveTurn(witness, isBelieved = false) {
    const clock = CS.LockStepManager.Instance, step = clock.m_logicFrame;
    if (!witness) return;
    const state = clock.IsSimpleLogicPlay() ? undefined : this.describeState();
    this.turns.set(step, {seat: witness.index, state: isBelieved ? undefined : state});
    for (const past of this.turns.keys()) if (step - past > longestAnswer) this.turns.delete(past);
    if (state && witness.playerUid === CS.PvpDefine.playerID) this.tellState(state);
  }

  // Whoever comes back can't know who was asked meanwhile.
  mayTell(sender, step) {
    const clock = CS.LockStepManager.Instance;
    if (clock.IsSimpleLogicPlay()) this.returnedAt = clock.m_logicFrame;
    return clock.m_logicFrame - (this.turns.get(step)?.seat === sender ? step : this.returnedAt) <= longestAnswer;
  }

  // Whoever comes back hears nothing before the first of the two messages.
  tellState([told, memory]) {
    const queue = CS.PVP.InputManager.Instance;
    queue.AddExDataCmd_Buffer(this.restore.code, told);
    queue.AddExDataCmd_Buffer(CS.FightExDataType.TsDungeonSync, memory);
  }

  describeState() {
    const members = CS.PvpDefine.ls_info.playerList;
    // It continues without those who have left: a bit for each.
    const left = members.reduce((places, {index, netState}) => netState === 0 ? places : places | 1 << index, 0);
    const told = {...this.reached, $type: this.restore.type, rooms: [{useTime: this.battle.AccumulatedFightTime}], continueType: left};
    return [codec.encode(told), codec.toBytes({...this.memory, step: CS.LockStepManager.Instance.m_logicFrame})];
  }

  get reached() { return {}; }  // in its words
  // What it has no room for
  get memory() { return {deeds: together.heroes().map(hero => this.deedsOf(hero))}; }

  // When there is none, nothing is left to come back to. The clock leads out.
  FightIsOver() { together.explain('together.over'); }

  receive(sender, code, bytes) {
    if (code === this.restore.code) this.told.set(sender, bytes);
    if (code !== CS.FightExDataType.TsDungeonSync || !this.told.has(sender)) return;
    const {step} = codec.fromBytes(bytes), [told, memory] = this.turns.get(step)?.state ?? [this.told.get(sender), bytes];
    this.told.delete(sender);
    if (this.mayTell(sender, step) && !this.isDecided) this.goOnFrom(codec.decode(this.restore.type, told), codec.fromBytes(memory));
  }

  // All begin anew. What each has done before is news for everybody then.
  goOnFrom({rooms: [{useTime = 0} = {}] = [], continueType: left = 0}, {deeds}) {
    CS.LockStepManager.Instance.LearnWhoLeft(left);
    this.restart(Math.min(useTime, longestFight));
    this.recall(deeds);
  }

  recall(deeds) { this.deeds = deeds.map(({hits, damage} = {}) => ({hits: Number(hits) || 0, damage: Number(damage) || 0})); }
};
