#pragma once

#include "engine/anim/curve/animation_curve.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Moxa::UI {

// Rolls a number from one value to another.
class TextNumberChange : public Component {
 public:
  Ptr<MeshText> TextComponent;
  float StartNumber = 0, EndNumber = 0;
  AnimationCurve CurveNumberChange = AnimationCurve::Linear(0, 0, 1, 1);  // what is done, by the part of the time
  int32_t KeepDecimalPlaces = 0;
  bool IsFixDuration = true;
  float Duration = 0;
  // Otherwise it takes the longer, the farther the numbers are apart.
  float MinDuration = 0, MaxDuration = 0;
  float MinDurationChangeValue = 0, MaxDurationChangeValue = 0;
  AnimationCurve CurveDuration = AnimationCurve::Linear(0, 0, 1, 1);
  float ChangeInterval = 0.1f;  // seconds between two texts

  void Play(float start, float finish, float duration);  // below 0: as it is set
  void Play();
  void Stop(bool setEndNumber);

 private:
  void Update() override;
  float FindDuration() const;
  void Show(float number);

  float m_passTime = -1;  // below 0: nothing rolls
  float m_lastChangeTime = 0;
  float m_curDuration = -1;
};

}  // namespace zarn::Moxa::UI
