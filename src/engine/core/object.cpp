#include "engine/core/object.h"

#include <cassert>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/living_objects.h"

namespace zarn {

uint32_t Object::lives[maxCells];

namespace {

// Never destroyed: objects with static storage end after it would be.
std::vector<uint32_t>& FreeCells() {
  static auto* cells = new std::vector<uint32_t>;
  return *cells;
}
uint32_t usedCells = 1;

// An initialiser of the table itself would put all its 64 MB into every program. So this one makes the first use of it,
// before anybody can ask an empty pointer whether it is alive.
[[maybe_unused, gnu::init_priority(101)]] const struct FirstUse {
  FirstUse() { Object().CurrentLife(); }
} firstUse;

}  // namespace

Object::~Object() {
  assert(holders == 0 && "an object that somebody holds is deleted");
  End();
}

bool Object::TakeCell() const {
  if (ended) return false;
  lives[0] = 1;
  std::vector<uint32_t>& freeCells = FreeCells();
  if (!freeCells.empty()) {
    cell = freeCells.back();
    freeCells.pop_back();
  } else {
    if (usedCells == maxCells) throw InvalidOperationError("too many objects are pointed to at once");
    cell = usedCells++;
  }
  return true;
}

void Object::ReleaseCell() {
  ++lives[cell];
  FreeCells().push_back(cell);
  cell = 0;
}

size_t CountLivingObjects() { return usedCells - 1 - FreeCells().size(); }

}  // namespace zarn
