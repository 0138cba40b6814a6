#pragma once

#include <string>

#include "engine/scene/component.h"

namespace zarn {

class Adder : public Component {
 public:
  long long step = 1;
  HIDDEN static inline long long sum = 0;

 private:
  void Update() override { sum += step; }
};

// As templates hold them: a few numbers, a text, a reference.
class Walker : public Component {
 public:
  float speed = 1;
  float jump = 2;
  int lives = 3;
  bool isFlying = false;
  std::string voice = "silent";
  Ptr<GameObject> target;
};

}  // namespace zarn
