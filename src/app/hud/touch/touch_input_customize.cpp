/*
 * Lets the player move, resize, fade and restyle the controls, and stores the result for the
 * present aspect ratio. The controls and the dead zone indicators themselves hold the unsaved
 * state: LoadConfig writes the settings into them, gestures and sliders change them, and
 * SaveConfig reads them back when the window closes. Sliders and toggles mirror the selected
 * control. Setting them from code can run the same handlers as the player's touch, so two flags
 * hold these off where that would do harm.
 */
#include "app/hud/touch/touch_input_customize.h"

#include <algorithm>

#include "app/hud/touch/button_styles.h"
#include "app/render/pipeline/render_manager.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/widgets/toggle_groups.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/controls/slider.h"
#include "framework/data/data_binding.h"
#include "framework/locale/localization_manager.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

using Localization::LocalizationManager;
using Moxa::UI::UIExtensions;
using Moxa::UI::UIManager;

Ref<TouchSettings> LayoutSettings() {
  const auto manager = SettingsManager::Instance();
  return manager ? manager->GameSettings->touchSettings : nullptr;
}

Bounds WorldBox(const RectTransform& rect) {
  const List<Vector3> corners = rect.GetWorldCorners();
  // The box starts at a corner and not at the origin, which would otherwise be included. Corners
  // from (2, 1) to (6, 3) give the centre (4, 2) and the size 4 by 2.
  Bounds box(corners[0], {});
  for (const Vector3& corner : corners) box.Encapsulate(corner);
  return box;
}

void SetRange(const Ptr<Slider>& slider, float least, float most) {
  if (!slider) return;
  slider->SetMinValue(least);
  slider->SetMaxValue(most);
}
void SetSlider(const Ptr<Slider>& slider, float value) {
  if (slider) slider->SetValue(value);
}
void Select(const Ptr<Moxa::UI::UIToggleGroup>& group, int32_t index) {
  if (group) group->SetSelectionIndex(index, true);
}

// At most one decimal, and none where it is zero: 62.54 is shown as 62.5, and 80 as 80.
std::string Plain(float value) { return Format("{0:0.#}", value); }

}  // namespace

void TouchInputCustomize::OnSetup() {
  JsUIWindow::OnSetup();
  for (const Ptr<RectTransform>& control : controls) {
    if (!control) continue;
    UIExtensions::BindPressEvent(control, {this, &TouchInputCustomize::OnControlPressed});
    UIExtensions::BindDragEvent(control, {this, &TouchInputCustomize::OnControlDragged});
    // This is only a common start; OnInit applies the saved styles afterwards.
    if (const auto looks = TouchControls::StylesIn(*control)) looks->SetStyleIndex(0);
  }
  BindSliders();
  if (nodeDirectionToggleGroup)
    nodeDirectionToggleGroup->OnChange.Add({this, &TouchInputCustomize::OnDirectionStyleChanged});
  if (nodeButtonToggleGroup) nodeButtonToggleGroup->OnChange.Add({this, &TouchInputCustomize::OnButtonStyleChanged});
  for (const Ptr<Label>& label : {labelDeadZoneX, labelDeadZoneY}) {
    if (label) UIExtensions::BindButtonEvent(&label->transform(), {this, &TouchInputCustomize::OnDeadZoneTipsClick});
  }
  if (buttonBack) UIExtensions::BindButtonEvent(&buttonBack->transform(), {this, &TouchInputCustomize::Quit});
  if (buttonRestore)
    UIExtensions::BindButtonEvent(&buttonRestore->transform(), {this, &TouchInputCustomize::RestoreDefault});
}

// Each moves once, so that its text is there.
void TouchInputCustomize::BindSliders() {
  SetRange(sliderAlpha, alphaRange.x, alphaRange.y);
  // The sliders run in percent. The scale range holds factors and is multiplied, so 0.5 becomes
  // 50, while the alpha range is taken as percent already. The handlers divide both by 100.
  SetRange(sliderScale, scaleRange.x * 100, scaleRange.y * 100);
  const auto bind = [this](const Ptr<Slider>& slider, void (TouchInputCustomize::*onChange)(float)) {
    if (!slider) return;
    slider->onValueChanged.Add({this, onChange});
    // It goes to the end where it is not yet, since setting the value it has would raise no
    // change. A dead zone slider may write to a shown indicator here, which LoadConfig then puts
    // right.
    slider->SetValue(slider->value() == slider->minValue() ? slider->maxValue() : slider->minValue());
  };
  bind(sliderDeadZoneX, &TouchInputCustomize::OnDeadZoneXChanged);
  bind(sliderDeadZoneY, &TouchInputCustomize::OnDeadZoneYChanged);
  bind(sliderScale, &TouchInputCustomize::OnScaleChanged);
  bind(sliderAlpha, &TouchInputCustomize::OnAlphaChanged);
}

