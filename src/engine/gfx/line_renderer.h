#pragma once

#include "engine/gfx/renderer.h"

namespace zarn {

// A band along some points, always facing -Z.
class LineRenderer : public Renderer {
 public:
  LineRenderer();

  float startWidth = 0.1f;
  float endWidth = 0.1f;
  float widthMultiplier = 1;  // of both
  Color startColor{1, 1, 1, 1};
  Color endColor{1, 1, 1, 1};
  bool useWorldSpace = true;
  bool loop = false;

  PROPERTY int positionCount() const { return static_cast<int>(points.size()); }
  void SetPositionCount(int count);
  Vector3 GetPosition(int index) const { return points[static_cast<size_t>(index)]; }  // IndexError
  void SetPosition(int index, Vector3 point) { points[static_cast<size_t>(index)] = point; }
  PROPERTY SAVED List<Vector3> positions() const { return points; }
  void SetPositions(List<Vector3> positions) { points = std::move(positions); }

  HIDDEN Shape Describe() const override;
  HIDDEN Bounds LocalBounds() const override;

 private:
  void Build() const;
  Vector3 SideAt(size_t index) const;  // half the line's unit width, to the left

  List<Vector3> points;
  const Ref<Mesh> mesh = MakeRef<Mesh>("Line");
};

}  // namespace zarn
