#pragma once

#include "engine/scene/component.h"

namespace zarn {

// Where an effect stands among what is drawn.
class VFXEffectExtension : public Component {
 public:
  // The first two are relative to the actor that it plays on, the others are sorting layers.
  enum class Option : int32_t {
    BeforeTargetActor = 0,
    AfterTargetActor = 1,
    MidEffectBack = 2,
    MidEffectFront = 3,
    NearEffectFront = 4,
    FarFullScreenEffect = 5,
    NearFullScreenEffect = 6,
    OverlayFullScreenEffect = 7,
    CallerDefined = 8,
    FarScene = 9
  };
  enum class ScreenSpaceDirOption : int32_t { Right = 0, Face = 1, InvFace = 2 };  // Face: as the actor looks

  Option m_option = Option::MidEffectFront;
  bool ScreenSpace = false;  // it hangs on the battle's camera
  ScreenSpaceDirOption ScreenSpaceDir = ScreenSpaceDirOption::Right;
};

}  // namespace zarn
