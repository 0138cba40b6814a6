/*
 * Keeps the touches and the devices' finger numbers in two lists that share an index, so whatever
 * adds or removes an entry does it in both.
 */
#include "engine/input/touches.h"

#include <algorithm>

namespace zarn::Plexin {

int Touches::IndexOf(int64_t deviceFinger) { return deviceFingers.IndexOf(deviceFinger); }

int Touches::Press(int64_t deviceFinger, Vector2 position, float pressure) {
  // A second press of a finger that is already down counts as a move, and keeps its id and
  // pressPosition.
  if (IndexOf(deviceFinger) >= 0) return Move(deviceFinger, position, pressure);
  // With 0 and 2 taken, the new finger gets 1.
  int id = 0;
  while (std::ranges::any_of(present, [&](const Touch& touch) { return touch.fingerId == id; })) ++id;
  present.push_back({id, position, position, pressure});
  deviceFingers.push_back(deviceFinger);
  return id;
}

int Touches::Move(int64_t deviceFinger, Vector2 position, float pressure) {
  const int index = IndexOf(deviceFinger);
  if (index < 0) return -1;
  Touch& touch = present[static_cast<size_t>(index)];
  touch.position = position;
  touch.pressure = pressure;
  return touch.fingerId;
}

int Touches::Release(int64_t deviceFinger) {
  const int index = IndexOf(deviceFinger);
  if (index < 0) return -1;
  const int id = present[static_cast<size_t>(index)].fingerId;
  present.RemoveAt(static_cast<size_t>(index));
  deviceFingers.RemoveAt(static_cast<size_t>(index));
  return id;
}

void Touches::Clear() {
  present.clear();
  deviceFingers.clear();
}

}  // namespace zarn::Plexin
