#pragma once

#include <utility>
#include <vector>

#include "engine/core/list.h"
#include "engine/gfx/renderer.h"
#include "fixed/fp_vector.h"

namespace zarn::CorvexPhysics::Hybrid {

// Shows what stands in the fixed-point world right now, each box in the colour of its layer; and the lines and points
// of the present frame. For developers: add it to any object.
class EngineDrawer : public Renderer {
 public:
  using Line = std::pair<Fp3, Fp3>;  // its ends

  EngineDrawer();
  static Ptr<EngineDrawer> GetDrawer();  // the scene's; without one the main camera gets it

  void PostLines(const List<Line>& lines, Color color);
  void PostPoint(const Fp3& center, Fp halfSize, Color color);

  HIDDEN Shape Describe() const override;
  HIDDEN Bounds LocalBounds() const override;

  HIDDEN void Update() override;

 private:
  struct Stroke {
    Vector2 corners[4];
    Color color;
  };
  std::vector<Stroke> strokes;  // of this frame
  static inline Ptr<EngineDrawer> present;
  const Ref<Mesh> mesh = MakeRef<Mesh>("Boxes");
};

}  // namespace zarn::CorvexPhysics::Hybrid
