const {TextResolverAction, UIManager} = CS.Moxa.UI;

const anyPlayer = TextResolverAction.PlayerSource;

// What the game has to tell; a window with `Tips` shows it.
exports.showTip = (text, seconds = 3) => UIManager.Instance.ShowTips(text, seconds);

// Two at one screen have keys of their own each. What stands between the first and the last key is told for both, too.
function nameKeys(label, text) {
  const resolver = new TextResolverAction();
  const keysOf = (keys, seat) => {
    TextResolverAction.PlayerSource = seat;
    return resolver.Resolve(label, keys, true);
  };
  const named = text.replace(/<action=.*>/, keys => [0, 1].map(seat => keysOf(keys, seat)).join('  /  '));
  TextResolverAction.PlayerSource = anyPlayer;
  return named;
}

// Shows in a window what the game has to tell, for a moment, as `word` puts it, unless it isn't meant for that window.
// An empty text takes the last one away.
exports.Tips = class Tips {
  left = 0;

  constructor(window, path, word = text => text, isMeant = () => true) {
    const place = window.find(path).gameObject;
    this.show = (text, seconds) => {
      if (!text) return this.hide();
      if (!isMeant()) return;
      window.setText(path, CS.GameInputManager.Instance.DualMode ? nameKeys(place.GetComponentInChildren(CS.MeshText, true), text) : word(text));
      this.left = seconds;
      place.SetActive(true);
      for (const part of [place.transform.Find('Label'), place.transform]) if (part) CS.Layout.RebuildImmediate(part);  // else it would stand beside its box for a moment
    };
    this.hide = () => place.SetActive(false);
    UIManager.Instance.OnShowTips.add(this.show);
  }

  update(seconds) {
    if (this.left > 0 && (this.left -= seconds) <= 0) this.hide();
  }

  stop() { UIManager.Instance?.OnShowTips.remove(this.show); }
};
