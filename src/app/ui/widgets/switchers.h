#pragma once

#include <string>

#include "engine/ui/controls/button.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui/controls/toggle.h"

namespace zarn {
class Axis2DAction;
class ButtonAction;
class MeshText;
}

// Controls for settings, which work with a pointer, with fingers, and with keys and sticks alike.
namespace zarn::Moxa::UI {

// A dot for each page, one of them highlighted. Few pages need none.
class PageIndicator : public Component {
 public:
  Ptr<GameObject> m_normal;     // the template of the dots
  Ptr<GameObject> m_highlight;  // one of the children

  SAVED PROPERTY int32_t PageCount() const { return m_pageCount; }
  void SetPageCount(int32_t count);
  SAVED PROPERTY int32_t EnableMinCount() const { return m_enableMinCount; }
  void SetEnableMinCount(int32_t count);
  SAVED PROPERTY int32_t HighlightIndex() const { return m_highlightIndex; }
  void SetHighlightIndex(int32_t index);

 private:
  void Refresh();

  int32_t m_pageCount = 0, m_enableMinCount = 3, m_highlightIndex = 0;
};

// What Switcher and StepSelector have in common: two buttons, and moves along an axis.
class SwitchControl : public Selectable {
 public:
  enum class SwitchAxis : int32_t { Horizontal = 0, Vertical = 1 };

  SwitchAxis m_axis = SwitchAxis::Horizontal;
  Ptr<MeshText> m_text;
  Ptr<Button> m_previous, m_next;
  Ptr<PageIndicator> m_indicator;  // may be missing
  Event<int32_t> onValueChanged;
  PROPERTY SwitchAxis Axis() const { return m_axis; }
  void SetAxis(SwitchAxis axis) { m_axis = axis; }

  virtual void Switch(int32_t offset) = 0;

  HIDDEN void Start() override;
  HIDDEN void OnMove(MoveEvent& event) override;

 protected:
  void DoStateTransition(State state, bool instant) override;
  virtual void Refresh() = 0;
  void ShowPages(const std::string& text, int32_t count, int32_t index);
  void PlaySwitchSound() const;

 private:
  void OnPrevious() { Press(-1); }
  void OnNext() { Press(1); }
  void Press(int32_t offset);
};

// One of several texts.
class Switcher : public SwitchControl {
 public:
  SAVED PROPERTY const List<std::string>& Options() const { return m_options; }
  void SetOptions(List<std::string> options);
  SAVED PROPERTY int32_t Value() const { return m_value; }  // templates read it after the options
  void SetValue(int32_t value) { Set(value, true); }
  PROPERTY int32_t ValueNoSeedCallBack() const { return m_value; }
  void SetValueNoSeedCallBack(int32_t value) { Set(value, false); }
  void AddOptions(const List<std::string>& options);
  void ClearOptions();

  void Switch(int32_t offset) override;  // around the ends
  HIDDEN void Start() override;

 protected:
  void Refresh() override;

 private:
  void Set(int32_t value, bool notify);

  int32_t m_value = 0;
  List<std::string> m_options;
};

// A whole number between two others, in steps.
class StepSelector : public SwitchControl {
 public:
  int32_t m_step = 1, m_maxValue = 0, m_minValue = 0;
  UNSAVED Delegate<bool()> Condition;  // without it, or when it agrees, the value can change
  bool isLoop = false;                 // goes on at the other end
  SAVED PROPERTY int32_t curValue() const { return m_curValue; }
  void SetcurValue(int32_t value) { Set(value, true); }
  PROPERTY int32_t Step() const { return m_step; }
  PROPERTY int32_t maxValue() const { return m_maxValue; }
  PROPERTY int32_t minValue() const { return m_minValue; }

  void SetData(int32_t step, int32_t min, int32_t max);
  void ClearData();
  NAMED("SetCurValue") void SetCurValue(int32_t value) { m_curValue = value; }  // tells and shows nobody
  void AddListener(Delegate<bool()> condition) { Condition = std::move(condition); }

  void Switch(int32_t offset) override;
  HIDDEN void OnDisable() override;

 protected:
  void Refresh() override;

 private:
  void Set(int32_t value, bool notify);

  int32_t m_curValue = 0;
};

// Hands the moves that it gets to a slider.
class SliderSwitcher : public Selectable {
 public:
  Ptr<Slider> m_slider;

  HIDDEN void OnMove(MoveEvent& event) override;
  virtual void MoveSlider(MoveEvent& event);
};

// Moves a slider with a stick, between a submit and the next one or a cancel.
class SliderSwitcherMobile : public Selectable, public ISubmitHandler {
 public:
  Ptr<Slider> m_slider;
  Ptr<ButtonAction> m_cancelAction;
  Ptr<Axis2DAction> m_axisAction;
  Ptr<GameObject> m_selectFrame;
  float firstSlideInterval = 0.5f, slideInterval = 0.1f;  // seconds between the moves of a held stick

  PROPERTY bool Activate() const { return activate; }
  void SetActivate(bool active);

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDestroy() override;
  HIDDEN void OnSubmit(UIEvent& event) override;

 private:
  void Update() override;
  void Cancel() { SetActivate(false); }
  void OnAxis(Vector2 value);
  void MoveSlider(float value);

  bool activate = false, isSliding = false, isFirstSlide = true;
  float prevMoveVal = 0, elapseTime = 0;
};

// Keys and sticks switch to the next toggle of a group.
class ToggleGroupSwitcher : public Selectable {
 public:
  enum class Axis : int32_t { Horizontal = 0, Vertical = 1 };

  Axis m_toggleAxis = Axis::Horizontal;
  bool m_reverse = false;
  Ptr<ToggleGroup> m_toggleGroupRoot;

  HIDDEN void OnMove(MoveEvent& event) override;
};

// An event for each way in which a toggle changes.
class ToggleChangeHandler : public Component {
 public:
  Ptr<Toggle> UIToggle;  // by default the one beside it
  Event<> OnSelectEvent, OnDeselectEvent;
  Event<bool> OnSelectionChanged;
  List<WiredCall> wiredSelect, wiredDeselect, wiredSelectionChanged;

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void OnChanged(bool on);
};

}  // namespace zarn::Moxa::UI
