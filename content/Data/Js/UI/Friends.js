const friends = require('lib/friends');
const {gather} = require('lib/team');
const {TipsWindow} = require('lib/tips_window');
const {fill, list, translate} = require('lib/window');

const rows = 6;

exports.default = class Friends extends TipsWindow {
  texts = {
    'Panel/Title': 'friends.title', 'Panel/Empty': 'friends.none', 'Panel/Ways/Gather': 'team.gather',
    'Panel/Ways/Leave': 'team.leave', Back: 'settings.back',
  };
  clicks = {'Panel/Ways/Gather': 'gather', 'Panel/Ways/Leave': 'leaveTeam', Back: 'back'};
  others = [];
  team = [];

  setup() {
    super.setup();
    for (let row = 1; row <= rows; row++) {
      this.find(`Panel/Player${row}/Choice`).GetComponent(CS.Button).onClick.add(() => this.choose(this.others[row - 1]));
    }
  }

  open() {
    super.open();
    this.refreshList();
  }

  back() {
    this.leave();
    CS.Moxa.UI.UIManager.Instance.AcquireWindow('Account');
  }

  async refreshList() {
    await this.attempt(async () => {
      [this.others, this.team] = await Promise.all([friends.list(), friends.team()]);
    });
    this.showTexts();
  }

  showTexts() {
    super.showTexts();
    for (let row = 1; row <= rows; row++) {
      const other = this.others[row - 1];
      this.find(`Panel/Player${row}`).gameObject.SetActive(Boolean(other));
      if (!other) continue;
      this.setText(`Panel/Player${row}`, other.name);
      this.setText(`Panel/Player${row}/Choice`, translate(`friends.${other.action}`));
    }
    this.find('Panel/Empty').gameObject.SetActive(this.others.length === 0);
    this.find('Panel/Ways/Leave').gameObject.SetActive(this.team.length > 0);
    this.setText('Panel/Team', this.team.length > 0 ? fill('list.colon', translate('team.title'), list(this.team)) : '');
  }

  async choose(other) {
    if (await this.attempt(() => friends.act(other))) this.tips.show(translate(`friends.${other.action}.done`), 3);
    await this.refreshList();
  }

  async gather() { await this.attempt(gather); }

  async leaveTeam() {
    await this.attempt(friends.leaveTeam);
    await this.refreshList();
  }

  async attempt(work) {
    try {
      await work();
      return true;
    } catch (error) {
      console.info(error.message);
      this.tips.show(translate('services.broken'), 3);
      return false;
    }
  }
};
