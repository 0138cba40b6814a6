#pragma once

#include "engine/scene/component.h"

namespace zarn {

// Base of components that have their turn between Update and LateUpdate, by their order number. One that
// overrides OnEnable or OnDisable calls these here too.
class AnimatedComponent : public Component {
 public:
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

  HIDDEN static void AnimateAll();

 protected:
  virtual void Animate() = 0;  // once a frame
};

}  // namespace zarn
