const {UIManager} = CS.Moxa.UI;

// What the game has to tell; a window with `Tips` shows it.
exports.showTip = (text, seconds = 3) => UIManager.Instance.ShowTips(text, seconds);

// Shows in a window what the game has to tell, for a moment. An empty text takes the last one away.
exports.Tips = class Tips {
  left = 0;

  constructor(window, path) {
    const place = window.find(path).gameObject;
    this.show = (text, seconds) => {
      if (!text) return this.hide();
      window.setText(path, text);
      this.left = seconds;
      place.SetActive(true);
    };
    this.hide = () => place.SetActive(false);
    UIManager.Instance.OnShowTips.add(this.show);
  }

  update(seconds) {
    if (this.left > 0 && (this.left -= seconds) <= 0) this.hide();
  }

  stop() { UIManager.Instance?.OnShowTips.remove(this.show); }
};
