// Planks over a shaft carry whoever stands on them. Who has never gone down through some is told how.

const {player} = require('lib/files');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const shaft = 'Fens/Shaft';
const near = 3, above = 5;  // from where one sees them
const pause = 6;            // seconds

exports.Planks = class Planks {
  seconds = 0;

  constructor(rooms) { this.shafts = rooms.filter(({SaveData}) => SaveData.ModelRes === shaft).map(({GlobalRect}) => GlobalRect); }

  second({Position: {x, y}}) {
    if (player().get('knowsPlanks')) return;
    const below = this.shafts.find(rect => x > rect.x - near && x < rect.xMax() + near && y > rect.y && y < rect.yMax() + above);
    if (!below) return;
    if (y < below.yMax() - 1) return player().set('knowsPlanks', true);
    if (this.seconds++ % pause === 0) showTip(translate('fens.planks'), pause - 1);
  }
};
