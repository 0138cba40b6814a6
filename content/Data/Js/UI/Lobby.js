const ahead = require('lib/ahead');
const dialog = require('lib/dialog');
const fight = require('lib/fight');
const {player} = require('lib/files');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const lounge = require('lib/lounge');
const runs = require('lib/runs');
const saves = require('lib/saves');
const services = require('lib/services');
const stories = require('lib/stories');
const together = require('lib/together');
const touch = require('lib/touch');
const tower = require('lib/tower');
const {Window, after, fill, translate, usesKeys} = require('lib/window');

const {MarkdownRenderer} = CS.Moxa.UI.Markdown;
const {RunetextLinkHandler} = CS.Moxa.UI;

const pages = () => [...ahead.isOpen() ? ['ahead'] : [], 'lore.tower', 'lore.lamps'];
const known = {'Menu/Story': 'knowsFerry', 'Menu/Fens': 'knowsFens'};  // places of the story that one was shown
const runsWait = {'Menu/Fens': 'fens', 'Menu/Stairwell': 'stairwell'};

const isInMenu = path => path.startsWith('Menu/');
const told = ['Menu/Story', 'Menu/Fens', 'Menu/Stairwell', 'Menu/Bosses', 'Menu/Fight', 'Menu/Together', 'Menu/Settings'];  // in help, in this order

const untilRead = 10000;  // milliseconds, before the page of a hero gives way to the first one again

const isHelp = page => String(page).startsWith('help.');

let last;  // where one went from here

