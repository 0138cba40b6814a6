// Fights of several devices: the way into one and back, and what the native side tells while one runs.

const codec = require('lib/codec');
const fight = require('lib/fight');
const {player} = require('lib/files');
const flow = require('lib/flow');
const heroes = require('lib/heroes');
const lounge = require('lib/lounge');
const runs = require('lib/runs');
const seats = require('lib/seats');
const services = require('lib/services');
const {showTip} = require('lib/tips');
const {brief, fill, list, plain, translate} = require('lib/window');

const skinOf = hero => heroes.skinId(hero, heroes.skinOf(hero));
const room = () => CS.PvpDefine.ls_info;

const leave = () => flow.enter('SceneLobby');
let loss = '';       // why a fight was left
let isBack = false;  // from one, to play again
let isAway = false;  // from one that goes on
let delay = '';      // of the fight, and the newest frame, as they were a second ago
let newest = 0;
let gone = [];       // the places of those who have left
let late = [];       // the names of those without whom a match can't begin
let waiting = [];    // the seats of those who have come to the host's room since
let absence = {news: '', isAwaited: false};  // what is told of the room while this player isn't there, and whether friends wait

const lobbyErrors = {ServerOverload: 'rooms.busy', RoomFull: 'rooms.full', RoomNotExist: 'rooms.gone'};

// What the player will read in the lobby
function explain(reason) { loss ||= reason; }

function lose(reason) {
  explain(reason);
  isAway = true;  // it may go on, and he may want to come back
  leave();
}

const events = {
  QuitToLobby: leave, OnReconnectFailed: () => lose('together.lost'), LoadPvpScene: scene => flow.enter(scene),
  LoadTeamPveScene: () => flow.enter('ScenePvpBreed'), LoadBossRushPveScene: () => flow.enter('ScenePvpBoss'),
  ShowOneLineTip: showTip, ShowPlayerTip: showTip,
  ShowPVPEvent(payload) { showTip(JSON.parse(payload)[1]); },
  ShowLobbyErrorTip(reason) { showTip(translate(lobbyErrors[reason] ?? 'services.refused')); },
  // Whoever has started the game with a code
  JoinRefused(reason) {
    explain(reason);
    if (CS.Scene.Active().name === 'SceneLobby') module.exports.offerReturn();
  },
  JoinedLounge() {
    isBack = true;
    if (CS.Scene.Active().name === 'SceneLobby') module.exports.offerReturn();
  },
  OnOtherLogin: () => lose('together.elsewhere'),
};

const tellLate = () => (late.length > 0 ? fill('together.waitsFor', list(late)) : translate('together.waitsForAll'));

const isOpen = window => Boolean(CS.Moxa.UI.UIManager.Instance.FindWindow(window));
const isHere = ({state}) => state === 'ESS_Here';

// He reads a result, or as the host does something else.
function isElsewhere() {
  if (!lounge.code || isOpen('Lounge')) return false;
  return (fight.mode?.isConcluded && !fight.mode.isLeft) || (lounge.isHost && !CS.LockStepManager.Instance?.IsActive());
}

async function askForRoom() {
  const {isAwaited} = absence, refusal = await lounge.keepSeat(), {isPlaying, seats: all} = lounge.state, friends = all.filter(isHere).map(({name}) => name);
  if (refusal) absence = {news: translate(refusal), isAwaited: false};
  else if (isPlaying) absence = {news: translate('lounge.others'), isAwaited: false};
  else absence = {news: friends.length > 0 ? fill('lounge.waiting', list(friends)) : '', isAwaited: friends.length > 0};
  if (absence.isAwaited && !isAwaited && !isOpen('Result')) showTip(fill('lounge.waits', list(friends)), 10);
}

