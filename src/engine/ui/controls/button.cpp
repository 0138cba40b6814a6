/*
 * Turns left clicks and submits into one click, raised only while CanWork allows it.
 */
#include "engine/ui/controls/button.h"

namespace zarn {

void Button::OnPointerClick(PointerEvent& event) {
  if (event.button == PointerButton::Left) Click();
}
void Button::OnSubmit(UIEvent&) { Click(); }

void Button::Click() {
  if (CanWork()) RaiseWired(wiredClick, onClick);
}

}  // namespace zarn
