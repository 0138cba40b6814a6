#pragma once

#include <vector>

#include "engine/anim/curve/animation_curve.h"
#include "engine/gfx/renderer.h"

namespace zarn {

// A flat band along a line, for the object's MeshFilter. Whoever moves the line calls UpdateMesh.
class LineRenderer2DEx : public Component {
 public:
  enum class ENormalType : int32_t { Z = 0, PerpendicularDir = 1, Outwards = 2 };
  enum class EUVType : int32_t { SegmentRepeat = 0, Stretch = 1 };

  List<Vector2> Positions;  // in the space of the object
  AnimationCurve Width = AnimationCurve::Constant(1);  // over its length from 0 to 1
  float SegmentLength = 1;  // about so long is a piece of it
  float Smooth = 0;         // 0 to 1
  ENormalType NormalType = ENormalType::Z;
  EUVType UVType = EUVType::SegmentRepeat;

  void UpdateMesh();
  HIDDEN const Ref<Mesh>& GetMesh() const { return m_mesh; }

  HIDDEN void Awake() override;
  HIDDEN void Start() override { UpdateMesh(); }

 private:
  struct Point {
    Vector2 place, tangent;
  };
  void UpdateLine();
  void LineToMesh();

  std::vector<Point> m_line;
  Ptr<MeshFilter> m_meshFilter;
  const Ref<Mesh> m_mesh = MakeRef<Mesh>("Line");
};

}  // namespace zarn