// Who is there, as the host's device knows. Once the match runs, only a host asks: he can begin anew with all.
async function lookAround() {
  const clock = CS.LockStepManager.Instance, isOn = lounge.code && clock?.IsActive() && !clock.m_isGameOver, hasBegun = clock?.m_maxFrameNum > 0;
  if (isElsewhere()) return askForRoom();
  absence = {news: '', isAwaited: false};
  if (!hasBegun) waiting = [];
  else late = [];
  if (!isOn || (hasBegun && !(lounge.isHost && fight.mode?.describeRun && !fight.mode.isOver))) return;
  await lounge.visit('', false);
  const {own, seats: all} = lounge.state;
  late = all.filter(({isLate, seat}) => isLate && seat !== own).map(({name}) => name);
  const here = all.filter(isHere), news = here.filter(({seat}) => !waiting.includes(seat));
  if (hasBegun && news.length > 0) showTip(fill('lounge.waits', list(news.map(({name}) => name))), 10);
  waiting = here.map(({seat}) => seat);
}

// Why a fight stands still, when it is up to the network or to the others.
function findDelay() {
  const clock = CS.LockStepManager.Instance;
  if (!clock?.IsActive() || clock.m_isGameOver) return '';
  if (clock.m_maxFrameNum === 0) return tellLate();
  if (clock.m_maxFrameNum === newest) return translate('together.cutOff');
  const behind = Math.round(clock.PendingLogicFrameCount() / clock.m_logicFps);
  if (behind > 1) return fill('together.behind', behind);
  const isReady = member => member.enterNextStage || member.changeSceneOver;
  const members = room().playerList;
  if (!members.some(member => member.playerUid === CS.PvpDefine.playerID && isReady(member))) return '';
  const late = members.filter(member => member.netState === 0 && !isReady(member));
  return late.length > 0 ? fill('together.waitsFor', list(late.map(nameOf))) : '';
}

const actors = () => [...CS.PVP.ActorManager.Instance?.m_actorList ?? []];

const seatOf = ({playerUid, index}) => (Number(room().seat) > 0 ? Number(playerUid) : index + 1);
const nameOf = member => plain(member.playerName) || fill('together.seat', seatOf(member));

function tellWhoHasLeft() {
  const members = CS.LockStepManager.Instance?.IsActive() ? room().playerList.filter(member => member.netState !== 0) : [];
  const news = members.filter(({index}) => !gone.includes(index));
  if (news.length > 0) showTip(fill('together.left', list(news.map(nameOf))));
  gone = members.map(({index}) => index);
}

// Short ones happen all the time. Before the fight begins, its window is missing, in which one reads this and can leave.
function tellDelay() {
  const windows = CS.Moxa.UI.UIManager.Instance, now = findDelay();
  if (now && delay) {
    const isLoaded = CS.LockStepManager.Instance.m_lockStep.m_state === CS.LockStepState.LoginFinish;
    if (isLoaded && !windows.FindWindow('Fight')) windows.AcquireWindow('Fight');
    showTip(now, 1.5);
  }
  delay = now;
  newest = CS.LockStepManager.Instance?.m_maxFrameNum;
}

const ends = ['QuitToLobby', 'OnReconnectFailed', 'FightEnd'];

// The mode knows best. Who reads how the match has ended isn't disturbed when its room closes.
function onEvent(name, payload) {
  const {mode} = fight;
  if (ends.includes(name) && CS.Moxa.UI.UIManager.Instance.FindWindow('Gathering')) lose('together.closed');
  else if (ends.includes(name) && mode?.isShared && mode.isOver && !mode.isLeft) mode.onClosed?.();
  else if (mode?.isShared && mode[name]) mode[name](payload);
  else events[name]?.(payload);
}

// Above the head
function showLife(hero, isShown) {
  const {always, none} = CS.PlayerShowHPMode;
  hero.InfoBoardSettings = Object.assign(hero.InfoBoardSettings, {HPMode: isShown ? always : none});
}

