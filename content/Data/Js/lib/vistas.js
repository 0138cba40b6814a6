// Rooms of a world sleep until the hero is near. What a wide picture shows of them from afar is there all the same.

const {Sleep} = CS.WorldRoomLogicStatus;

const sight = {x: 36, y: 20};  // from the hero to the edge of the widest picture, where the world ends behind him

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
