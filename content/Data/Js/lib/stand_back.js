// Parts of the display are faint while somebody fights behind them, and gone while a map lies over them.

const {plane} = require('lib/plane');

const {UIUtility} = CS.Moxa.UI;

const body = {half: 0.8, height: 2.8};  // with what stands above the head, in units
const faint = 0.25, pace = 4;           // what is left of them, and how much of it changes in a second
const glance = 0.1;                     // seconds between two looks

function isAnyBehind(part, places, camera) {
  const place = plane(at => UIUtility.WorldToUIPos(camera, at, part)), {x: left, y: bottom, width, height} = part.rect;
  return places.some(({x, y}) => {
    const low = place(x - body.half, y), high = place(x + body.half, y + body.height);
    return low.x < left + width && high.x > left && low.y < bottom + height && high.y > bottom;
  });
}

exports.StandBack = class StandBack {
  wait = 0;

  constructor(parts) {
    this.parts = parts.map(part => ({part, group: part.gameObject.AddComponent(CS.CanvasGroup), aim: 1}));
  }

  update(seconds, {battle, team, players = team.map(hero => ({hero})), monsters}, isCovered) {
    this.wait -= seconds;
    if (isCovered) for (const one of this.parts) one.aim = 0;
    else if (this.wait <= 0) this.look(battle.CameraDirector?.MainCamera, [...players.map(({hero}) => hero), ...monsters].map(({Position}) => Position));
    for (const {group, aim} of this.parts) {
      const {alpha} = group;
      if (alpha !== aim) group.alpha = alpha < aim ? Math.min(aim, alpha + pace * seconds) : Math.max(aim, alpha - pace * seconds);
    }
  }

  look(camera, places) {
    this.wait = glance;
    const bodies = places.map(({x, y}) => ({x: Number(x), y: Number(y)}));
    for (const one of this.parts) {
      if (one.part.gameObject.activeInHierarchy) one.aim = camera && isAnyBehind(one.part, bodies, camera) ? faint : 1;
    }
  }
};
