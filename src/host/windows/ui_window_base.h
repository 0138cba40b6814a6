#pragma once

#include <string>

#include "framework/core/delegated_behaviour.h"

namespace zarn {

// A window of the interface. Whoever manages windows sets it up once, and shows and closes it.
class UIWindowBase : public Moxa::Core::DelegatedBehaviour {
 public:
  PROPERTY bool Inited() const { return isInited; }  // shown, and not closed since

  void Setup() { OnSetup(); }
  void Init();
  void Uninit();

  virtual void OnSetup() {}
  virtual void OnInit() {}
  virtual void OnUninit() {}
  virtual void Focus(bool) {}
  virtual void Back() {}

 private:
  bool isInited = false;
};

}  // namespace zarn
