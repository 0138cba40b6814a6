const {Keys} = require('lib/keys');

const {UIExtensions, UIManager} = CS.Moxa.UI;
const {LocalizationManager} = CS.Localization;
const {SonavoxAudioManager} = CS.Moxa.Sonavox;

// The text of a key in the player's language.
const translate = key => LocalizationManager.Instance.GetString(key);

// Base of windows. `texts` names the key of each text by the object that shows it, `clicks` the method of each
// button: {'Menu/Fight': 'fight'}.
class Window {
  texts = {};
  clicks = {};
  keysAfter = 0;  // seconds, for windows that come while the player is busy

  find(path) { return this.component.transform.Find(path); }

  setup() {
    for (const [path, method] of Object.entries(this.clicks)) {
      this.find(path).GetComponent(CS.Button).onClick.add(() => {
        SonavoxAudioManager.Instance.PlaySoundUI(method === 'leave' ? 'sfx_ui_back' : 'sfx_ui_09');
        this[method]();
      });
    }
    this.keys = new Keys(this.component);
    this.refresh = () => this.showTexts();
    LocalizationManager.LanguageChanged.add(this.refresh);
  }

  // Each time that it is shown; the same window comes again and again.
  open() {
    this.keysWait = this.keysAfter;
    this.keys.begin();
    this.showTexts();
  }

  update(seconds) {
    this.keysWait -= seconds;
    if (this.keysWait <= 0 && UIManager.Instance.TopWindow === this.component) this.keys.update(seconds);
  }

  showTexts() {
    for (const [path, key] of Object.entries(this.texts)) this.setText(path, translate(key));
  }

  setText(path, text) {
    const object = this.find(path);
    const label = object.Find('Label') ?? object;
    const rich = label.GetComponent(CS.MeshText);
    if (rich) UIExtensions.TextAuto(rich, text);
    else label.GetComponent(CS.Label).text = text;
  }

  onDestroy() { LocalizationManager.LanguageChanged.remove(this.refresh); }

  leave() { UIManager.Instance.RecycleWindow(this.component.gameObject); }
}

module.exports = {Window, translate};
