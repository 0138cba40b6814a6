#pragma once

#include <string>

#include "engine/scene/transform.h"

namespace zarn::Moxa::VFX {

// Which effect is played, on what, and how it ends.
class EffectPlayParam : public Object {
 public:
  std::string name;
  Ptr<Transform> target;
  Vector3 localPosition, localRotation, localScale{1, 1, 1};  // rotation in degrees
  bool dontStop = false;  // it has no end of its own
  bool bind = false;      // it moves with the target
  std::string tag;        // time scales are changed by it
  int32_t face = 0;

  virtual std::string ToString() const;
  virtual void CopyFrom(const EffectPlayParam& other) { *this = other; }
};

}  // namespace zarn::Moxa::VFX
