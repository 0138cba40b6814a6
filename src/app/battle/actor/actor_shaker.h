#pragma once

#include "engine/scene/component.h"
#include "engine/scene/vectors.h"

namespace zarn {

// Shakes what an actor looks like. Its actor moves it, not the engine.
class ActorShaker : public Component {
 public:
  Vector2 Frequency{30, 23};  // half periods a second
  UNSAVED Vector2 m_delta;
  UNSAVED float m_durationSec = 0, m_time = 0;
  UNSAVED Ptr<Transform> m_cachedTrans;

  void StartShake(float scale_x, float scale_y, float dur);
  void DoUpdate(float delta);
};

}  // namespace zarn
