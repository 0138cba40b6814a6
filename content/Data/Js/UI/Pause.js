const couch = require('lib/couch');
const dialog = require('lib/dialog');
const fight = require('lib/fight');
const flow = require('lib/flow');
const plunge = require('lib/plunge');
const touch = require('lib/touch');
const {Window, fill, translate} = require('lib/window');

const {UIManager} = CS.Moxa.UI;

// What the actions are called; the skill is each hero's own.
const actions = {MoveX: 'fight.walk', Jump: 'action.Jump', Attack: 'action.Attack', Dash: 'action.Dash', Skill: 'action.Skill', Map: 'fight.map', Menu: 'fight.pause'};
const touched = ['MoveX', 'Jump', 'Attack', 'Dash', 'Skill'];
const shouts = [1, 2, 3, 4];  // to friends
const pictureOf = shout => `<sprite="UI/Atlas/TeamPVE/TeamPVE" name="IconRoulette${shout}"/>`;

exports.default = class Pause extends Window {
  texts = {
    'Panel/Title': 'pause.title', 'Panel/Resume': 'pause.resume', 'Panel/Oils': 'tree.open', 'Panel/Settings': 'lobby.settings', 'Panel/Leave': 'fight.lobby',
  };
  clicks = {'Panel/Resume': 'leave', 'Panel/Oils': 'Tree', 'Panel/Settings': 'Settings', 'Panel/Leave': 'giveUp'};

  setup() {
    super.setup();
    this.find('Menu').GetComponent(CS.ButtonAction).OnClick.add(() => UIManager.Instance.IsTopWindow('Pause') && this.goBack());
  }

  open() {
    const hasOthers = CS.LockStepManager.Instance.IsActive();
    this.texts['Panel/Title'] = hasOthers ? 'pause.shared' : 'pause.title';
    this.texts['Panel/Leave'] = fight.isRun ? 'pause.later' : 'fight.lobby';
    super.open();
    this.group.DefaultSelectable = this.find('Panel/Resume').GetComponent(CS.Button);
    fight.hold(true);
  }

  close() {
    fight.hold(false);
    this.keepPicture(false);
  }

  // Of the fight, which stands still. Under other windows it shows what they change.
  keepPicture(isKept) {
    const pipeline = CS.ZarnRenderPipeline.Current;
    if (pipeline) pipeline.KeepsWorld = isKept;
  }

  // Whose keys are told: of two, those of who has used his last.
  get hero() { return (couch.isOn && fight.mode.team[couch.lastActive.id]) || fight.mode.hero; }

  // Who play on
  get hasFriends() { return Boolean(fight.mode.isShared) && fight.mode.players.some(({isOwn, member}) => !isOwn && member.netState === 0); }

  // The player may choose other controls in the settings.
  update() {
    super.update();
    this.keepPicture(CS.Moxa.GameTime.timeScale === 0 && UIManager.Instance.IsTopWindow('Pause'));
    if (fight.mode.isLeft) return;  // its heroes are gone
    if (touch.isShown !== this.isTouched || this.hero !== this.told) this.showTexts();
  }

  // Beside the panel stands what keys, buttons and fingers do.
  showTexts() {
    super.showTexts();
    this.isTouched = touch.isShown;
    this.told = this.hero;
    for (const device of ['Keys', 'Pad']) {
      this.tell(device, Object.keys(actions), action => `<action=${action}>`);
      this.find(`${device}/Shown/Map`).gameObject.SetActive(Boolean(fight.mode.showMap));
    }
    this.tell('Fingers', touched, action => touch.sign(action, this.told.BaseID));
  }

  tell(device, told, sign) {
    const isShown = this.isTouched === (device === 'Fingers');
    this.find(device).gameObject.SetActive(isShown);
    for (const action of isShown ? told : []) {  // fingers have no names for keys
      const what = action === 'Skill' ? `skill.${this.told.BaseID}` : actions[action];
      this.setText(`${device}/Shown/${action}`, `${sign(action)} ${translate(what)}`);
    }
    this.find(`${device}/Shown/Plunge`).gameObject.SetActive(plunge.isOf(this.told));
    this.setText(`${device}/Shown/Plunge`, touch.tell(translate('fight.plunge'), this.told.BaseID));
    for (const shout of shouts) {
      const place = `${device}/Shown/Shout${shout}`, by = device === 'Fingers' ? pictureOf(shout) : `<action=Shout${shout}>`;
      this.find(place).gameObject.SetActive(this.hasFriends);
      this.setText(place, `${by} ${fill('list.quote', translate(`pause.shout${shout}`))}`);
    }
  }

  // The fight may end while the question is open.
  async giveUp() {
    if (this.hasFriends && !await dialog.ask(translate('pause.leave.ask'), translate('dialog.no'), true)) return;
    fight.mode?.leave?.();  // so that the others know
    flow.enter('SceneLobby');
  }
  back() { this.leave(); }
};
