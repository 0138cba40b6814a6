const prompts = require('lib/prompts');
const touch = require('lib/touch');

const secondsAfterTap = 4;  // a mouse ends it by moving on

// Explains an icon, beside it.
exports.default = class Prompt {
  setup() {
    this.panel = this.component.transform.Find('Panel');
    this.place = this.panel.GetComponent(CS.Moxa.UI.AlignTargetInBox);
    this.look = this.panel.GetComponent(CS.CanvasGroup);
  }

  open() { this.write(); }

  write() {
    this.shown = prompts.shown;
    this.left = secondsAfterTap;
    this.look.alpha = 0;  // until its size is known
    const text = this.shown.parts.map(({name, level = '', text}) => `<color=#FFBD6B>${name}</color>  ${level}\n${text}`).join('\n');
    CS.Moxa.UI.UIExtensions.TextAuto(this.panel.Find('Text').GetComponent(CS.MeshText), text);
  }

  // It goes with its icon, and when another window opens over that.
  get isIconSeen() {
    const {icon} = this.shown;
    if (!icon?.gameObject?.activeInHierarchy) return false;
    const window = icon.GetComponentInParent(CS.Moxa.UI.UIWindowBase);
    return !window || CS.Moxa.UI.UIManager.Instance.IsTopWindow(window.BaseName, true);
  }

  update() {
    this.left -= CS.Moxa.GameTime.unscaledDeltaTime;  // the fight may stand still
    if (!this.isIconSeen || (touch.isOn && this.left <= 0)) return prompts.close();
    if (prompts.shown !== this.shown) return this.write();
    this.place.SetTarget(this.shown.icon);
    this.look.alpha = 1;
  }
};
