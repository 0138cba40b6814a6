const touch = require('lib/touch');

const input = () => CS.GameInputManager.Instance;

// What keys and buttons do is told to those who use them.
exports.default = class Instructions {
  setup() {
    this.fit = () => input().SetInstructionsVisible(!touch.isUsed);
    input().OnInputSourceChanged.add(this.fit);
  }

  open() { this.fit(); }
  onDestroy() { input()?.OnInputSourceChanged.remove(this.fit); }
};
