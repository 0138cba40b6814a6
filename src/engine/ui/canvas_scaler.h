#pragma once

#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Gives the canvas of the same object at least the size that it was designed for, whatever the screen has: narrow
// screens leave some height over, wide ones some width.
class CanvasScaler final : public Component {
 public:
  SAVED PROPERTY Vector2 referenceResolution() const { return reference; }
  void SetReferenceResolution(Vector2 resolution);

  HIDDEN void OnEnable() override;
  HIDDEN void Fit();  // writes the canvas's scale factor

 private:
  Vector2 reference{1920, 1080};
};

}  // namespace zarn
