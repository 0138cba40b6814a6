const fight = require('lib/fight');
const flow = require('lib/flow');
const heroes = require('lib/heroes');
const {Window, translate} = require('lib/window');

const {MarkdownRenderer} = CS.Moxa.UI.Markdown;
const {RunetextLinkHandler} = CS.Moxa.UI;

exports.default = class Lobby extends Window {
  texts = {
    Title: 'title', 'Menu/Fight': 'lobby.fight', 'Menu/Fens': 'lobby.fens', 'Menu/Stairwell': 'lobby.stairwell',
    'Menu/Story': 'lobby.story', 'Menu/Together': 'lobby.together', 'Menu/Settings': 'lobby.settings', 'Menu/Quit': 'lobby.quit',
    'Strengths/Life': 'strength.life', 'Strengths/Energy': 'strength.energy', 'Strengths/Reach': 'strength.reach',
    'Strengths/Speed': 'strength.speed', 'Strengths/Power': 'strength.power',
  };
  clicks = {
    'Menu/Fight': 'fight', 'Menu/Fens': 'fens', 'Menu/Stairwell': 'stairwell', 'Menu/Story': 'story',
    'Menu/Together': 'together', 'Menu/Settings': 'settings', 'Menu/Quit': 'quit',
  };

  page = 'lore.tower';

  setup() {
    super.setup();
    this.find('Lore').GetComponent(RunetextLinkHandler).onPointerClick.add(link => this.tell(link.linkID));
  }

  open() {
    super.open();
    const strengths = heroes.strengths(heroes.first);
    this.chart('Range').SetVertexPos(strengths.map(() => 1));
    this.chart('Values').SetVertexPos(strengths);
  }

  chart(name) { return this.find(`Strengths/${name}`).GetComponent(CS.Moxa.UI.RadarChart); }

  showTexts() {
    super.showTexts();
    this.tell(this.page);
  }

  // The pages lead to each other.
  tell(page) {
    this.page = page;
    this.find('Lore').GetComponent(MarkdownRenderer).Source = translate(page);
  }

  fight() { this.enter('fight'); }
  fens() { this.enter('fens'); }
  stairwell() { this.enter('stairwell'); }
  enter(place) {
    fight.place = place;
    flow.enter('SceneFight');
  }
  story() { flow.enter('ScenePlot'); }
  together() { CS.Moxa.UI.UIManager.Instance.AcquireWindow('Together'); }
  settings() { CS.Moxa.UI.UIManager.Instance.AcquireWindow('Settings'); }
  quit() { CS.GameGlobal.Quit(); }
};
