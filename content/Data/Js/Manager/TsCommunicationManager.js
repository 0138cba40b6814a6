const dialog = require('lib/dialog');
const flow = require('lib/flow');
const friends = require('lib/friends');
const {translate} = require('lib/window');

const {LockFlag} = CS.Moxa.Input;
const {RestErrorHandler, RestManager} = CS.Moxa.Network.Rest;

// Tells the player what the services have to say.
exports.default = class TsCommunicationManager {
  messages = {
    'orvane.orvservice.connect.KickoutNotify': () => this.onKickout(),
    'orvane.zarn.world.InviteTeamNotify': message => friends.onInvitation(message),
  };

  awake() {
    CS.CommunicationManager.Instance.OnConnectionStatusChanged.add(() => this.listen());
    this.errors = RestManager.Instance.GetComponent(RestErrorHandler);
    this.errors.EventRestFailed.add(this.onFailed);
    CS.GameInputManager.Instance.OnUILockFlagChange.add(this.onLock);
  }

  // Windows don't react while the game waits for an answer.
  onLock = flags => {
    clearInterval(this.waiting);
    if (!(flags & LockFlag.NetworkLoading)) return;
    this.waiting = setInterval(() => CS.Moxa.UI.UIManager.Instance.ShowTips(translate('services.waiting'), 1.5), 1000);
  };

  // There is one messenger from the first connection on.
  listen() {
    const {Messenger} = CS.CommunicationManager.Instance.ConnectService;
    if (!Messenger || this.isListening) return;
    this.isListening = true;
    for (const [type, handle] of Object.entries(this.messages)) Messenger.AddHandler(type, handle);
  }

  onFailed = error => {
    if (error.IsBackground) return;
    const reason = error.Status < 0 ? 'silent' : error.Status < 500 ? 'refused' : 'broken';
    CS.Moxa.UI.UIManager.Instance.ShowTips(translate(`services.${reason}`), 3);
  };

  async onKickout() {
    await dialog.ask(translate('account.kickedOut'));
    flow.enter('SceneLogin');
  }

  onDestroy() {
    clearInterval(this.waiting);
    this.errors?.EventRestFailed.remove(this.onFailed);
    CS.GameInputManager.Instance?.OnUILockFlagChange.remove(this.onLock);
  }
};
