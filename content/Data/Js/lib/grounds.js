// Where one can stand in a place, and how every hero gets from there to elsewhere.

const layers = {wall: 10, ledge: 11};
const air = 1.8;  // that one needs above
const jump = {up: 1.9, along: 2.2, aslant: 2.01};
const step = 0.5, beside = 0.4;  // from a foothold's end

const clamp = (value, low, high) => Math.min(Math.max(value, low), Math.max(low, high));

function boxOf({gameObject: {layer}, transform: {position: {x, y}, lossyScale: scale}, size, offset}) {
  const width = size.x * Math.abs(scale.x), height = size.y * Math.abs(scale.y);
  const left = x + offset.x * scale.x - width / 2, top = y + offset.y * scale.y + height / 2;
  return {left, right: left + width, bottom: top - height, top, isLedge: layer === layers.ledge};
}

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

exports.Grounds = class Grounds {
  ways = new Map();

  // Of what is seen of a place
  constructor(parts) {
    const boxes = parts.flatMap(part => [...part.GetComponentsInChildren(CS.BoxCollider2D, true)])
      .filter(({gameObject: {layer}}) => Object.values(layers).includes(layer)).map(boxOf);
    this.walls = boxes.filter(({isLedge}) => !isLedge);
    this.all = boxes.flatMap(box => footholds(box, this.walls));
  }

  below({x, y}) {
    const under = this.all.filter(({left, right, y: top}) => x > left - beside && x < right + beside && top < y + 0.3);
    return under.reduce((best, one) => (best && best.y >= one.y ? best : one), undefined);
  }

  // Whether one can be there
  isFree(x, y) { return !this.walls.some(({left, right, bottom, top}) => x > left && x < right && y + air > bottom && y + 0.1 < top); }

  // Where one can get to at once, and from where: up or over a gap by a jump, down past an end or through a ledge.
  waysFrom(here) {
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

  // The first of the ways that lead to the closest of those.
  find(from, goals) {
    const first = new Map([[from, undefined]]);
    for (const [here, way] of first) {
      if (goals.includes(here)) return way;
      if (!this.ways.has(here)) this.ways.set(here, this.waysFrom(here));
      for (const next of this.ways.get(here)) if (!first.has(next.to)) first.set(next.to, way ?? next);
    }
    return undefined;
  }
};

Object.assign(exports, {clamp});
