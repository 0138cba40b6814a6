// Parts of the display are faint while somebody fights behind them, and gone while a map lies over them.

const {UIUtility} = CS.Moxa.UI;

const body = {half: 0.8, height: 2.8};  // with what stands above the head, in units
const faint = 0.25, pace = 4;           // what is left of them, and how much of it changes in a second
const glance = 0.1;                     // seconds between two looks

function isBehind(part, {x, y}, camera) {
  const [low, high] = [[x - body.half, y], [x + body.half, y + body.height]].map(([right, up]) => UIUtility.WorldToUIPos(camera, new CS.Vector3(right, up, 0), part));
  const {rect} = part;
  return low.x < rect.x + rect.width && high.x > rect.x && low.y < rect.y + rect.height && high.y > rect.y;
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
    for (const one of this.parts) {
      if (one.part.gameObject.activeInHierarchy) one.aim = camera && places.some(place => isBehind(one.part, place, camera)) ? faint : 1;
    }
  }
};
