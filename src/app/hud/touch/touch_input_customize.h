#pragma once

#include "app/hud/touch/touch_input.h"
#include "engine/ui/events/pointer_event.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

class Label;
class Slider;
class Toggle;
namespace Moxa::UI {
class UIToggleGroup;
}

// Here the player arranges the controls of the touch screen. Closing it saves.
class TouchInputCustomize : public JsUIWindow {
 public:
  Vector2 alphaRange{0, 100}, scaleRange{0.5f, 2};
  int32_t unlockButtonStyleParam = 0;  // heroes that one must own for other looks of buttons
  List<Ptr<RectTransform>> controls;
  Ptr<GameObject> buttonBack, buttonRestore;
  Ptr<GameObject> virtualStick, virtualDPad;  // the looks of what gives the direction
  Ptr<Slider> sliderScale, sliderAlpha;
  Ptr<Label> textScale, textAlpha;
  Ptr<Moxa::UI::UIToggleGroup> nodeDirectionToggleGroup, nodeButtonToggleGroup;
  Ptr<GameObject> nodeDeadZones, nodeFixedStick;
  Ptr<Toggle> toggleFixedStick;
  Ptr<RectTransform> stickDeadZoneIndicator, dPadDeadZoneIndicator;  // their scales are the dead zones
  Ptr<Label> labelDeadZoneX, labelDeadZoneY;
  Ptr<Slider> sliderDeadZoneX, sliderDeadZoneY;
  Ptr<Label> textDeadZoneX, textDeadZoneY;

  void Quit();
  void RestoreDefault();
  // How far the inner box has to go to be within the outer one
  static Vector3 RestrictBounds(const Bounds& inner, const Bounds& outer);

  HIDDEN void OnSetup() override;

 protected:
  void OnInit() override;
  void OnUninit() override;

 private:
  void BindSliders();
  void LoadConfig();
  void OnResolutionChanged(ResolutionSize) { LoadConfig(); }
  void SaveConfig();
  void SetCurrentControl(Ptr<RectTransform> control);
  void ShowOptions();
  void ShowDeadZone();
  Ptr<RectTransform> ShownIndicator() const;
  bool IsDirection() const { return controlRectTransform && controlRectTransform->name() == TouchControls::direction; }

  void OnControlPressed(Ptr<UIEvent> event);
  void OnControlDragged(Ptr<UIEvent> event);
  void OnScaleChanged(float value);
  void OnAlphaChanged(float value);
  void OnDeadZoneXChanged(float value) { ChangeDeadZone(0, value); }
  void OnDeadZoneYChanged(float value) { ChangeDeadZone(1, value); }
  void ChangeDeadZone(int axis, float value);
  void OnDirectionStyleChanged();
  void OnButtonStyleChanged();
  void OnDeadZoneTipsClick();

  Vector3 pressControlPos;
  Ptr<RectTransform> controlRectTransform, hotAreaRectTransform;  // the selected control, and where it may stand
  Bounds controlBounds, hotAreaBounds;
  bool ignoreScaleChange = false, skipButtonStyleChange = false;
};

}  // namespace zarn
