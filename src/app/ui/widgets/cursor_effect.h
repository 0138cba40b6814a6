#pragma once

#include "engine/gfx/camera.h"

namespace zarn::Moxa::UI {

// Shows at the pointer how long it has been held.
class CursorEffect : public Component {
 public:
  float HoldTime = 1;
  UNSAVED Ptr<Camera> FightCamera;
  float DelayShow = 0;

  void Play();
  void Stop();
};

}  // namespace zarn::Moxa::UI
