const fight = require('lib/fight');
const oils = require('lib/oils');
const {Window, fill, translate} = require('lib/window');

const {StrategyTree, GenStrategyTree, StrategyTreeUtil} = CS.StrategyTreeGen;

const number = 1;  // of the tree
const colors = {had: new CS.Color(1, 0.74, 0.42, 1), open: new CS.Color(1, 0.95, 0.88, 1), closed: new CS.Color(0.72, 0.64, 0.96, 1)};

// Which oils grow out of which: those in the lamp are warm, those that may be found next are light.
exports.default = class Tree extends Window {
  texts = {'Panel/Title': 'tree.title', Back: 'settings.back'};
  clicks = {Back: 'leave'};
  isMenu = false;  // the arrows lead from oil to oil

  setup() {
    super.setup();
    this.find('Submit').GetComponent(CS.ButtonAction).Visualize = false;
    StrategyTreeUtil.GetTree(number).GenTreeEditor();
    this.tree = this.find('Panel/Tree').GetComponent(StrategyTree);
    this.tree.CreateStrategyTree(number);
    const links = this.find('Panel/Tree').GetComponent(GenStrategyTree);
    links.Nodes = this.tree.Nodes;
    links.Link();
    this.tree.DeSelect.add(index => this.mark(index, false));
    this.tree.Select.add(index => {
      this.mark(index, true);
      this.tell(index);
    });
  }

  // Those in the lamp come first.
  open() {
    this.shown = Math.max(0, [...this.tree.Nodes].findIndex(({ID}) => oils.levelOf(fight.mode?.hero, ID) > 0));
    super.open();
  }

  mark(index, isChosen) { this.tree.Nodes[index].Obj.transform.Find('Chosen').gameObject.SetActive(isChosen); }

  showTexts() {
    super.showTexts();
    const {hero} = fight.mode ?? {};
    for (const {ID, Obj} of this.tree.Nodes) {
      const color = colors[oils.levelOf(hero, ID) > 0 ? 'had' : oils.isOpen(hero, ID) ? 'open' : 'closed'];
      const name = Obj.transform.Find('Name').GetComponent(CS.Label), icon = Obj.transform.Find('Content/Icon').GetComponent(CS.Image);
      name.text = translate(`oils.${ID}`);
      name.color = icon.color = color;
      oils.draw(icon, CS.Xlsx.BlessQualityConf.Get(ID, 1));
    }
    const {Layer, Index} = this.tree.Nodes[this.shown];
    this.tree.SelectByIndex(Layer, Index);
  }

  tell(index) {
    this.shown = index;
    const {ID, ParentIndex} = this.tree.Nodes[index], had = oils.levelOf(fight.mode?.hero, ID);
    const oil = CS.Xlsx.BlessQualityConf.Get(ID, Math.max(1, had)), {name, level, text} = oils.describe(oil);
    oils.draw(this.find('Panel/Detail/Icon').GetComponent(CS.Image), oil);
    this.setText('Panel/Detail/Name', name);
    this.setText('Panel/Detail/Level', had > 0 ? level : '');
    this.setText('Panel/Detail/Text', text);
    this.list('Needs', 'tree.needs', ParentIndex.map(parent => this.tree.Nodes[parent].ID));
    this.list('Leads', 'tree.leads', StrategyTreeUtil.GetChild(ID, number));
  }

  list(line, key, ids) {
    const names = ids.map(id => translate(`oils.${id}`)).join(translate('tree.and'));
    this.setText(`Panel/Detail/${line}`, ids.length > 0 ? fill(key, names) : '');
  }

  back() { this.leave(); }
};
