/*
 * Declares a control whose click reaches both wired calls and listeners in code, whether it comes
 * from a pointer or a submit.
 */
#pragma once

#include "engine/ui/controls/selectable.h"
#include "engine/ui/controls/wired_call.h"

namespace zarn {

class Button : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  Event<> onClick;
  List<WiredCall> wiredClick;

  HIDDEN void OnPointerClick(PointerEvent& event) override;
  HIDDEN void OnSubmit(UIEvent& event) override;

 private:
  void Click();
};

}  // namespace zarn
