#pragma once

#include "engine/core/routine.h"
#include "engine/ui/graphics/graphic.h"

namespace zarn {
class MeshText;
}

namespace zarn::Moxa::UI {

// A switch whose handle slides from one end to the other.
class ToggleSlider : public Component {
 public:
  UNSAVED Delegate<void(bool)> OnValueChangedCallback;  // when it has arrived
  bool isOn = false;
  Color onColorBg{1, 1, 1, 1}, offColorBg{1, 1, 1, 1}, onColorHandle{1, 1, 1, 1}, offColorHandle{1, 1, 1, 1};
  Ptr<Graphic> toggleBgImage, toggleHandleImage;
  Ptr<RectTransform> toggle;
  Ptr<GameObject> handle;
  float handleOffset = 0;  // from the ends
  Ptr<GameObject> onIcon, offIcon;
  float speed = 5;  // ways a second
  UNSAVED bool switching = false;

  void Switching();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Update() override;
  void Show(float on) const;  // 0: off, 1: on

  float onPosX = 0, offPosX = 0, t = 0;
};

// Counts seconds down.
class CountDownTimer : public Component {
 public:
  int32_t TotalSeconds = 0;
  bool Loop = false;
  Ptr<MeshText> text;

  void SetCountDown(float seconds, bool loop);
  void SetCountDown(float hour, float min, float seconds);
  void StopCountDown();
  HIDDEN void OnDisable() override { StopCountDown(); }

 private:
  void Begin(int64_t seconds);
  Routine CountDown();

  Ref<RunningRoutine> cur;
};

}  // namespace zarn::Moxa::UI
