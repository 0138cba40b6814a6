const belowBoss = -70, belowPartner = -210;  // two heroes at one screen have a bar each

// What the narrator says leaves all bars free. Its native part shows the lines.
exports.default = class Aside {
  open() {
    const height = CS.GameInputManager.Instance.DualMode ? belowPartner : belowBoss;
    this.component.transform.Find('BelowBars').anchoredPosition = new CS.Vector2(0, height);
  }
};
