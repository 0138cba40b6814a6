// One of the floors below the stairwell. Who waits there, and what is special about them, is another matter each time.

const FightMode = require('GamePlay/Battle/FightMode').default;
const fight = require('lib/fight');
const {drawMood, manRegions} = require('lib/garrison');

exports.default = class FloorMode extends FightMode {
  song = 'bgm_tower';

  drawFoes() {
    this.mood = drawMood(true);
    manRegions(this.battle.MapMgr.CurStageModel.Logic, this.mood, fight.heat);
  }
};
