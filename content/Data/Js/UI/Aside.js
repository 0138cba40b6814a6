const fight = require('lib/fight');

const belowBoss = -70, belowPartner = -210;  // two heroes at one screen have a bar each
const aboveResult = 96;                      // where the bars were

// What the narrator says leaves everything else free. Its native part shows the lines.
exports.default = class Aside {
  open() { this.place = this.component.transform.Find('BelowBars'); }

  update() {
    const height = fight.mode?.isOver ? aboveResult : fight.mode?.partner ? belowPartner : belowBoss;
    this.place.anchoredPosition = new CS.Vector2(0, height);
  }
};
