/*
 * Wraps the window hooks: isInited follows OnInit, and focus goes before OnUninit.
 */
#include "host/windows/ui_window_base.h"

namespace zarn {

void UIWindowBase::Init() {
  OnInit();
  isInited = true;
}

void UIWindowBase::Uninit() {
  Focus(false);
  OnUninit();
  isInited = false;
}

}  // namespace zarn
