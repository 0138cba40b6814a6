#pragma once

#include "host/script/js_injector.h"
#include "host/windows/ui_window_base.h"

namespace zarn {

// A window that is written as a script: the JsInjector beside it names the module.
class JsUIWindow : public UIWindowBase {
 public:
  // Filled by the scripts.
  Delegate<void()> JsSetupWindow, JsInitWindow, JsUninitWindow, JsOnEnable, JsOnDisable;
  Delegate<void(bool)> JsFocus;
  Delegate<void()> JsBackWindow;
  Delegate<void(float)> JsUpdateWindow, JsFixedUpdateWindow, JsLateUpdateWindow;
  Delegate<void()> JsDestroyWindow;
  UNSAVED Ptr<zarn::JsInjector> JsInjector;

  HIDDEN void OnSetup() override;
  HIDDEN void OnInit() override;
  HIDDEN void OnUninit() override;
  void Focus(bool on) override;
  void Back() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override;

 private:
  void FixedUpdate() override;
  void Update() override;
  void LateUpdate() override;

  void SetupJsBinding();
  void Pass(const Delegate<void(float)>& callback) const;
};

}  // namespace zarn
