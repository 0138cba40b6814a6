const coats = require('lib/coats');
const heroes = require('lib/heroes');
const tower = require('lib/tower');
const {Window, fill, translate} = require('lib/window');

const {GridLayoutGroupCycle} = CS.Moxa.UI;

const inView = 235;  // from the middle of the list to a card that is seen whole

const isWorn = ({hero, skin}) => hero === heroes.chosen() && skin === heroes.skinOf(hero);

// Everybody's coats, one below the other. Those that a hard night brings are shadows until then.
exports.default = class Wardrobe extends Window {
  isMenu = false;
  texts = {'Panel/Title': 'hero.skin', Back: 'settings.back'};
  clicks = {Back: 'leave'};
  coats = [0, 1, 2, 3].flatMap(place => heroes.all().map(hero => ({hero, skin: heroes.skins(hero)[place]}))).filter(({skin}) => skin);
  shown = new Map();  // by the names of cards

  setup() {
    super.setup();
    this.find('Backdrop/Lamplighter').gameObject.SetActive(false);  // all stand on their cards
    this.list = this.find('Panel/List/View/Coats').GetComponent(GridLayoutGroupCycle);
    this.list.onPopulateChild = (card, place) => this.fill(card.transform, this.coats[place]);
    for (const card of this.list.GetComponentsInChildren(CS.Button, true)) card.onClick.add(() => this.wear(this.shown.get(card.name)));
    this.group.OnSelectableChanged.add(() => this.follow());
  }

  // The list goes along with keys, and ends below the next row: else they wouldn't find it.
  follow() {
    const place = this.coats.indexOf(this.shown.get(this.group.CurrentSelectable?.name));
    if (place >= 0) this.list.JumpToItem(Math.min(place + heroes.all().length, this.coats.length - 1));
  }

  // The edge of the list cuts cards, but nobody who stands on them.
  update(seconds) {
    super.update(seconds);
    const middle = this.find('Panel/List/View').position.y;
    for (const name of this.shown.keys()) {
      const card = this.list.transform.Find(name);
      card.Find('Card/Stand').gameObject.SetActive(Math.abs(card.position.y - middle) < inView * card.lossyScale.y);
    }
  }

  open() {
    super.open();
    tower.show(this);
    this.list.SetSize(this.coats.length);
    const [worn] = [...this.shown].find(([, coat]) => isWorn(coat)) ?? [];
    if (worn) this.group.DefaultSelectable = this.list.transform.Find(worn).GetComponent(CS.Button);
  }

  showTexts() {
    super.showTexts();
    if (this.list.size > 0) this.list.Populate();
  }

  fill(card, coat) {
    const {hero, skin} = coat, isOpen = heroes.isOpen(hero), isOwn = coats.isOwn(hero, skin);
    this.shown.set(card.name, coat);
    heroes.show(card.Find('Card/Stand'), hero, isOwn ? skin : undefined);
    card.Find('Card/Label').GetComponent(CS.Label).text = translate(isOpen ? `hero.${hero}` : 'book.unknown');
    card.Find('Card/Coat').GetComponent(CS.Label).text = isOwn ? translate(`coat.${hero}.${skin}`) : isOpen ? fill('coat.night', coats.nightOf(skin)) : '';
    card.Find('Card/Worn').gameObject.SetActive(isWorn(coat));
  }

  wear({hero, skin}) {
    if (!coats.isOwn(hero, skin)) return;
    heroes.choose(hero);
    heroes.dress(hero, skin);
    this.list.Populate();
  }

  back() { this.leave(); }
};
