// Arrows at the edge of the picture point to the nearest enemies outside of it.

const fight = require('lib/fight');
const {plane} = require('lib/plane');
const touch = require('lib/touch');

const edge = {left: 0.016, right: 0.984, bottom: 0.26, top: 0.66};  // between the map and buttons
const belowCalls = 0.56;  // those to friends stand below the map
const aboveButtons = 0.47, corner = 0.25;  // how high and wide the controls for fingers are, left and right
const middle = 1;   // of a body, above its feet
const half = 0.03;  // of a body, as a share of the picture

const isSeen = ({x, y}) => Math.abs(x - 0.5) < 0.5 + half && Math.abs(y - 0.5) < 0.5 + half;
const farness = ({x, y}) => Math.hypot(x - 0.5, y - 0.5);
const clamp = (value, low, high) => Math.min(high, Math.max(low, value));

const inPicture = (camera, {x, y}) => camera.WorldToViewportPoint(new CS.Vector3(x, y + middle, 0));

// Where the edge is closest to a place outside, and the arrow's turn there. `side` is 0 at the left and 1 at the right. Between
// `low` and `high` there is room for others.
function atEdge({x, y}, aspect) {
  const isAtButtons = touch.isShown && Math.abs(x - 0.5) > 0.5 - corner;
  const isAtCalls = x > 1 - corner && fight.mode?.isShared && fight.mode.showMap;
  const low = isAtButtons ? aboveButtons : edge.bottom, high = isAtCalls ? belowCalls : edge.top;
  const at = new CS.Vector2(clamp(x, edge.left, edge.right), clamp(y, low, high));
  const side = x <= edge.left ? 0 : x >= edge.right ? 1 : 0.5;
  return {at, side, low, high, turn: new CS.Vector3(0, 0, Math.atan2(y - at.y, (x - at.x) * aspect) * 180 / Math.PI)};
}

exports.Unseen = class Unseen {
  constructor(place) { this.arrows = place.GetComponentsInChildren(CS.Image, true).map(({transform}) => transform); }

  // Only where all of them have to fall: others are better left alone. Every other frame is enough for them.
  show({battle, monsters, countsLeft, isArena}) {
    this.hasRest = !this.hasRest;
    if (this.hasRest) return;
    const camera = battle.CameraDirector?.MainCamera;
    if (!camera) return;  // the battle has ended
    const hasArrows = countsLeft && !isArena && monsters.length > 0;
    const toPicture = hasArrows && plane(at => camera.WorldToViewportPoint(at));
    const places = (hasArrows ? monsters : []).map(({Position: {x, y}}) => toPicture(x, y + middle))
      .filter(place => !isSeen(place)).sort((a, b) => farness(a) - farness(b));
    this.arrows.forEach((arrow, index) => {
      arrow.gameObject.SetActive(index < places.length);
      if (index >= places.length) return;
      const {at, turn} = atEdge(places[index], camera.aspect);
      arrow.anchorMin = arrow.anchorMax = at;
      arrow.localEulerAngles = turn;
    });
  }
};

Object.assign(exports, {isSeen, inPicture, atEdge});