// What the others will see of this player
function prepare() {
  const hero = heroes.shared(), extraInfo = lounge.isHost ? codec.toJson(runs.brought()) : '';
  Object.assign(CS.PvpDefine.preparedData, {heroId: hero, skinId: skinOf(hero), extraInfo});
}

// Whoever plays has an edge in his colour, also where two play the same hero, and so is what stands above his head.
const colored = ['Member/Name', 'Own', 'Status/ArenaBar/Left'];
function paint({ActorModel, UIInfoBoard}, color) {
  ActorModel?.Renderer?.SetOutlineColor(color);
  const board = UIInfoBoard?.transform;
  if (!board) return;
  for (const path of colored) board.Find(path).GetComponent(CS.Graphic).color = color;
  board.GetComponent(CS.PlayerUIInfoBoard).MainStatus.tintColor = color;
}

module.exports = {
  prepare,
  explain,
  tellLate,
  // What the player calls himself; else what his account does, where there is one.
  async learnName() {
    let name = player().get('Name', '');
    if (!name && services.isOnline()) ({name} = await services.get('GetName'));
    CS.PvpDefine.preparedData.playerName = brief(name);
  },
  get name() { return CS.PvpDefine.preparedData.playerName; },
  takeName(name) {
    player().set('Name', name);
    CS.PvpDefine.preparedData.playerName = brief(name);
  },
  get isNameless() { return !module.exports.name && player().get('Name') === undefined; },  // and was never asked
  heroes: () => actors().map(({m_playerObj}) => m_playerObj),
  // Who fights, as marks above their heroes tell it.
  players: own => actors().map(({m_playerObj: hero, m_index}) => {
    const member = room().playerList[m_index];
    return {hero, member, name: nameOf(member), seat: seatOf(member), isOwn: hero === own};
  }),
  // Also for what the native side tells of them
  nameHeroes() { for (const actor of actors()) actor.m_name = nameOf(room().playerList[actor.m_index]); },
  showLife,
  // How much the others have left, unless they hide
  showLives(players) {
    for (const {hero, isOwn, seat} of players) {
      paint(hero, seats.color(seat));
      if (isOwn) continue;
      showLife(hero, true);
      hero.UIInfoBoard?.MainStatus.SetOBMode(true);
    }
  },
  nameAt: index => nameOf(room().playerList[index]),
  nameOfHero: hero => nameOf(room().playerList[actors().find(({m_playerObj}) => m_playerObj === hero).m_index]),

  get hasNetwork() { return CS.FightSvrManager.GetLocalIpAddr() !== ''; },
  // Back in the lobby, the way to the others is open.
  offerReturn() { if (loss || isBack) module.exports.meet(); },
  meet() { CS.Moxa.UI.UIManager.Instance.AcquireWindow(lounge.code ? 'Lounge' : 'Together'); },
  takeLoss() {
    const reason = loss;
    loss = '';
    isBack = false;
    return reason;
  },
  get isAway() { return isAway; },
  get absence() { return absence; },
  // In their room, where there is one
  showWayBack() {
    isAway = true;
    isBack ||= lounge.code !== '';
  },
  endAbsence() { isAway = false; },  // the fight is over
  goBack() {
    isBack = true;
    leave();
  },
  enter() {
    isAway = false;
    prepare();
    flow.enter(CS.FightSvrManager.MatchScene);
  },
  // A boss rush without others, and without a room.
  alone() {
    const hero = heroes.chosen();
    CS.ScenePvpBoss.InitFakeSinglePlayerFighterInfo(codec.encode({$type: 'BossRushFightPlayerData', actorId: hero, skinId: skinOf(hero)}));
    flow.enter('ScenePvpBoss');
  },

  start() {
    CS.JsManager.Instance.OnCsEvent.add(onEvent);
    this.clock = setInterval(() => {
      lookAround();
      tellWhoHasLeft();
      tellDelay();
    }, 1000);
  },
  stop() {
    clearInterval(this.clock);
    CS.JsManager.Instance?.OnCsEvent.remove(onEvent);
  },
};
