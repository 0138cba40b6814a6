const sounds = require('lib/sounds');

const {UIExtensions, UIManager, UIUtility} = CS.Moxa.UI;
const {LocalizationManager} = CS.Localization;

const {EInputSource} = CS.GameInputManager;
const input = () => CS.GameInputManager.Instance;
const confirmByEnter = 50;  // an action

// The text of a key in the player's language.
const translate = key => LocalizationManager.Instance.GetString(key);
const fill = (key, ...values) => translate(key).replace(/\{(\d)\}/g, (all, place) => values[place] ?? all);
// What is put together only where it is shown, in the language of then
const later = tell => ({toString: tell});
const list = names => names.join(translate('list.comma'));
// What people call themselves: nothing in it is markup or turns letters round, it stands in one line and covers nothing else.
const widest = 20, widthOf = letter => (letter > '\u2E7F' ? 2 : 1);  // Chinese letters are twice as wide
const unseen = /[\p{C}\p{Default_Ignorable_Code_Point}\p{Emoji_Modifier}\u2800]/gu;  // nor colours of hands, which fonts here lack
const inOneLine = name => (typeof name === 'string' ? name : '').replace(/\s+/g, ' ').replace(unseen, '').trimStart();
function shorten(name, most, sign = '') {
  let width = 0;
  const letters = [...inOneLine(name)], end = letters.findIndex(letter => (width += widthOf(letter)) > most);
  return end < 0 ? letters.join('') : letters.slice(0, end - sign.length).join('') + sign;
}
const brief = name => shorten(name, widest, '…').trimEnd();
const plain = name => UIUtility.PlainText(brief(name));

// Which of all follows one, around the ends.
const after = (one, all, step = 1) => all[(all.indexOf(one) + step + all.length) % all.length];

// What is chosen shows only to those who use keys or controllers.
const usesKeys = () => [EInputSource.Keyboard, EInputSource.Joystick].includes(input().InputSource);

// Where keys lead from a control. Its window takes them over as soon as it is open.
const linksOf = control => control.GetComponent(CS.NavigationConfig)?.Navigation ?? control.navigation;
function setLinks(control, navigation) {
  const config = control.GetComponent(CS.NavigationConfig);
  if (config) config.Navigation = navigation;
  else control.navigation = navigation;
}

// Up and down lead through all controls that aren't for pointers alone, and round again; what left and right do is up to each.
// Where they don't stand one below the other, keys lead to the nearest one, and from the last, in the corner, to the one before.
function linkControls(window, isColumn = true) {
  const controls = window.GetComponentsInChildren(CS.Selectable).filter(control => !control.GetComponentInParent(CS.NavigationBlocker));
  controls.forEach((control, place) => {
    const navigation = new CS.Navigation(), isLast = place === controls.length - 1;
    if (isColumn || isLast) navigation.mode = CS.Navigation.Mode.Explicit;
    navigation.selectOnUp = controls.at(place - 1);
    navigation.selectOnDown = controls[(place + 1) % controls.length];
    if (!isColumn) navigation.selectOnLeft = navigation.selectOnUp;
    setLinks(control, navigation);
  });
}

// Left and right change what a row shows, unless another control stands there.
const {Left, Right} = CS.MoveDirection, steps = {[Left]: -1, [Right]: 1};
function leadsOn(control, direction) {
  const {selectOnLeft, selectOnRight} = control.GetComponent(CS.NavigationConfig).Navigation;
  return (direction === Left && !selectOnLeft) || (direction === Right && !selectOnRight);
}

// The button that leads on is lit like a lamp. As soon as keys choose another, that one is lit instead, and only amber
// letters still tell which leads on: Enter does what shines.
const {Color} = CS, white = new Color(1, 1, 1, 1);
const looks = {
  leading: {ground: new Color(1, 0.74, 0.42, 1), label: new Color(0.11, 0.1, 0.22, 1), selectedColor: white},
  others: {ground: new Color(0.2, 0.17, 0.36, 1), label: new Color(1, 0.95, 0.88, 1), selectedColor: new Color(5, 4.35, 1.17, 1)},
};
const unlit = {ground: new Color(0.2, 0.23, 0.86, 1), label: new Color(9, 7.4, 1.9, 1)};  // what fades the first into the second
const shines = (control, {r} = white) => {
  const color = control.GetComponent(CS.Image)?.color;
  return color?.a === 1 && color.r * r > 0.9;
};