void TouchInputCustomize::OnInit() {
  JsUIWindow::OnInit();
  // The saved layout must be in place before a control is selected, because the selection copies
  // scale, alpha and style into the options.
  LoadConfig();
  if (!controls.empty()) SetCurrentControl(controls[0]);
  if (const auto render = RenderManager::Instance())
    render->OnScreenResolutionChange.Add({this, &TouchInputCustomize::OnResolutionChanged});
}

void TouchInputCustomize::OnUninit() {
  // Saving comes first, while the window is still set up, and it happens however the window is
  // closed.
  SaveConfig();
  JsUIWindow::OnUninit();
  if (const auto render = RenderManager::Instance())
    render->OnScreenResolutionChange.Remove({this, &TouchInputCustomize::OnResolutionChanged});
}

void TouchInputCustomize::Quit() {
  if (const auto windows = UIManager::Instance()) windows->RecycleWindow(Ptr<GameObject>(&gameObject()));
}

void TouchInputCustomize::RestoreDefault() {
  const Ref<TouchSettings> saved = LayoutSettings();
  if (!saved) return;
  saved->Restore();
  // This tells the listeners, among them the window with which one plays, to load the restored
  // layout.
  saved->NotifyChanged();
  // Without this the controls here would keep the old arrangement, and closing the window would
  // save it over the restored one.
  LoadConfig();
  // Selecting the same control again brings the style options and sliders up to date; with none
  // selected it does nothing.
  SetCurrentControl(controlRectTransform);
}

// ---- What is saved

void TouchInputCustomize::LoadConfig() {
  const Ref<TouchSettings> saved = LayoutSettings();
  if (!saved) return;
  if (toggleFixedStick) toggleFixedStick->SetIsOn(saved->fixedStick);
  if (stickDeadZoneIndicator) stickDeadZoneIndicator->SetLocalScale(saved->stickDeadZone);
  if (dPadDeadZoneIndicator) dPadDeadZoneIndicator->SetLocalScale(saved->dPadDeadZone);
  const ControlGroup& group = TouchControls::GroupFor(*saved);
  for (const Ptr<RectTransform>& control : controls) {
    const ControlConfig* config = control ? TouchControls::Find(group, control->name()) : nullptr;
    if (config != nullptr) TouchControls::Apply(*config, *control);
  }
  // At the first load nothing may be selected yet, and then there is nothing for the sliders to
  // show.
  if (!controlRectTransform) return;
  SetSlider(sliderScale, controlRectTransform->localScale().x * 100);
  SetSlider(sliderAlpha, TouchControls::AlphaOf(*controlRectTransform) * 100);
}

void TouchInputCustomize::SaveConfig() {
  const Ref<TouchSettings> saved = LayoutSettings();
  if (!saved) return;
  if (toggleFixedStick) saved->fixedStick = toggleFixedStick->isOn();
  if (stickDeadZoneIndicator) saved->stickDeadZone = stickDeadZoneIndicator->localScale();
  if (dPadDeadZoneIndicator) saved->dPadDeadZone = dPadDeadZoneIndicator->localScale();
  // The group is created if this aspect ratio has none yet. Layouts for other ratios stay
  // untouched.
  ControlGroup& group = saved->controlGroupDict[TouchControls::AspectKey()];
  // Clearing also drops entries under earlier names. Their values are not lost, since LoadConfig
  // has applied them and they are written below under the present names.
  group.controlConfigDict.clear();
  for (const Ptr<RectTransform>& control : controls) {
    if (control) group.controlConfigDict[control->name()] = TouchControls::Read(*control);
  }
  saved->NotifyChanged();
  // The manager is not checked again, because the settings above could only be had through it.
  SettingsManager::Instance()->GameSettings->Save();
}

// ---- The selected control

