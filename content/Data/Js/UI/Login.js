const {game} = require('lib/files');
const flow = require('lib/flow');
const services = require('lib/services');
const touch = require('lib/touch');
const tower = require('lib/tower');
const {Window, translate} = require('lib/window');

const {RecordFile} = CS.Moxa.Asset;

// Guests need no window to be known again.
const isGuest = () => Boolean(game().get('AccountID')) && game().get('AccountID') === game().get('GuestAccountID');

exports.default = class Login extends Window {
  texts = {Title: 'title', Offline: 'login.offline'};
  clicks = {Start: 'start', Offline: 'playOffline'};

  open() {
    this.hint = RecordFile.AreShared() ? 'login.twice' : '';
    this.find('Offline').gameObject.SetActive(false);
    tower.show(this);
    super.open();
  }

  showTexts() {
    super.showTexts();
    this.setText('Start', translate(touch.isUsed ? 'login.tap' : 'login.start'));
    this.setText('Hint', this.hint && translate(this.hint));
  }

  showChoice() {
    super.showChoice();
    this.showTexts();
  }

  // Without services, or when they can't be had, the game is played on this device alone.
  async start() {
    if (!services.isOffered()) return this.enter();
    this.tell('login.connecting');
    const player = CS.SdkManager.Instance;
    if (isGuest()) player.SetSelectAuthChannel('guest');
    let isOnline = false, hint = 'services.silent';
    try {
      isOnline = await CS.CommunicationManager.Instance.JsStartCommunicationAsync();
    } catch (error) {
      hint = 'login.refused';
    }
    if (player.IsGuest) game().set('GuestAccountID', game().get('AccountID'));
    if (isOnline) return this.enter();
    this.tell(hint);
    this.find('Offline').gameObject.SetActive(true);
  }

  playOffline() { services.playOffline(); }

  tell(hint) {
    this.hint = hint;
    this.showTexts();
  }

  enter() {
    if (services.isOnline()) CS.SdkManager.Instance.PreStartGame();
    flow.enter('SceneLobby');
  }
};