function light(control, chosen) {
  const isChosen = control === chosen, isLeading = shines(control), isOut = isLeading && chosen && !isChosen;
  if (isLeading) control.colors = Object.assign(control.colors, {normalColor: isOut ? unlit.ground : white});
  const {normalColor, selectedColor} = control.colors, isLit = isChosen && !isLeading && shines(control, selectedColor);
  if (control.interactable) control.GetComponent(CS.Image)?.CrossFadeColor(isChosen ? selectedColor : normalColor, 0);
  const signs = [...control.GetComponentsInChildren(CS.Label, true), control.transform.Find('Icon')?.GetComponent(CS.Image)];
  for (const sign of signs) sign?.CrossFadeColor(isOut ? unlit.label : isLit ? looks.leading.label : white, 0);
}

// Where a Chinese line has no more room, it ends between phrases, which have no spaces that tell where.
const chinese = /[\u4E00-\u9FFF]/, tag = /(<[^>]+>)/;
const keepPhrases = line => line.split(tag).map((part, place) => (place % 2 ? part : LocalizationManager.Instance.BudouXlize(part))).join('');
function showLines(label, text) {
  label.text = text;
  if (!chinese.test(text) || !label.enableWordWrapping || label.preferredWidth <= label.transform.rect.width) return;
  label.text = text.split('\n').map(line => (line.includes('<nobr>') ? line : keepPhrases(line))).join('\n');
}

// Base of windows. `texts` names the key of each text by the object that shows it, `clicks` the method of each
// button, or the window that it opens: {'Menu/Fight': 'fight', Book: 'Book'}.
const isWindow = name => /^[A-Z]/.test(name);
class Window {
  texts = {};
  clicks = {};
  keysAfter = 0;  // seconds, for windows that come while the player is busy; clicks wait as long
  isMenu = true;  // its controls stand one below the other
  onlyEnter = false;  // on keyboards another key than that for blows confirms
  refresh = () => this.showTexts();
  chooseByKeys = () => this.showChoice();
  showLights = () => {
    const before = this.lit, chosen = this.lit = this.group.CurrentSelectable;
    const controls = [...this.component.GetComponentsInChildren(CS.Selectable, true)];
    for (const control of controls.filter(one => one === before || one === chosen || shines(one))) light(control, chosen);
  };

  get group() { return this.component.GetComponent(CS.InputGroup); }

  find(path) { return this.component.transform.Find(path); }

  // What the script can't do without
  need(path) {
    const found = this.find(path);
    if (!found) throw new Error(`${this.component.name} has no ${path}`);
    return found;
  }

  // Where keys lead from a control: {selectOnRight: 'Book'}.
  link(path, sides) {
    const control = this.need(path).GetComponent(CS.Button), links = linksOf(control);
    for (const [side, to] of Object.entries(sides)) links[side] = this.need(to).GetComponent(CS.Button);
    setLinks(control, links);
  }

  // Up and down lead through these, and round again; `sides` lead out.
  linkColumn(paths, sides) {
    paths.forEach((path, place) => this.link(path, {selectOnUp: paths.at(place - 1), selectOnDown: after(path, paths), ...sides}));
  }

  // One in each window, where it depends which.
  lead(path, isLeading) {
    const place = this.need(path), button = place.GetComponent(CS.Button), {ground, label, selectedColor} = isLeading ? looks.leading : looks.others;
    place.GetComponent(CS.Image).color = ground;
    place.Find('Label').GetComponent(CS.Label).color = label;
    button.colors = Object.assign(button.colors, {selectedColor, normalColor: white});
    light(button, this.group.CurrentSelectable);
  }

