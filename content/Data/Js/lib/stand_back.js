// Parts of the display are faint while somebody fights behind them, and gone while a map lies over them.

const {plane} = require('lib/plane');

const {UIUtility} = CS.Moxa.UI;

const half = 0.8, aboveHead = 0.8;  // of a body, and what stands above it, in units
const map = 'Place';  // the one that lies over the others when it is open
const faint = {Hero: 0.7, Partner: 0.7, Circle: 0.45, Hexagon: 0.45, [map]: 0.45}, usual = 0.25;  // what is left of them; one's life can be read all the same, and buttons found
const edge = {Circle: 45, Hexagon: 45};  // who stands on the ground beside a button only touches it
const pace = 4;                     // how much of it changes in a second
const glance = 0.1;                 // seconds between two looks

function isAnyBehind(part, bodies, camera) {
  const place = plane(at => UIUtility.WorldToUIPos(camera, at, part)), {x, y, width, height} = part.rect, rim = edge[part.name] ?? 0;
  const left = x + rim, right = x + width - rim, bottom = y + rim, top = y + height - rim;
  return bodies.some(body => {
    const low = place(body.x - half, body.y), high = place(body.x + half, body.top + aboveHead);
    return low.x < right && high.x > left && low.y < top && high.y > bottom;
  });
}

exports.StandBack = class StandBack {
  wait = 0;

  constructor(parts) {
    this.parts = parts.map(part => ({part, group: part.gameObject.AddComponent(CS.CanvasGroup), aim: 1}));
  }

  // In its first picture a display has yet to be laid out, so it fades in.
  begin() { for (const {group} of this.parts) group.alpha = 0; }

  update(seconds, {battle, team, players = team.map(hero => ({hero})), monsters}, isCovered) {
    this.wait -= seconds;
    if (isCovered) for (const one of this.parts) one.aim = Number(one.part.name === map);
    else if (this.wait <= 0) this.look(battle.CameraDirector?.MainCamera, [...players.map(({hero}) => hero), ...monsters]);
    for (const {group, aim} of this.parts) {
      const {alpha} = group;
      if (alpha !== aim) group.alpha = alpha < aim ? Math.min(aim, alpha + pace * seconds) : Math.max(aim, alpha - pace * seconds);
    }
  }

  look(camera, fighters) {
    this.wait = glance;
    const bodies = fighters.map(({Position: {x, y}, SceneCollideSize: {y: height}}) => ({x: Number(x), y: Number(y), top: Number(y) + Number(height)}));
    for (const one of this.parts) {
      if (one.part.gameObject.activeInHierarchy) one.aim = camera && isAnyBehind(one.part, bodies, camera) ? faint[one.part.name] ?? usual : 1;
    }
  }
};
