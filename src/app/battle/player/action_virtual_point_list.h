#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "fixed/fp_vector.h"
#include "fixed/marks.h"

namespace zarn {

struct ActionVirtualPoint {
  Fp2 P;
  Fp Sort;
};

// Points spread over an area, for scripts that use one after the other. Equal on all clients.
class ActionVirtualPointList : public Object {
 public:
  List<ActionVirtualPoint> Points;

  PROPERTY int32_t Count() const { return Points.Count(); }
  ActionVirtualPoint& operator[](int32_t index) { return Points[static_cast<size_t>(index)]; }
  void Allocate(int32_t count);
  Fp2 GetPos(int32_t i) const { return Points[static_cast<size_t>(i)].P; }
  void PosGrid(Fp xmin, Fp xmax, Fp ymin, Fp ymax, int32_t numPerLine, int32_t numLines);
  void PosScatter(Fp xmin, Fp xmax, Fp ymin, Fp ymax);
  void PosNoiseAdd(Fp noiseX, Fp noiseY);
  void PosRelax(Fp space, Fp pushRatio, int32_t iterations);  // apart, where they are too close
  void Shuffle();
};

}  // namespace zarn