exports.default = class Lobby extends Window {
  texts = {
    Title: 'title', 'Menu/Fight': 'lobby.fight', 'Menu/Fens': 'lobby.fens', 'Menu/Stairwell': 'lobby.stairwell',
    'Menu/Bosses': 'together.ScenePvpBoss', 'Menu/Story': 'lobby.story', 'Menu/Together': 'lobby.together',
    'Menu/Settings': 'lobby.settings', 'Menu/Quit': 'lobby.quit', Account: 'account.title', Question: 'help.sign', Book: 'lobby.book',
    'Strengths/Life': 'strength.life', 'Strengths/Haste': 'strength.haste', 'Strengths/Reach': 'strength.reach',
    'Strengths/Speed': 'strength.speed', 'Strengths/Power': 'strength.power',
  };
  clicks = {
    Page: 'turnPage', Question: 'explain', 'Hero/Next': 'nextHero', 'Hero/Skin': 'Wardrobe',
    'Menu/Fight': 'fight', 'Menu/Fens': 'fens', 'Menu/Stairwell': 'stairwell', 'Menu/Bosses': 'bosses',
    'Menu/Story': 'story', 'Menu/Together': 'together', 'Menu/Settings': 'Settings', 'Menu/Quit': 'quit', Account: 'Account', Book: 'Book',
  };

  setup() {
    super.setup();
    this.find('Backdrop/Lamplighter').gameObject.SetActive(false);  // the chosen one stands there
    this.find('Account').gameObject.SetActive(services.isOffered());
    this.find('Page/Lore').GetComponent(RunetextLinkHandler).onPointerClick.add(link => this.tell(link.linkID));
    this.linkSideways();
    for (const path of Object.keys(this.clicks)) this.find(path).GetComponent(CS.Button).onClick.add(() => { last = path; });
    this.group.OnSelectableChanged.add(() => {
      this.linkBack();
      this.explainChoice();
    });
    for (const path of told) {
      const place = this.find(path).gameObject;
      place.AddComponent(CS.Moxa.UI.PointerEnterHandler).Callback = () => this.explainPlace(path);
      place.AddComponent(CS.Moxa.UI.PointerExitHandler).Callback = () => this.explainPlace();
    }
  }

  // The sign for help stands above the menu. From there it goes to the book, and on to the heroes.
  linkSideways() {
    for (const path of Object.keys(this.clicks).filter(isInMenu)) this.link(path, {selectOnRight: 'Book'});
    this.linkColumn(['Page', 'Book'], {selectOnRight: 'Hero/Next'});
    this.linkColumn(['Hero/Next', 'Hero/Skin']);
    this.link('Hero/Next', {selectOnLeft: 'Book', selectOnRight: 'Hero/Skin'});
    this.link('Hero/Skin', {selectOnLeft: 'Hero/Next'});
    this.link('Menu/Story', {selectOnUp: 'Question'});
    this.link('Question', {selectOnDown: 'Menu/Story', selectOnRight: 'Book'});
  }

  // Whoever leaves the menu sideways comes back to where he was in it.
  linkBack() {
    const isChosen = path => this.find(path).GetComponent(CS.Button) === this.group.CurrentSelectable;
    const from = Object.keys(this.clicks).filter(isInMenu).find(isChosen);
    if (from) for (const path of ['Page', 'Book']) this.link(path, {selectOnLeft: from});
  }

  open() {
    this.isLeft = this.isAwaited = this.keepsFriendsWaiting = false;
    [this.page] = pages();
    super.open();
    if (!last) this.lookForFriends();
    tower.show(this);
    const from = last, goal = saves.active().get('ferry') ? 'Menu/Fens' : 'Menu/Story';  // where the story goes on
    const onward = Object.keys(runsWait).find(path => runs.saved(runsWait[path])) ?? goal;
    for (const path of Object.keys(this.clicks).filter(isInMenu)) this.lead(path, path === onward);
    for (const path of ['Page', 'Book']) this.link(path, {selectOnLeft: onward});
    if (!from || from === 'Menu/Story') last = onward;
    if (from === 'Menu/Fens' && fight.place !== 'fens' && runs.saved('stairwell')) last = 'Menu/Stairwell';  // the fens lead on there
    this.group.DefaultSelectable = this.find(last).GetComponent(CS.Button);
    const hasHeard = from === 'Menu/Story' && goal !== from, hasWon = from === 'Menu/Fight' && fight.mode?.isWon;
    if ((hasHeard || hasWon) && !player().get(known[goal])) this.showWay(goal);
  }

  close() { this.isLeft = true; }

  // Whose game has ended in the middle of a match finds the way back to it.
  async lookForFriends() {
    if (lounge.code || !lounge.friendsCode || !await lounge.isOpen(lounge.friendsCode) || this.isLeft) return;
    this.isAwaited = true;
    this.showWayToFriends();
  }

  showWayToFriends() {
    this.showTexts();
    for (const path of Object.keys(this.clicks).filter(isInMenu)) this.lead(path, path === 'Menu/Together');
    this.group.DefaultSelectable = this.find('Menu/Together').GetComponent(CS.Button);
    this.chooseAnew();
  }

  // Once each, after the ferry and the first victory.
  showWay(goal) {
    player().set(known[goal], true);
    last = goal;
    const guide = this.find('Guide').gameObject, button = this.find(goal);
    this.group.DefaultSelectable = button.GetComponent(CS.Button);
    guide.SetActive(true);
    const pages = guide.GetComponentInChildren(CS.GuideUIDescPages);
    pages.LocalizationPrefix = `guide.${goal}.`;
    pages.SwitchPage(0);
    const listen = (key, act) => pages.transform.Find(`Page/${key}`).GetComponent(CS.ButtonAction).OnClick.add(act);
    listen('Cancel', () => pages.OnButtonNextPage());
    listen('Help', () => {
      pages.OnButtonNextPage();
      this.explain();
    });
    this.darkness = guide.GetComponentInChildren(CS.Moxa.UI.UIHollowMask);
    this.darkness.SetTarget(button.Find('Frame'));  // without the pointer, which may stand below it
    this.pointed = button;
  }

  update(seconds) {
    super.update(seconds);
    if (together.absence.isAwaited !== this.keepsFriendsWaiting) this.learnOfFriends();
    if (!this.darkness) return;
    this.darkness.Refresh();  // the menu is laid out later
    const bubble = this.darkness.transform.Find('Bubble'), {x, z} = bubble.position;
    bubble.position = new CS.Vector3(x, this.pointed.position.y, z);
  }

  // In the room that this player has opened
  learnOfFriends() {
    this.keepsFriendsWaiting = together.absence.isAwaited;
    if (this.keepsFriendsWaiting) this.showWayToFriends();
    else this.showTexts();
  }

  // Also after a window that covered it
  focus(isSeen) {
    if (!isSeen) return;
    this.show(heroes.chosen());
    this.showTexts();  // the room for friends may be closed by now
  }

  // Closed ones only as shadows, with what opens them.
  show(id) {
    this.hero = id;
    const isOpen = heroes.isOpen(id), strengths = heroes.strengths(id);
    if (isOpen) heroes.meet(id);
    this.chart('Range').SetVertexPos(strengths.map(() => 1));
    this.chart('Values').SetVertexPos(strengths.map(value => (isOpen ? value : 0)));
    this.find('Strengths/Points').gameObject.SetActive(isOpen);
    if (isOpen) this.countLife(heroes.life(id));
    heroes.show(this.find('Hero/Stand'), id, isOpen ? heroes.skinOf(id) : undefined);
    this.find('Hero/Skin').gameObject.SetActive(isOpen && heroes.skins(id).length > 1);
    this.showHero();
  }

  // Up or down from that of the hero before.
  countLife(points) {
    const text = this.find('Strengths/Points'), limits = text.GetComponent(CS.Vantor.NumberTextController);
    Object.assign(limits, {StartNumber: limits.EndNumber, EndNumber: points});
    text.GetComponent(CS.Vantor.Cutscene).ForcePlay();
  }

  showHero() {
    this.setText('Hero/Next', translate(`hero.${this.hero}`));
    this.setText('Hero/Hint', heroes.isOpen(this.hero) ? heroes.tell(heroes.unmet()) || heat.tellHardest(this.hero) : translate(`hero.${this.hero}.closed`));
    this.setText('Hero/Skin', translate('hero.skin'));
  }

  nextHero(step) {
    const next = after(this.hero, heroes.all(), step);
    if (heroes.isOpen(next)) heroes.choose(next);
    this.show(next);
    this.tell(next);
    clearTimeout(this.reading);
    this.reading = setTimeout(() => { if (!this.isLeft && this.page === next) this.turnPage(); }, untilRead);
  }

  chart(name) { return this.find(`Strengths/${name}`).GetComponent(CS.Moxa.UI.RadarChart); }

  showTexts() {
    const hasRoom = this.isAwaited || lounge.hasOwn;
    this.texts['Menu/Together'] = this.keepsFriendsWaiting ? 'lobby.awaited' : hasRoom ? 'together.again' : 'lobby.together';
    super.showTexts();
    if (this.hero) this.showHero();
    this.tell(this.page);
  }

  // Whoever is new reads what it is that he points at, or that keys have led him to.
  explainPlace(path) {
    if (path && !ahead.isOpen() && !touch.isUsed) this.tell(`help.Lobby.rule${told.indexOf(path) + 1}`);
    else if (isHelp(this.page)) this.tell(pages()[0]);
  }
  explainChoice() {
    const chosen = this.group.CurrentSelectable, hasMoved = this.hasChosen;
    this.hasChosen = Boolean(chosen);
    if (hasMoved && usesKeys()) this.explainPlace(told.find(path => this.find(path).GetComponent(CS.Button) === chosen));
  }

  // What a hero can do, or what opens him.
  introduce(hero) {
    const skill = heroes.tellSkill(hero, name => `**${name}**`);
    return `# ${translate(`hero.${hero}`)}\n${heroes.isOpen(hero) ? skill : translate(`hero.${hero}.way`)}`;
  }

  // The pages lead to each other; for keys, which click no links, one after the other.
  turnPage() { this.tell(after(this.page, pages())); }
  tell(page) {
    this.page = page;
    this.find('Page/Lore').GetComponent(MarkdownRenderer).Source = this.read(page);
  }

  read(page) {
    if (page === 'ahead') return ahead.tell();
    if (isHelp(page)) return `<size=80%>${translate(page)}`;
    return heroes.all().includes(page) ? this.introduce(page) : translate(stories.areTold ? `${page}.lit` : page);
  }

  fight() { this.enter('fight'); }
  fens() { this.enter('fens'); }
  stairwell() { this.enter('stairwell'); }

  // Whoever is closed goes nowhere: it tells why, and shows who would go.
  hasHero() {
    const {hero} = this;
    if (heroes.isOpen(hero)) return true;
    this.show(heroes.chosen());
    dialog.ask(translate(`hero.${hero}.way`));
    return false;
  }

  enter(place) {
    if (this.hasHero()) fight.enter(place);
  }
  bosses() {
    if (this.hasHero()) together.alone();
  }
  story() { stories.tell('ferry'); }
  async together() {
    if (this.isAwaited) await lounge.join(lounge.friendsCode);  // else the next window tells why
    if (!this.isLeft) together.meet();
  }
  explain() { CS.Moxa.UI.UIManager.Instance.ShowHelp('Lobby'); }
  async quit() {
    if (await dialog.ask(translate('lobby.quit.ask'), translate('dialog.no'))) CS.GameGlobal.Quit();
  }
};
