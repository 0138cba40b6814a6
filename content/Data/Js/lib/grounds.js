// Where one can stand in a place, and how every hero gets from there to elsewhere.

const layers = {wall: 10, ledge: 11};
const air = 1.8;  // that one needs above
const jump = {up: 1.9, along: 2.2, aslant: 2.01};
const beside = 0.5, step = 0.6;  // from a foothold's end: who still stands on it, and who falls

const clamp = (value, low, high) => Math.min(Math.max(value, low), Math.max(low, high));

function boxOf({gameObject: {layer}, transform: {position: {x, y}, lossyScale: scale}, size, offset}) {
  const width = size.x * Math.abs(scale.x), height = size.y * Math.abs(scale.y);
  const left = x + offset.x * scale.x - width / 2, top = +(y + offset.y * scale.y + height / 2).toFixed(2);
  return {left, right: left + width, bottom: top - height, top, isLedge: layer === layers.ledge};
}

// Of what is seen of a place
const boxesOf = part => [...part.GetComponentsInChildren(CS.BoxCollider2D, true)]
  .filter(({gameObject: {layer}}) => Object.values(layers).includes(layer)).map(boxOf);

// Parts of a top over which nothing lies.
function footholds({left, right, top: y, isLedge}, walls) {
  const over = walls.filter(wall => wall.bottom < y + air && wall.top > y + 0.01 && wall.left < right && wall.right > left);
  const free = [];
  for (const wall of [...over.sort((one, other) => one.left - other.left), {left: right, right}]) {
    if (wall.left > left) free.push({left, right: wall.left, y, isLedge});
    left = Math.max(left, wall.right);
  }
  return free;
}

// What is found once for each
const remember = (known, find) => one => known.get(one) ?? known.set(one, find(one)).get(one);

exports.Grounds = class Grounds {
  waysFrom = remember(new Map(), here => this.findWays(here));
  reachFrom = remember(new Map(), here => this.reach(here));

  constructor(boxes) {
    this.walls = boxes.filter(({isLedge}) => !isLedge);
    this.all = boxes.flatMap(box => footholds(box, this.walls));
  }

  // Of several the highest, or else the one whose end is further away
  below({x, y}) {
    const within = ({left, right}) => Math.min(x - left, right - x), under = this.all.filter(one => within(one) > -beside && one.y < y + 0.3);
    return under.reduce((best, one) => (best && (best.y > one.y || (best.y === one.y && within(best) > within(one))) ? best : one), undefined);
  }

  // Whether one can be there
  isFree(x, y) { return !this.walls.some(({left, right, bottom, top}) => x > left && x < right && y + air > bottom && y + 0.1 < top); }

  // Where one gets to at once, and from where: up or over a gap by a jump, down past an end or through a ledge.
  findWays(here) {
    const {left, right, y, isLedge} = here, ways = [];
    for (const there of this.all) {
      const rise = there.y - y, gap = Math.max(there.left - right, left - there.right);
      if (there === here || rise < -0.1 || rise > jump.up || gap > (rise > 1 ? jump.aslant : jump.along)) continue;
      const isFar = gap > 0.1, middle = (Math.max(left, there.left) + Math.min(right, there.right)) / 2;
      if (gap >= 0 && (!isFar || (this.isFree(middle, y) && this.isFree(middle, there.y)))) ways.push({to: there, isUp: isFar || rise > 0.1, isFar});
      else if (there.isLedge) ways.push({to: there, isUp: true});
    }
    for (const x of [left - step, right + step]) if (this.isFree(x, y)) ways.push({to: this.below({x, y}), x});
    for (let x = left + 0.7; isLedge && x < right - 0.6; x++) ways.push({to: this.below({x, y: y - step}), x, isDown: true});
    return ways.filter(({to}) => to);
  }

  // Each place that one gets to from here, the closest first, with the way that begins there.
  reach(here) {
    const first = new Map([[here, undefined]]);
    for (const [from, way] of first) for (const next of this.waysFrom(from)) if (!first.has(next.to)) first.set(next.to, way ?? next);
    return first;
  }

  // The closest of some places and the way there; or the first of them, where none can be got to, and the way to where it is near.
  lead(here, places) {
    const first = this.reachFrom(here), reached = [...first.keys()], wanted = places.map(place => this.below(place));
    const goal = reached.find(one => wanted.includes(one)), place = places[Math.max(wanted.indexOf(goal), 0)];
    const farness = ({left, right, y}) => Math.abs(clamp(place.x, left, right) - place.x) + Math.abs(y - place.y);
    const nearest = goal ?? reached.reduce((best, one) => (farness(one) < farness(best) ? one : best));
    return {place, way: first.get(nearest), isOpen: Boolean(goal)};
  }
};

Object.assign(exports, {clamp, boxesOf});
