/*
 * Offers a condition that holds below a distance of 1 and an action that ends itself once its
 * elapsed time exceeds its speed.
 */
#pragma once

#include "engine/graph/tasks.h"

namespace zarn {

class IsNear : public Treelet::ConditionTask {
 public:
  Treelet::BBParameter<Fp> distance{2};

 protected:
  bool OnCheck() override { return distance.Get() < Fp(1); }
};

class Walk : public Treelet::ActionTask {
 public:
  Treelet::BBParameter<Fp> speed{3};

 protected:
  void OnUpdate() override {
    if (elapsedTime > speed.Get()) EndAction();
  }
};

}  // namespace zarn
