const heroes = require('lib/heroes');
const stories = require('lib/stories');
const {Window, translate} = require('lib/window');

const {GridLayoutGroupCycle} = CS.Moxa.UI;

const isWorn = ({hero, skin}) => hero === heroes.chosen() && skin === heroes.skinOf(hero);

// Everybody's coats, one below the other.
exports.default = class Wardrobe extends Window {
  isMenu = false;
  texts = {'Panel/Title': 'hero.skin', Back: 'settings.back'};
  clicks = {Back: 'leave'};
  coats = [0, 1].flatMap(place => heroes.all().map(hero => ({hero, skin: heroes.skins(hero)[place]}))).filter(({skin}) => skin);
  shown = new Map();  // by the names of cards

  setup() {
    super.setup();
    this.find('Backdrop/Lamplighter').gameObject.SetActive(false);  // all stand on their cards
    this.list = this.find('Panel/List/View/Coats').GetComponent(GridLayoutGroupCycle);
    this.list.onPopulateChild = (card, place) => this.fill(card.transform, this.coats[place]);
    for (const card of this.list.GetComponentsInChildren(CS.Button, true)) card.onClick.add(() => this.wear(this.shown.get(card.name)));
  }

  open() {
    super.open();
    this.find('Backdrop/Picture/Lamps').gameObject.SetActive(stories.areTold);
    this.list.SetSize(this.coats.length);
    const [worn] = [...this.shown].find(([, coat]) => isWorn(coat)) ?? [];
    if (worn) this.group.DefaultSelectable = this.list.transform.Find(worn).GetComponent(CS.Button);
  }

  showTexts() {
    super.showTexts();
    if (this.list.size > 0) this.list.Populate();
  }

  fill(card, coat) {
    const {hero, skin} = coat, isOpen = heroes.isOpen(hero);
    this.shown.set(card.name, coat);
    heroes.show(card.Find('Card/Stand'), hero, isOpen ? skin : undefined);
    card.Find('Card/Label').GetComponent(CS.Label).text = translate(isOpen ? `hero.${hero}` : 'book.unknown');
    card.Find('Card/Coat').GetComponent(CS.Label).text = isOpen ? translate(`coat.${hero}.${skin}`) : '';
    card.Find('Card/Worn').gameObject.SetActive(isWorn(coat));
  }

  wear({hero, skin}) {
    if (!heroes.isOpen(hero)) return;
    heroes.choose(hero);
    heroes.dress(hero, skin);
    this.list.Populate();
  }

  back() { this.leave(); }
};
