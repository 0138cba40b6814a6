#pragma once

#include "engine/ui/controls/selectable.h"
#include "engine/ui/controls/wired_call.h"

namespace zarn {

class ToggleGroup;

// A switch that stays on or off.
class Toggle : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  // Writing another value raises the event before the call returns.
  SAVED PROPERTY bool isOn() const { return isSetOn; }
  void SetIsOn(bool on) { Set(on, true); }
  void SetIsOnWithoutNotify(bool on) { Set(on, false); }

  SAVED PROPERTY Ptr<ToggleGroup> group() const { return ownGroup; }
  void SetGroup(Ptr<ToggleGroup> group);

  Ptr<CanvasItem> graphic;  // seen while it is on
  Event<bool> onValueChanged;
  List<WiredCall> wiredValueChanged;

  HIDDEN void OnPointerClick(PointerEvent& event) override;
  HIDDEN void OnSubmit(UIEvent& event) override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Set(bool on, bool notify);
  void Flip();
  void ShowGraphic(bool instant);

  bool isSetOn = false;
  Ptr<ToggleGroup> ownGroup;
};

// Of the enabled toggles that belong to it, at most one is on.
class ToggleGroup : public Component {
 public:
  bool allowSwitchOff = false;  // clicking the one that is on switches it off

  PROPERTY List<Ptr<Toggle>> toggles() const;
  PROPERTY Ptr<Toggle> activeToggle() const;
  PROPERTY bool anyTogglesOn() const { return static_cast<bool>(activeToggle()); }
  void SetAllTogglesOff(bool sendCallback = true);

  HIDDEN void Add(Toggle& toggle);
  HIDDEN void Remove(Toggle& toggle);
  HIDDEN bool MayGoOff(const Toggle& toggle) const;
  HIDDEN void SwitchOthersOff(const Toggle& toggle, bool notify);

 private:
  List<Ptr<Toggle>> members;  // in the order in which they were enabled
};

}  // namespace zarn
