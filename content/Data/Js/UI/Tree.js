const fight = require('lib/fight');
const oils = require('lib/oils');
const {Window, fill, translate} = require('lib/window');

const {StrategyTree, GenStrategyTree, StrategyTreeUtil} = CS.StrategyTreeGen;

const number = 1;  // of the tree
const few = 2;     // names; more would need too many lines
const colors = {had: new CS.Color(1, 0.74, 0.42, 1), open: new CS.Color(1, 0.95, 0.88, 1), closed: new CS.Color(0.72, 0.64, 0.96, 1)};

// Which oils grow out of which: those in the lamp are warm, those that may be found next are light.
exports.default = class Tree extends Window {
  texts = {'Panel/Title': 'tree.title', Back: 'settings.back'};
  clicks = {Back: 'leave'};
  isMenu = false;  // the arrows lead from oil to oil

  setup() {
    super.setup();
    this.find('Submit').GetComponent(CS.ButtonAction).Visualize = false;
    this.find('Back').gameObject.AddComponent(CS.NavigationBlocker);  // two things would look chosen, and Enter would leave
    StrategyTreeUtil.GetTree(number).GenTreeEditor();
    this.tree = this.find('Panel/Tree').GetComponent(StrategyTree);
    this.tree.CreateStrategyTree(number);
    const links = this.find('Panel/Tree').GetComponent(GenStrategyTree);
    links.Nodes = this.tree.Nodes;
    links.Link();
    this.tree.Nodes.forEach((node, index) => this.link(index, false));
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

  mark(index, isChosen) {
    this.tree.Nodes[index].Obj.transform.Find('Chosen').gameObject.SetActive(isChosen);
    this.link(index, isChosen);
  }

  // Only its own links are seen; all of them together would be a thicket.
  link(index, isSeen) {
    const {ParentIndex, ChildIndex} = this.tree.Nodes[index];
    for (const child of ChildIndex) this.arrow(index, child).SetActive(isSeen);
    for (const parent of ParentIndex) this.arrow(parent, index).SetActive(isSeen);
  }

  arrow(from, to) {
    const {Obj, ChildIndex} = this.tree.Nodes[from];
    return Obj.transform.Find('ArrowList').GetChild(ChildIndex.indexOf(to)).gameObject;
  }

  showTexts() {
    super.showTexts();
    const {hero} = fight.mode ?? {};
    for (const {ID, Obj} of this.tree.Nodes) {
      const color = colors[oils.levelOf(hero, ID) > 0 ? 'had' : oils.isOpen(hero, ID) ? 'open' : 'closed'];
      const icon = Obj.transform.Find('Content/Icon').GetComponent(CS.Image);
      icon.color = color;
      oils.draw(icon, CS.Xlsx.BlessQualityConf.Get(ID, 1));
    }
    const {Layer, Index} = this.tree.Nodes[this.shown];
    this.tree.SelectByIndex(Layer, Index);
  }

  tell(index) {
    this.shown = index;
    const {ID} = this.tree.Nodes[index], had = oils.levelOf(fight.mode?.hero, ID);
    const oil = CS.Xlsx.BlessQualityConf.Get(ID, Math.max(1, had)), {name, level, text} = oils.describe(oil);
    oils.draw(this.find('Panel/Detail/Icon').GetComponent(CS.Image), oil);
    this.setText('Panel/Detail/Name', name);
    this.setText('Panel/Detail/Level', had > 0 ? level : '');
    this.setText('Panel/Detail/Text', text);
    const nameOf = id => translate(`oils.${id}`), leads = StrategyTreeUtil.GetChild(ID, number);
    this.list('Needs', 'tree.needs', oils.needs(ID).map(ids => ids.map(nameOf).join(translate('tree.or'))));
    this.list('Leads', 'tree.leads', leads.length > few ? [fill('tree.many', leads.length)] : leads.map(nameOf));
  }

  list(line, key, names) {
    this.setText(`Panel/Detail/${line}`, names.length > 0 ? fill(key, names.join(translate('tree.and'))) : '');
  }

  back() { this.leave(); }
};
