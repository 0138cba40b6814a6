const cloudSave = require('lib/cloud_save');
const services = require('lib/services');
const {TipsWindow} = require('lib/tips_window');
const {plain, translate} = require('lib/window');

const {MarkdownRenderer} = CS.Moxa.UI.Markdown;
const {UIManager} = CS.Moxa.UI;

const player = () => CS.SdkManager.Instance;

// Who is signed in, what the services announce, and what they keep for the player.
exports.default = class Account extends TipsWindow {
  texts = {
    'Panel/Title': 'account.title', 'Panel/Saved': 'cloud.title', 'Panel/Upload': 'cloud.upload', 'Panel/Download': 'cloud.download',
    'Panel/Friends': 'friends.title', Back: 'settings.back',
  };
  clicks = {
    'Panel/Upload': 'upload', 'Panel/Download': 'download', 'Panel/Friends': 'friends', 'Panel/SignOut': 'changePlayer', Back: 'leave',
  };

  showTexts() {
    super.showTexts();
    const isOnline = services.isOnline();
    for (const name of ['Saved', 'Upload', 'Download', 'Friends']) this.find(`Panel/${name}`).gameObject.SetActive(isOnline);
    this.setText('Panel/Name', isOnline ? plain(player().GetAccountName()) : translate('account.offline'));
    this.setText('Panel/SignOut', translate(isOnline ? 'account.signOut' : 'account.signIn'));
    this.lead('Panel/SignOut', !isOnline);
    this.showNews();
  }

  async showNews() {
    const news = this.find('Panel/News').GetComponent(MarkdownRenderer);
    news.Source = '';
    try {
      const found = await services.announcements(CS.SettingsManager.Instance.MiscSettings.Language);
      news.Source = found.map(({title, content}) => `# ${title}\n${content}`).join('\n\n');
    } catch (error) {
      news.Source = translate('services.silent');
    }
  }

  async tell(work) {
    let result;
    try {
      result = await work();
    } catch (error) {
      console.info(error.message);
      result = 'services.broken';
    }
    this.tips.show(translate(result), 3);
  }

  upload() { this.tell(cloudSave.upload); }
  download() { this.tell(cloudSave.download); }
  friends() {
    this.leave();
    UIManager.Instance.AcquireWindow('Friends');
  }

  changePlayer() {
    if (services.isOnline()) {
      CS.CommunicationManager.Instance.StopCommunication();
      CS.SdkManager.ClearAccountEntry();
    }
    CS.GameGlobal.Instance.ResetGame();
  }
};
