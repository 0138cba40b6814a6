const fight = require('lib/fight');
const flow = require('lib/flow');
const touch = require('lib/touch');
const {Window, translate} = require('lib/window');

const {UIManager} = CS.Moxa.UI;

const actions = {Move: 'MoveX', Jump: 'Jump', Attack: 'Attack', Dash: 'Dash', Skill: 'Skill'};

exports.default = class Pause extends Window {
  texts = {'Panel/Title': 'pause.title', 'Panel/Resume': 'pause.resume', 'Panel/Settings': 'lobby.settings', 'Panel/Leave': 'fight.lobby'};
  clicks = {'Panel/Resume': 'leave', 'Panel/Settings': 'settings', 'Panel/Leave': 'giveUp'};

  setup() {
    super.setup();
    for (const shout of [1, 2, 3, 4]) {
      this.find(`Panel/Shouts/${shout}`).GetComponent(CS.Button).onClick.add(() => this.shout(shout));
    }
  }

  open() {
    this.find('Panel/Shouts').gameObject.SetActive(CS.LockStepManager.Instance.IsActive());
    super.open();
    this.group.DefaultSelectable = this.find('Panel/Resume').GetComponent(CS.Button);
    fight.hold(true);
  }

  close() { fight.hold(false); }

  // Beside the panel stands what keys and buttons do.
  showTexts() {
    super.showTexts();
    for (const part of ['Keys', 'Pad']) this.find(part).gameObject.SetActive(!touch.isShown);
    this.find('Panel').anchoredPosition = new CS.Vector2(touch.isShown ? 0 : -480, 0);
    const {hero} = fight.mode;
    for (const [name, action] of Object.entries(actions)) {
      const what = name === 'Skill' && hero ? `skill.${hero.BaseID}` : `<action=${action}>`;  // that one is each hero's own
      this.setText(`Keys/Shown/${name}`, `<action=${action}> ${translate(what)}`);
    }
  }

  // Over the hero's head, where the others see it
  shout(icon) {
    fight.mode.hero.AddChatCommandPVP(icon);
    this.leave();
  }

  settings() { UIManager.Instance.AcquireWindow('Settings'); }
  giveUp() {
    fight.mode?.leave?.();  // so that the others know
    flow.enter('SceneLobby');
  }
  back() { this.leave(); }
};
