#pragma once

#include "engine/anim/clip/animated_component.h"
#include "engine/scene/transform.h"

namespace zarn {

// Keeps its object at a place beside another one, as if it stood below it.
class ParentConstraint : public AnimatedComponent {
 public:
  Ptr<Transform> source;
  Vector3 translationOffset;  // turned with the source
  Vector3 rotationOffset;     // in degrees
  // The sum of 1 for x, 2 for y and 4 for z. What isn't followed is left alone.
  int translationAxes = 7;
  int rotationAxes = 7;

  HIDDEN int Order() const override { return 2; }  // when all else was animated

 protected:
  void Animate() override;
};

}  // namespace zarn