void TouchInputCustomize::SetCurrentControl(Ptr<RectTransform> control) {
  if (!control) return;
  // The control is looked up at each call, so the same function first darkens the former one and
  // then lights the new one.
  const auto highlight = [this](bool on) {
    if (const auto looks = controlRectTransform ? TouchControls::StylesIn(*controlRectTransform) : nullptr)
      looks->SetAllHighlight(on);
  };
  highlight(false);
  controlRectTransform = control;
  highlight(true);
  hotAreaRectTransform = control->parentRect();
  if (!hotAreaRectTransform) return;
  hotAreaBounds = WorldBox(*hotAreaRectTransform);
  const Vector2 area = hotAreaRectTransform->rect().size(), own = control->rect().size();
  // The largest scale at which the control still fits into its parent. An area of 1000 by 500 and
  // a control of 200 by 200 give the lesser of 5 and 2.5, so 2.5. A control without a size is
  // bound only by the general range.
  const float fitting = own.x > 0 && own.y > 0 ? std::min(area.x / own.x, area.y / own.y) : scaleRange.y;
  // Lowering the maximum can push the slider's value down. Without the flag, that value, which
  // still belongs to the former control, would resize the new one.
  ignoreScaleChange = true;
  if (sliderScale) sliderScale->SetMaxValue(100 * std::min(scaleRange.y, fitting));
  ignoreScaleChange = false;
  // The flag is off again, so this may run OnScaleChanged, which sets the scale that the control
  // has and moves it back inside the area if needed.
  SetSlider(sliderScale, control->localScale().x * 100);
  SetSlider(sliderAlpha, TouchControls::AlphaOf(*control) * 100);
  ShowOptions();
}

void TouchInputCustomize::ShowOptions() {
  const auto looks = TouchControls::StylesIn(*controlRectTransform);
  const int32_t style = looks ? looks->StyleIndex() : 0;
  Parts::Show(nodeDirectionToggleGroup, IsDirection());
  Parts::Show(nodeButtonToggleGroup, !IsDirection());
  ShowDeadZone();
  if (IsDirection()) return Select(nodeDirectionToggleGroup, style);
  // Showing a control's style is no choice by the player. Without the flag, merely selecting a
  // control could bring up the tip about locked styles.
  skipButtonStyleChange = true;
  Select(nodeButtonToggleGroup, style);
  skipButtonStyleChange = false;
}

Ptr<RectTransform> TouchInputCustomize::ShownIndicator() const {
  // Stick and d-pad have a dead zone each, and the one in view is edited. If the stick's is
  // hidden, the d-pad's is returned even when that is hidden or null, so callers check.
  const bool isStick = stickDeadZoneIndicator && stickDeadZoneIndicator->gameObject().activeInHierarchy();
  return isStick ? stickDeadZoneIndicator : dPadDeadZoneIndicator;
}

void TouchInputCustomize::ShowDeadZone() {
  Parts::Show(nodeDeadZones, IsDirection());
  Parts::Show(nodeFixedStick, IsDirection() && virtualStick && virtualStick->activeSelf());
  if (!IsDirection() || !ShownIndicator()) return;
  // The zone is copied before the sliders move, because their handlers write to the indicator. A
  // scale of 0.3 is shown as 30.
  const Vector3 zone = ShownIndicator()->localScale();
  SetSlider(sliderDeadZoneX, zone.x * 100);
  SetSlider(sliderDeadZoneY, zone.y * 100);
}

// ---- Moving

void TouchInputCustomize::OnControlPressed(Ptr<UIEvent> event) {
  const auto press = Cast<PointerEvent>(event);
  const Ptr<GameObject> hit = press ? press->pressHit.gameObject : nullptr;  // one of the control's pictures
  if (!hit) return;
  const auto control =
      std::ranges::find_if(controls, [&](const auto& one) { return one && hit->transform().IsChildOf(one); });
  if (control == controls.end()) return;
  SetCurrentControl(*control);
  // Position and box are kept as they were at the press; OnControlDragged measures from them
  // throughout the gesture.
  pressControlPos = (*control)->position();
  controlBounds = WorldBox(**control);
}

void TouchInputCustomize::OnControlDragged(Ptr<UIEvent> event) {
  const auto drag = Cast<PointerEvent>(event);
  if (!drag || !drag->currentHit || !controlRectTransform) return;
  // This is the whole way since the press, not the step since the last event. Adding it to the
  // position kept at the press means corrections at the edge do not pile up, and the control
  // follows the finger again once it comes back.
  const Vector3 way = drag->currentHit.world - drag->pressHit.world;
  const Bounds moved(controlBounds.center + way, controlBounds.size());
  controlRectTransform->SetPosition(pressControlPos + way + RestrictBounds(moved, hotAreaBounds));
}

