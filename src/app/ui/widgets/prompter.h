#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/ui/controls/selectable.h"

namespace zarn::Moxa::UI {

// Explains something while it is pointed at or selected; on touch screens, when it is tapped. The scripts show the
// explanation: they are told its kind and its content.
class Prompter : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  Event<> onEnter, onExit;
  PROPERTY static Ptr<Prompter> Curprompter() { return s_curPrompter; }  // whose explanation is open

  void InitPrompter(int32_t type, const std::string& json);
  void InitText(const std::string& name, const std::string& desc);  // a plain text with a heading
  void ClearPrompter();
  void ManuallyShowPrompt();
  void ManuallyClose();
  bool getMessage() const { return true; }

  HIDDEN void OnPointerEnter(PointerEvent& event) override;
  HIDDEN void OnPointerExit(PointerEvent& event) override;
  HIDDEN void OnPointerClick(PointerEvent&) override { Click(); }
  HIDDEN void OnSubmit(UIEvent&) override { Click(); }
  HIDDEN void OnSelect(UIEvent& event) override;
  HIDDEN void OnDeselect(UIEvent& event) override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  void Show();
  void Close();
  void CloseForGood();
  void Click() const;
  void Open(bool manually);

  std::string m_json;
  int32_t m_type = 0;
  bool m_isShow = false, m_manuallyShow = false;

  static inline Ptr<Prompter> s_curPrompter;
};

// Closes explanations that have been open for five seconds.
class AutoClosePrompter : public Component {
 public:
  void OnPrompterOpen();
  void OnPrompterClose();
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  Ref<RunningRoutine> Timer;
};

}  // namespace zarn::Moxa::UI
