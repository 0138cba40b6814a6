#pragma once

#include "engine/gfx/line_renderer.h"

namespace zarn {

// A band along the way that the object has come.
class TrailRenderer : public LineRenderer {
 public:
  float time = 5;  // how long a place stays in it, in seconds
  float minVertexDistance = 0.1f;
  bool emitting = true;

  void Clear();

 private:
  void LateUpdate() override;

  struct Place {
    Vector3 position;
    double since;
  };
  std::vector<Place> places;  // the latest is the last
};

}  // namespace zarn
