#pragma once

#include <cstdint>

namespace zarn {

// Base of everything that a Ptr or Ref may point to. It may stand on the heap, in another object, in a
// list or on the stack.
//
// An object's life can end before its storage does: `End()` makes every Ptr and Ref to it read as null
// at once, while a Ref that is still held keeps the storage usable. Objects belong to the main thread.
class Object {
 public:
  Object() = default;
  Object(const Object&) {}  // a copy is a new object with a life of its own
  Object& operator=(const Object&) { return *this; }
  virtual ~Object();

  // Ends the object's life for every pointer. Doing it twice is nothing.
  void End() {
    ended = true;
    if (cell != 0) ReleaseCell();
  }
  bool Ended() const { return ended; }

  // For the pointer classes only.
  struct Life {
    uint32_t cell = 0;
    uint32_t count = 0;
  };
  Life CurrentLife() const {
    if (cell == 0 && !TakeCell()) [[unlikely]]
      return {};
    return {cell, lives[cell]};
  }
  static bool IsAlive(Life life) { return lives[life.cell] == life.count; }
  bool IsHeld() const { return holders > 0; }
  bool IsShared() const { return holders > 1; }
  void Hold() const { ++holders; }
  void Drop() const {
    if (--holders == 0) delete this;
  }

 private:
  // One counter for each object that a pointer points to; raised when the object's life ends. Untouched
  // pages cost nothing. Cell 0 belongs to nobody, and its count differs from that of an empty Life.
  static constexpr uint32_t maxCells = 1u << 24;
  static uint32_t lives[maxCells];

  bool TakeCell() const;  // false once the life has ended
  void ReleaseCell();

  mutable uint32_t cell = 0;
  mutable uint32_t holders : 31 = 0;
  uint32_t ended : 1 = 0;
};

}  // namespace zarn
