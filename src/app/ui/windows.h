#pragma once

#include <string>
#include <vector>

#include "engine/core/task.h"
#include "app/ui/window/ui_window_base.h"

namespace zarn {

using Moxa::UI::UIWindowBase;

// The windows that are open, the topmost last. Each is a template "UI/<name>" with a canvas of its own, and
// ends with the scene that it was opened in.
class Windows {
 public:
  static Ptr<UIWindowBase> Open(const std::string& name);  // the one that is open, or null when there is no such window
  HIDDEN static Task<> OpenAsync(std::string name);
  static void Close(const std::string& name);
  static void Back();  // as the key of that name: told to the topmost window
  PROPERTY static Ptr<UIWindowBase> Top();

 private:
  static Ptr<UIWindowBase> Find(const std::string& name);
  static Ptr<UIWindowBase> Show(const std::string& name, Ptr<GameObject> made);
  static void FocusTop();
  static void ForgetEnded();

  static inline std::vector<Ptr<UIWindowBase>> open;
};

}  // namespace zarn
