#pragma once

#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Lets the pieces below it come again and again around the player, as a background that never ends. Offline only.
class StageScrollRepeat : public Component {
 public:
  struct TransformAndOriPos {
    Ptr<Transform> Tr;
    Vector3 OriPos;
  };

  bool WrapHorizontal = false;
  float HorizontalRepeat = 100, HorizontalRangeMin = -100, HorizontalRangeMax = 100;
  bool WrapVerticle = false;
  float VerticleRepeat = 100, VerticleRangeMin = -100, VerticleRangeMax = 100;
  UNSAVED List<TransformAndOriPos> m_Targets;

  HIDDEN void Awake() override;

 private:
  void Update() override;
};

}  // namespace zarn
