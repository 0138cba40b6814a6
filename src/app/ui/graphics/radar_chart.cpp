/*
 * Turns values into points around the pivot and fills the polygon between them. SetVertexPos uses
 * the radius of that moment, so a new size needs another call.
 */
#include "app/ui/graphics/radar_chart.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace zarn::Moxa::UI {

float RadarChart::R() const { return std::min(rectTransform().rect().width, rectTransform().rect().height) / 2; }

void RadarChart::SetVertexPos(const List<float>& values) {
  if (values.Count() <= 2) return;
  // Seven values are 51 degrees apart, which leaves 54 for the last gap.
  const int step = 360 / values.Count();  // whole degrees
  PointPos.clear();
  for (int i = 0; i < values.Count(); ++i) {
    const float angle = static_cast<float>(i * step + 90) * std::numbers::pi_v<float> / 180;
    PointPos.push_back(Vector3(std::cos(angle), std::sin(angle)) * (R() * values[i]));
  }
  SetVerticesDirty();
}

void RadarChart::PopulateMesh(MeshBuilder& mesh) {
  if (PointPos.Count() < 2) return;
  for (const Vector3 point : PointPos) mesh.AddVert(point, color(), {});
  // The triangles fan out from the first point, not from the centre.
  for (int k = 1; k + 1 < PointPos.Count(); ++k) mesh.AddTriangle(0, k, k + 1);
}

}  // namespace zarn::Moxa::UI
