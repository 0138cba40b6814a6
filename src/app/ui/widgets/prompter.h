#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/ui/controls/selectable.h"

namespace zarn::Moxa::UI {

// Explains something while it is pointed at or selected; on touch screens, when it is tapped. The scripts show the
// explanation: they are told its kind and its content.
class Prompter : public Selectable, public ISubmitHandler {
 public:
  Event<> onEnter, onExit;
  PROPERTY static Ptr<Prompter> Curprompter() { return s_curPrompter; }  // whose explanation is open

  void InitPrompter(int32_t type, const std::string& json);
  void ClearPrompter();
  void ManuallyShowPrompt();
  void ManuallyClose();
  bool getMessage() const { return true; }

  HIDDEN void OnSubmit(UIEvent& event) override;

 private:
  std::string m_json;
  int32_t m_type = 0;

  static inline Ptr<Prompter> s_curPrompter;
};

}  // namespace zarn::Moxa::UI
