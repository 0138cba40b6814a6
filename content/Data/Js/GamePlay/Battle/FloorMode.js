// One of the floors below the stairwell. Who waits there, and what is special about them, is another matter each time.

const FightMode = require('GamePlay/Battle/FightMode').default;
const fight = require('lib/fight');
const finale = require('lib/finale');
const {drawMood, manRegions} = require('lib/garrison');

exports.default = class FloorMode extends FightMode {
  song = 'bgm_tower';
  oilsLeft = 0;  // one after the other, where their leader fell

  drawFoes() {
    this.mood = drawMood(true);
    manRegions(this.battle.MapMgr.CurStageModel.Logic, this.mood, fight.heat);
  }

  openStairs(text) {
    super.openStairs(text);
    this.oilsLeft = finale.drawOils(fight.heat);
    if (this.oilsLeft > 0) this.leaveOil();
  }

  pourIn(oil) {
    super.pourIn(oil);
    if (--this.oilsLeft > 0) this.leaveOil();
  }

  get task() { return this.oil ? 'fight.oil' : super.task; }
};
