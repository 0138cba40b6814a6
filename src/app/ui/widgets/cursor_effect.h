#pragma once

#include "engine/ui/controls/slider.h"

namespace zarn::Moxa::UI {

// Shows at the pointer how long it has been held.
class CursorEffect : public Component {
 public:
  Ptr<Slider> HoldSlider;
  float HoldTime = 1;
  bool HoldLeft = true;  // with Auto: the left button of the mouse starts it
  bool FightCamera = false;  // it lies in the world of the fight, not among the windows
  Vector3 OffsetPos;
  bool Auto = false;     // by itself, as long as the mouse is what players use
  float DelayShow = 0.5f;

  void Play();
  void Play(float holdTime, bool fightCamera, float delayShow);
  void Stop();
  Vector3 GetCursorWorldPos() const;

  HIDDEN void OnEnable() override;

 private:
  void Update() override;
  bool FollowMouse();  // whether that was all for this frame
  void ShowSlider(bool on) const;

  bool m_press = false;
  bool wasLeftDown = false;
  float m_pressPassTime = -1;  // -1: nothing is held
};

}  // namespace zarn::Moxa::UI
