const dialog = require('lib/dialog');
const flow = require('lib/flow');
const friends = require('lib/friends');
const team = require('lib/team');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {ConnectionStatus} = CS;
const {LockFlag} = CS.Moxa.Input;
const {RestErrorHandler, RestManager} = CS.Moxa.Network.Rest;

const shortestPause = 5, longestPause = 60;  // seconds, before a lost connection is tried again

// Tells the player what the services have to say, and brings him back to them.
exports.default = class TsCommunicationManager {
  messages = {
    'orvane.orvservice.connect.KickoutNotify': () => this.onKickout(),
    'orvane.zarn.world.InviteTeamNotify': message => friends.onInvitation(message),
    'orvane.zarn.world.JoinTeamNotify': message => friends.onJoined(message),
    'orvane.zarn.world.TeamBroadcastNotify': message => team.onBroadcast(message),
    'orvane.zarn.world.EnterFightNotify': message => team.onFight(message),
  };

  awake() {
    CS.CommunicationManager.Instance.OnConnectionStatusChanged.add(this.onStatus);
    this.errors = RestManager.Instance.GetComponent(RestErrorHandler);
    this.errors.EventRestFailed.add(this.onFailed);
    CS.GameInputManager.Instance.OnUILockFlagChange.add(this.onLock);
  }

  // Whoever is just signing in decides himself.
  onStatus = status => {
    this.listen();
    if (status === ConnectionStatus.Online) Object.assign(this, {staysOnline: true, pause: shortestPause});
    if (status !== ConnectionStatus.Offline || !this.staysOnline) return;
    if (CS.Moxa.UI.UIManager.Instance?.FindWindow('Login')) return this.stayOffline();
    clearTimeout(this.returning);
    this.returning = setTimeout(() => this.comeBack(), this.pause * 1000);
    this.pause = Math.min(2 * this.pause, longestPause);
  };

  async comeBack() {
    try {
      if (await CS.CommunicationManager.Instance.JsStartCommunicationAsync()) CS.SdkManager.Instance.PreStartGame();
    } catch (error) {
      this.stayOffline();  // the player doesn't want to sign in
    }
  }

  stayOffline() {
    this.staysOnline = false;
    clearTimeout(this.returning);
  }

  // Windows don't react while the game waits for an answer.
  onLock = flags => {
    clearInterval(this.waiting);
    if (!(flags & LockFlag.NetworkLoading)) return;
    this.waiting = setInterval(() => showTip(translate('services.waiting'), 1.5), 1000);
  };

  // There is one messenger from the first connection on.
  listen() {
    const manager = CS.CommunicationManager.Instance, {Messenger} = manager.ConnectService;
    if (!Messenger || this.isListening) return;
    this.isListening = true;
    for (const [type, handle] of Object.entries(this.messages)) manager.RegisterHandler(Messenger, type, message => this.take(handle, message));
  }

  async take(handle, message) {
    try {
      await handle(message);
    } catch (error) {
      console.info(error.message);
      this.tell('broken');
    }
  }

  onFailed = error => {
    if (error.IsBackground) return;
    const reason = error.Status < 0 ? 'silent' : error.Status < 500 ? 'refused' : 'broken';
    this.tell(reason);
  };

  tell(reason) { showTip(translate(`services.${reason}`)); }

  async onKickout() {
    this.stayOffline();
    await dialog.ask(translate('account.kickedOut'));
    flow.enter('SceneLogin');
  }

  onDestroy() {
    this.stayOffline();
    clearInterval(this.waiting);
    this.errors?.EventRestFailed.remove(this.onFailed);
    CS.GameInputManager.Instance?.OnUILockFlagChange.remove(this.onLock);
  }
};
