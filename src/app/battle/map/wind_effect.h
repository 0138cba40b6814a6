#pragma once

#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Something that makes wind as it passes.
class WindEffect : public Component {
 public:
  PROPERTY virtual Vector2 Velocity() const = 0;
  PROPERTY virtual zarn::Bounds Bounds() const = 0;
};

// Whether any camera sees its object.
class RenderControl : public Component {
 public:
  UNSAVED bool Visible = false;

  HIDDEN void OnBecameVisible() override { Visible = true; }
  HIDDEN void OnBecameInvisible() override { Visible = false; }
};

}  // namespace zarn
