const book = require('lib/book');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const oils = require('lib/oils');
const {Window, fill, list, translate} = require('lib/window');

const {Moxa: {UI}, Xlsx} = CS;

const sizes = {900020: 1.6, 900021: 0.6, 900023: 0.72};  // of who would be lost in the frame, or stand out of it
const fewest = 3;  // fights that make a line
const most = 7;    // names of new oils; more would need too many lines
const ahead = 3;  // pages that one sees below the one that is open
const opened = new CS.Color(1, 0.8, 0.5, 1), other = new CS.Color(1, 0.95, 0.88, 1);  // names of pages
const news = 'news';  // the page that sums up which oils one has found since the last time
const isCreature = id => book.creatures.includes(id);
const isHero = id => heroes.all().includes(id);
const isOil = id => !isCreature(id) && !isHero(id);

// Whom and what one meets: creatures once they were beaten, heroes once they may be played, and the oils.
exports.default = class Book extends Window {
  texts = {'Panel/Title': 'book.title', 'Panel/Page': 'book.page', 'Panel/Fights': 'book.fights', 'Panel/Legend/Beaten': 'book.beaten', 'Panel/Legend/Hurt': 'book.hurt', 'Panel/NoFights': 'book.unknown.text', 'Panel/Song': 'book.song', 'Panel/Tree': 'tree.open', Back: 'settings.back'};
  clicks = {'Panel/Song': 'listen', 'Panel/Tree': 'Tree', Back: 'leave'};
  pages = [...book.creatures, ...heroes.all(), ...Xlsx.BlessConf.All.map(({Id}) => Id)];
  page = 0;

  setup() {
    super.setup();
    this.switcher = this.find('Panel/Page').GetComponent(UI.Switcher);
    this.switcher.onValueChanged.add(page => this.leafTo(page));
    this.list = this.find('Panel/List/Entries').GetComponent(UI.VerticalLayoutGroupCycle);
    this.list.onPopulateChild = (row, page) => this.fillRow(row, page);
    for (const button of this.list.GetComponentsInChildren(CS.Button, true)) {
      button.colors = Object.assign(button.colors, {selectedColor: button.colors.normalColor});  // the open page has an amber name
      button.onClick.add(() => this.openAt(button));
    }
    this.shown = new Map();  // pages by the names of rows
    this.song = this.find('Panel/Heard').GetComponent(CS.AudioProgressBar);
    this.chart = this.find('Panel/Chart').GetComponent(UI.LineChartController);
    for (const event of ['OnPress', 'OnDrag']) this.chart[event](column => this.tellFight(column));
  }

  open() {
    const pages = this.pages.filter(id => id !== news);
    this.found = pages.filter(book.isNews);
    this.pages = this.found.length > 0 ? [news, ...pages] : pages;
    this.page = 0;
    this.read = book.read();
    this.all = Object.values(this.read.beaten).reduce((a, b) => a + b, 0);
    super.open();
    this.showFights();
  }

  close() {
    if (!this.song.IsPaused) this.listen();
  }

  update() {
    super.update();
    if (!this.song.IsPaused && this.song.HasEnded) this.listen();
  }

  // What is played in fights, in place of what is played here, until it is over.
  listen() {
    const isHeard = !this.song.Toggle();
    CS.Moxa.Sonavox.SonavoxAudioManager.Instance?.PlaySoundBgm(isHeard ? 'func_silence' : 'bgm_lobby', '');
    this.song.Play(isHeard ? 'bgm_tune' : '');
  }

  isMet(id) { return isCreature(id) ? id in this.read.beaten : !isHero(id) || heroes.isOpen(id); }
  nameOf(id) {
    if (id === news) return fill('book.news', this.found.length);
    return !this.isMet(id) ? translate('book.unknown') : translate(isCreature(id) ? `book.${id}` : isHero(id) ? `hero.${id}` : `oils.${id}`);
  }
  tellNews() {
    const names = this.found.map(id => translate(`oils.${id}`)), rest = names.length - most;
    return list((rest > 1 ? [...names.slice(0, most), fill('tree.many', rest)] : names).map(name => `<nobr>${name}</nobr>`));
  }

  showTexts() {
    super.showTexts();
    this.switcher.Options = this.pages.map(id => this.nameOf(id));
    this.switcher.ValueNoSeedCallBack = this.page;
    this.list.SetSize(this.pages.length);
    this.turnTo(this.page);
  }

  fillRow(row, page) {
    this.shown.set(row.name, page);
    const label = row.transform.Find('Label').GetComponent(CS.Label);
    label.text = this.nameOf(this.pages[page]);
    label.color = page === this.page ? opened : other;
  }

  openAt(row) {
    const page = this.shown.get(row.name);
    this.switcher.ValueNoSeedCallBack = page;
    this.turnTo(page);
  }

  // The list goes along.
  leafTo(page) {
    this.turnTo(page);
    this.list.JumpToItem(page + ahead);
  }

  turnTo(page) {
    this.page = page;
    const id = this.pages[page], isMet = this.isMet(id);
    for (const oil of id === news ? this.found : [id]) book.study(oil);
    this.list.Populate();
    this.showPicture(id, isMet);
    this.setText('Panel/Lore/Text', id === news ? this.tellNews() : translate(isMet ? `book.${id}.text` : 'book.unknown.text'));
    this.find('Panel/Lore/Text').GetComponent(CS.AutoScroller).Restart();
    const hasDeeds = isMet && (isCreature(id) || (isHero(id) && heat.isOpen()));
    for (const part of ['Beaten', 'Count', 'Jar']) this.find(`Panel/${part}`).gameObject.SetActive(hasDeeds);
    this.find('Panel/Tree').gameObject.SetActive(isOil(id));
    if (hasDeeds) this.showDeeds(id);
  }

  // How many of them were beaten, and the hardest night that a hero has won.
  showDeeds(id) {
    const {beaten} = this.read, count = isHero(id) ? heat.hardest(id) : beaten[id], all = isHero(id) ? heat.most() : Math.max(1, this.all);
    this.setText('Panel/Beaten', translate(isHero(id) ? 'book.night' : 'book.beaten'));
    this.find('Panel/Count').GetComponent(UI.TextNumberChange).Play(0, count, -1);
    this.find('Panel/Jar/Known').GetComponent(UI.LiquidProgressBar).SetHeight(count / all);
    this.setText('Panel/Jar/Share', isHero(id) ? fill('book.nights', heat.nameNight(all)) : fill('book.share', Math.round(100 * count / all)));
  }

  // Those whom one hasn't met are shadows.
  showPicture(id, isMet) {
    const oil = this.find('Panel/Portrait/Oil'), figure = this.find('Panel/Portrait/Stand/Figure');
    oil.gameObject.SetActive(isOil(id));
    figure.gameObject.SetActive(!isOil(id));
    if (isOil(id)) {
      oils.draw(oil.GetComponent(CS.Image), Xlsx.BlessQualityConf.Get(id === news ? this.found[0] : id, 1));
      return;
    }
    const preview = figure.GetComponent(CS.ActorPreviewControl), size = sizes[id] ?? 1;
    figure.parent.localScale = new CS.Vector3(size, size, 1);
    if (isHero(id)) preview.PreviewData.InitForHero(id);
    else preview.PreviewData.InitForMonster(id);
    if (isHero(id)) preview.PreviewData.Skin = heroes.skinOf(id);
    if (!isMet) preview.PreviewData.Skin = 'closed';
    preview.Rebuild();
  }

  // What was beaten, and above it what it has cost.
  showFights() {
    const hasFought = this.read.fights.length > 0;
    this.chart.gameObject.SetActive(hasFought);
    this.find('Panel/Legend').gameObject.SetActive(hasFought);
    this.find('Panel/NoFights').gameObject.SetActive(!hasFought);
    if (!hasFought) return;
    const {fights: known} = this.read, fights = [...Array(Math.max(0, fewest - known.length)).fill(known[0]), ...known];
    const most = Math.max(1, ...fights.map(({beaten}) => beaten));
    const beaten = fights.map(fight => 0.5 * fight.beaten / most);
    this.fights = fights;
    const column = this.find('Panel/Chart').sizeDelta.x / (fights.length - 1);
    for (const lines of ['BgList', 'LineList']) this.find(`Panel/Chart/${lines}`).sizeDelta = new CS.Vector2(column, 0);  // the last one stands at the edge
    this.chart.SetData(beaten, fights.map(({wounds}, place) => beaten[place] + 0.4 * wounds));
  }

  tellFight(column) {
    const {beaten, wounds} = this.fights[Math.round((column + 0.5) / book.kept * (this.fights.length - 1))];
    this.setText('Panel/Chart/Finger/Detail', fill('book.fight', beaten, Math.round(100 * wounds)));
  }

  back() { this.leave(); }
};
