#pragma once

#include "app/ui/graphics/textured_graphic.h"

namespace zarn::Moxa::UI {

// Shows values from 0 to 1 as a polygon: each has a direction of its own, the first one straight up.
class RadarChart : public TexturedGraphic {
 public:
  List<Vector3> PointPos;

  PROPERTY float R() const;  // where a value of 1 lies
  void SetVertexPos(const List<float>& values);  // fewer than three change nothing

  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;
};

}  // namespace zarn::Moxa::UI