// Gives the shift that brings the inner box back into the outer one, for x and y separately, and
// zero where it lies inside. With an outer range from 0 to 10, an inner one from -2 to 1 gives 2,
// and one from 8 to 12 gives -2. The inner box has to be no larger than the outer, which the scale
// slider's maximum sees to.
Vector3 TouchInputCustomize::RestrictBounds(const Bounds& inner, const Bounds& outer) {
  const auto correct = [](float least, float most, float outerLeast, float outerMost) {
    return std::max(outerLeast - least, 0.0f) - std::max(most - outerMost, 0.0f);
  };
  return {correct(inner.min().x, inner.max().x, outer.min().x, outer.max().x),
          correct(inner.min().y, inner.max().y, outer.min().y, outer.max().y), 0};
}

// ---- Changing

void TouchInputCustomize::OnScaleChanged(float value) {
  // The text is written even when the change is otherwise ignored, so it agrees with the slider.
  Parts::Write(textScale, Plain(value));
  if (!controlRectTransform || ignoreScaleChange) return;
  const float scale = value / 100;
  controlRectTransform->SetLocalScale({scale, scale, scale});
  // A control near the edge can grow beyond it, so the box is measured after the new scale is set
  // and the control is pushed back.
  controlRectTransform->SetPosition(controlRectTransform->position() +
                                    RestrictBounds(WorldBox(*controlRectTransform), hotAreaBounds));
}

void TouchInputCustomize::OnAlphaChanged(float value) {
  Parts::Write(textAlpha, Plain(value));
  // A control without a canvas group cannot fade; only the text changes then.
  const auto group = controlRectTransform ? controlRectTransform->GetComponent<CanvasGroup>() : nullptr;
  if (group) group->SetAlpha(value / 100);
}

void TouchInputCustomize::ChangeDeadZone(int axis, float value) {
  Parts::Write(axis == 0 ? textDeadZoneX : textDeadZoneY, Plain(value));
  const Ptr<RectTransform> indicator = ShownIndicator();
  // A hidden indicator is left alone, so the zone of a control that is not in view cannot be
  // changed by accident.
  if (!indicator || !indicator->gameObject().activeInHierarchy()) return;
  // The whole scale is read and written back, which keeps the other axis as it was.
  Vector3 zone = indicator->localScale();
  (axis == 0 ? zone.x : zone.y) = value / 100;
  indicator->SetLocalScale(zone);
}

void TouchInputCustomize::OnDirectionStyleChanged() {
  const auto looks = controlRectTransform ? TouchControls::StylesIn(*controlRectTransform) : nullptr;
  if (!looks || !IsDirection()) return;
  looks->SetStyleIndex(nodeDirectionToggleGroup->CurSelectionIndex());
  // The new style may show the other of stick and d-pad, whose zone differs, so the sliders are
  // filled again.
  ShowDeadZone();
}

void TouchInputCustomize::OnButtonStyleChanged() {
  if (skipButtonStyleChange) return;
  const int32_t wanted = nodeButtonToggleGroup->CurSelectionIndex();
  const auto owned = TruncToInt32(Moxa::Core::ConfigDataProxy::GetPlayerDataAs<double>("BaseActorCount"));
  const auto windows = UIManager::Instance();
  const auto texts = LocalizationManager::Instance();
  // Style 0 is free; the others need enough heroes. If the limit were 5, someone with 4 would get
  // the tip and the selection would go back to 0.
  if (owned < unlockButtonStyleParam && wanted > 0) {
    if (windows && texts) windows->ShowTips(texts->GetStringFormat("UnlockButtonStyleTips", {unlockButtonStyleParam}), 2);
    // Setting the selection back would otherwise call this handler again from within itself.
    skipButtonStyleChange = true;
    Select(nodeButtonToggleGroup, 0);
    skipButtonStyleChange = false;
    return;
  }
  if (const auto looks = controlRectTransform ? TouchControls::StylesIn(*controlRectTransform) : nullptr)
    looks->SetStyleIndex(wanted);
}

void TouchInputCustomize::OnDeadZoneTipsClick() {
  const auto windows = UIManager::Instance();
  const auto texts = LocalizationManager::Instance();
  if (windows && texts) windows->ShowDialogOk(texts->GetString("DeadZoneTips"), nullptr);
}

}  // namespace zarn