  setup() {
    for (const [path, method] of Object.entries(this.clicks)) {
      if (!this[method] && !isWindow(method)) throw new Error(`${this.component.name} has no method ${method} for ${path}`);
      const control = this.need(path), row = control.GetComponent(CS.Moxa.UI.MoveHandler);
      control.GetComponent(CS.Button).onClick.add(() => this.click(method));
      if (row) row.Callback = ({direction}) => { if (leadsOn(control, direction)) this.click(method, steps[direction]); };
    }
    if (this.isMenu) linkControls(this.component);
    if (this.onlyEnter) this.find('Submit').GetComponent(CS.ButtonAction).ActionId = confirmByEnter;
    const cancel = this.find('Cancel')?.GetComponent(CS.ButtonAction);
    cancel?.OnClick.add(() => this.goBack());
    if (cancel) cancel.Visualize = Boolean(this.back);
    this.group.OnSelectableChanged.add(this.showLights);
    input().OnInputSourceChanged.add(this.chooseByKeys);
    LocalizationManager.LanguageChanged.add(this.refresh);
  }

  // Rows with several values go on by `step`.
  click(method, step = 1) {
    if (this.keysWait > 0) return;  // mice strike too
    sounds.play(method === 'leave' ? 'sfx_ui_back' : 'sfx_ui_09');
    if (isWindow(method)) UIManager.Instance.AcquireWindow(method);
    else this[method](step);
  }

  // By a key, which is heard like a button.
  goBack() {
    if (!this.back) return;
    sounds.play('sfx_ui_back');
    this.back();
  }

  // Each time that it is shown; the same window comes again and again.
  open() {
    this.waitForKeys(this.keysAfter);
    this.group.CurrentSelectable = null;
    this.group.m_needDefaultSelect = usesKeys();
    this.showLights();
    this.showTexts();
    this.component.GetComponent(CS.Vantor.Cutscene)?.ForcePlay();
  }

  waitForKeys(seconds) {
    this.keysWait = seconds;
    this.group.enabled = seconds <= 0;
  }

  update() {
    if (this.group.enabled) return;
    this.keysWait -= CS.Moxa.GameTime.unscaledDeltaTime;  // the fight may stand still
    this.group.enabled = this.keysWait <= 0;
  }

  showChoice() {
    this.group.m_needDefaultSelect = usesKeys();
    if (usesKeys()) return this.group.SetNavigationDirty();
    this.forgetChoice();
  }

  // Keys begin anew.
  forgetChoice() {
    if (this.group.CurrentSelectable) this.group.SetCurrentSelectable(null, false, true);
  }

  // What it begins at is another one now.
  chooseAnew() {
    this.forgetChoice();
    this.showChoice();
  }

  showTexts() {
    for (const [path, key] of Object.entries(this.texts)) this.setText(path, translate(key));
  }

  setText(path, text) {
    const object = this.need(path);
    const label = object.Find('Label') ?? object;
    const rich = label.GetComponent(CS.MeshText);
    if (rich) UIExtensions.TextAuto(rich, text);
    else showLines(label.GetComponent(CS.Label), text);
  }

  onDestroy() {
    LocalizationManager.LanguageChanged.remove(this.refresh);
    input()?.OnInputSourceChanged.remove(this.chooseByKeys);
  }

  leave() { UIManager.Instance.RecycleWindow(this.component.gameObject); }
}

// Whether somebody fights with a button that would also choose: mice strike by it, controllers jump.
const leftButton = 3;  // of mice
function isFighting() {
  const {mouse, players} = CS.Plexin.Package.Instance();
  return mouse.GetButtonDown(leftButton) || [...players].some(player => player.GetButtonDown(confirmByEnter));
}

// Base of windows that open over a fight. Whoever is still striking or jumping doesn't mean to answer, so they listen only
// after a pause.
const pause = 0.4;  // seconds
class Interruption extends Window {
  keysAfter = 0.6;
  onlyEnter = true;

  setup() {
    super.setup();
    this.panel = this.need('Panel').gameObject.AddComponent(CS.CanvasGroup);
  }

  open() {
    super.open();
    this.panel.blocksRaycasts = false;  // what takes nothing yet doesn't light up either
  }

  update() {
    if (this.group.enabled) return;
    if (isFighting()) this.keysWait = Math.max(this.keysWait, pause);
    super.update();
    if (this.group.enabled) this.panel.blocksRaycasts = true;
  }
}

module.exports = {Interruption, Window, after, brief, fill, later, linkControls, list, plain, shorten, translate, usesKeys};
