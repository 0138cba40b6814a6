#pragma once

#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/graphic.h"

namespace zarn::Moxa::UI {

// Makes the toggles of its direct children tabs: one is selected, and a click on that one leaves it so.
class UIToggleGroup : public Component {
 public:
  Event<> OnChange;
  List<WiredCall> wiredChange;

  void InitToggles();  // again after children have changed: then none is on
  void SetSelection(Ptr<Toggle> toggle, bool force);  // force: tells it also when that one is selected already
  void SetSelectionIndex(int32_t index, bool force) { SetSelection(Get(index), force); }
  PROPERTY int32_t Count() const { return m_toggles.Count(); }
  Ptr<Toggle> Get(int32_t index) const;  // null when there is none
  PROPERTY Ptr<Toggle> CurSelection() const { return m_curToggle; }
  PROPERTY int32_t CurSelectionIndex() const { return m_curToggle ? m_toggles.IndexOf(m_curToggle) : -1; }

  HIDDEN void Awake() override { InitToggles(); }
  HIDDEN void OnDestroy() override;

 private:
  void OnToggle(bool);
  void Forget();

  List<Ptr<Toggle>> m_toggles;
  Ptr<Toggle> m_curToggle;
  bool m_silent = false;
};

// Shows, hides and colours others by the state of the toggle beside it.
class UIToggleObjects : public Component {
 public:
  List<Ptr<GameObject>> m_activate, m_deactivate;
  Color m_activeColor{1, 1, 1, 1}, m_deactiveColor{1, 1, 1, 1};
  List<Ptr<Graphic>> coloredGraphics;

  NAMED("Toggle") void OnToggle(bool on);
  void ToggleSilent(bool on);
  void Sync();

  HIDDEN void Awake() override;
  HIDDEN void Start() override;
  HIDDEN void OnDestroy() override;

 private:
  Ptr<Toggle> m_toggle;
};

}  // namespace zarn::Moxa::UI
