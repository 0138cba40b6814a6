#pragma once

#include "app/ui/window/ui_window_base.h"
#include "host/script/js_injector.h"

namespace zarn {

// A window that is written as a script: the JsInjector beside it names the module.
class JsUIWindow : public Moxa::UI::UIWindowBase {
 public:
  // Filled by the scripts.
  Delegate<void()> JsSetupWindow, JsInitWindow, JsUninitWindow, JsOnEnable, JsOnDisable;
  Delegate<void(bool)> JsFocus;
  Delegate<void()> JsBackWindow;
  Delegate<void(float)> JsUpdateWindow, JsFixedUpdateWindow, JsLateUpdateWindow;
  Delegate<void()> JsDestroyWindow;
  UNSAVED Ptr<zarn::JsInjector> JsInjector;

  HIDDEN void OnSetup() override;
  void Focus(bool on) override;
  void Back() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override;

 protected:
  void OnInit() override;
  void OnUninit() override;
  void Update() override;

 private:
  void FixedUpdate() override;
  void LateUpdate() override;

  void SetupJsBinding();
  void Pass(const Delegate<void(float)>& callback) const;
};

}  // namespace zarn
