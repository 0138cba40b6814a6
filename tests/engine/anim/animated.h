#pragma once

#include "engine/bench.h"
#include "engine/gfx/color.h"

namespace zarn {

// Something with members of every kind that can be animated.
class Lamp : public Component {
 public:
  float brightness = 0;
  Color color{1, 1, 1, 1};
  int level = 0;
  bool isOn = false;
  std::string label;

  void Note() { Bench::Note(name()); }
  HIDDEN void OnParticleCollision(GameObject& other) override { Bench::Note(name() + "/" + other.name()); }

  SAVED PROPERTY Vector2 offset() const { return ownOffset; }
  void SetOffset(Vector2 offset) { ownOffset = offset; }

 private:
  Vector2 ownOffset;
};

}  // namespace zarn
