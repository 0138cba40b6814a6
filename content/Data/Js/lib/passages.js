// Ways through rooms that hang together like a tree, each behind the one from which one has come to it.

function wayUp(world, from) {
  const way = [];
  for (let room = world.GetRoomSaveDataById(from); room; room = world.GetRoomSaveDataById(room.ParentRoomId)) way.push(room.RoomId);
  return way;
}

// All rooms from one to another
function between(world, from, to) {
  const [up, down] = [from, to].map(id => wayUp(world, id)), fork = down.findIndex(id => up.includes(id));
  return [...up.slice(0, up.indexOf(down[fork])), ...down.slice(0, fork + 1).reverse()];
}

function length(world, from, to) {
  const middles = between(world, from, to).map(id => world.GetRoomModelById(id).GlobalRect.center());
  return middles.slice(1).reduce((sum, {x, y}, place) => sum + Math.abs(x - middles[place].x) + Math.abs(y - middles[place].y), 0);
}

// Of some rooms, with the way there
const nearest = (world, from, rooms) =>
  rooms.map(id => ({id, way: length(world, from, id)})).reduce((one, other) => (other.way < one.way ? other : one));

// The middle of what two neighbours share
function door(world, from, to) {
  const [one, other] = [from, to].map(id => world.GetRoomModelById(id).GlobalRect);
  const middle = (low, size) => (Math.max(one[low], other[low]) + Math.min(one[low] + one[size], other[low] + other[size])) / 2;
  return {x: middle('x', 'width'), y: middle('y', 'height')};
}

module.exports = {between, length, nearest, door};
