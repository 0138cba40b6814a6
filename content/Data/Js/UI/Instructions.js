const touch = require('lib/touch');

const input = () => CS.GameInputManager.Instance;

exports.default = class Instructions {
  setup() {
    this.fit = () => touch.showKeys();
    input().OnInputSourceChanged.add(this.fit);
  }

  open() { this.fit(); }
  onDestroy() { input()?.OnInputSourceChanged.remove(this.fit); }
};
