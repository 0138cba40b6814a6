// Arrows at the edge of the picture point to the nearest enemies outside of it.

const edge = {left: 0.016, right: 0.984, bottom: 0.26, top: 0.74};  // between bars and buttons
const middle = 1;   // of a body, above its feet
const half = 0.03;  // of a body, as a share of the picture

const isSeen = ({x, y}) => Math.abs(x - 0.5) < 0.5 + half && Math.abs(y - 0.5) < 0.5 + half;
const farness = ({x, y}) => Math.hypot(x - 0.5, y - 0.5);
const clamp = (value, low, high) => Math.min(high, Math.max(low, value));

exports.Unseen = class Unseen {
  constructor(place) { this.arrows = [...place.GetComponentsInChildren(CS.Image, true)].map(({transform}) => transform); }

  // Only where all of them have to fall: others are better left alone.
  show({battle, monsters, countsLeft}) {
    const camera = battle.CameraDirector?.MainCamera;
    if (!camera) return;  // the battle has ended
    const places = !countsLeft ? [] : monsters.map(({Position: {x, y}}) => camera.WorldToViewportPoint(new CS.Vector3(x, y + middle, 0)))
      .filter(place => !isSeen(place)).sort((a, b) => farness(a) - farness(b));
    this.arrows.forEach((arrow, index) => {
      arrow.gameObject.SetActive(index < places.length);
      if (index < places.length) this.place(arrow, places[index], camera.aspect);
    });
  }

  place(arrow, {x, y}, aspect) {
    const at = new CS.Vector2(clamp(x, edge.left, edge.right), clamp(y, edge.bottom, edge.top));
    arrow.anchorMin = arrow.anchorMax = at;
    arrow.localEulerAngles = new CS.Vector3(0, 0, Math.atan2(y - at.y, (x - at.x) * aspect) * 180 / Math.PI);
  }
};
