// What pictures of any shape show of a world.

const {Sleep} = CS.WorldRoomLogicStatus;

const sight = {x: 36, y: 20};  // from the hero to the edge of the widest picture, where the world ends behind him
const earth = 4;               // that is seen below the lowest ground, behind the keys on the screen
const shaft = 10;              // as wide are ways up and down at most

const leftmost = rects => Math.min(...rects.map(({x}) => x));
const rightmost = rects => Math.max(...rects.map(({x, width}) => x + width));

function bound(left, right, rects) {
  const bottom = Math.min(...rects.map(({y}) => y)) - earth, top = Math.max(...rects.map(({y, height}) => y + height));
  CS.CameraParamMgr.Instance.ForceSetBounds(new CS.Rect(left, bottom, right - left, top - bottom));
}

// To the rooms that one can walk to.
const within = rooms => rooms.filter(room => !CS.WorldMgrUtils.IsOutboundsRoomType(room.RoomDetailType)).map(room => room.GlobalRect);
exports.boundCamera = rooms => {
  const rects = within(rooms);
  bound(leftmost(rects), rightmost(rects), rects);
};

const holds = ({x, y, width, height}, place) => place.x >= x && place.x < x + width && place.y >= y && place.y < y + height;
const isBeside = (one, other) => (one.x === other.x + other.width || other.x === one.x + one.width) &&
  one.y < other.y + other.height && other.y < one.y + one.height;

// With all rooms to which it leads sideways.
function rowOf(rect, rects) {
  const row = [rect];
  for (const one of row) row.push(...rects.filter(other => isBeside(one, other) && !row.includes(other)));
  return row;
}

exports.Vistas = class Vistas {
  constructor(rooms) {
    this.rooms = rooms.map(room => ({room, rect: room.GlobalRect}));
    this.rects = this.rooms.map(({rect}) => rect);
    this.walkable = within(rooms);
  }

  show(place, heroes) {
    this.wake(place);
    this.stopAtWalls(heroes);
  }

  // Rooms sleep until the hero is near. What is seen of them from afar is there all the same.
  wake({x, y}) {
    for (const {room, rect} of this.rooms) {
      if (room.Status !== Sleep) continue;
      const away = {x: Math.max(rect.x - x, x - rect.x - rect.width), y: Math.max(rect.y - y, y - rect.y - rect.height)};
      room.SetActive(away.x < sight.x && away.y < sight.y);
    }
  }

  // The picture ends where a row of rooms does. Whoever is between two rows still sees the one that he comes from.
  stopAtWalls(heroes) {
    const here = heroes.map(hero => this.rects.find(rect => holds(rect, hero))).filter(rect => rect?.width > shaft);
    const at = here.map(rect => this.rects.indexOf(rect)).join();
    if (here.length === 0 || here.length < heroes.length || at === this.at) return;  // who has fallen is looked at where he lies
    this.at = at;
    const seen = here.flatMap(rect => rowOf(rect, this.rects));
    bound(leftmost(seen), rightmost(seen), this.walkable);
  }
};
