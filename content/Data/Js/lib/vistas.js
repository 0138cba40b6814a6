// What pictures of any shape show of a world.

const {Sleep} = CS.WorldRoomLogicStatus;

const sight = {x: 36, y: 20};  // from the hero to the edge of the widest picture, where the world ends behind him
const earth = 4;               // that is seen below the lowest ground, behind the keys on the screen

// To the rooms that one can walk to.
exports.boundCamera = rooms => {
  const rects = rooms.filter(room => !CS.WorldMgrUtils.IsOutboundsRoomType(room.RoomDetailType)).map(room => room.GlobalRect);
  const left = Math.min(...rects.map(({x}) => x)), bottom = Math.min(...rects.map(({y}) => y)) - earth;
  const right = Math.max(...rects.map(rect => rect.xMax())), top = Math.max(...rects.map(rect => rect.yMax()));
  CS.CameraParamMgr.Instance.ForceSetBounds(new CS.Rect(left, bottom, right - left, top - bottom));
};

// Rooms sleep until the hero is near. What is seen of them from afar is there all the same.
exports.Vistas = class Vistas {
  constructor(rooms) { this.rooms = rooms.map(room => ({room, rect: room.GlobalRect})); }

  show({x, y}) {
    for (const {room, rect} of this.rooms) {
      if (room.Status !== Sleep) continue;
      const away = {x: Math.max(rect.x - x, x - rect.x - rect.width), y: Math.max(rect.y - y, y - rect.y - rect.height)};
      room.SetActive(away.x < sight.x && away.y < sight.y);
    }
  }
};
