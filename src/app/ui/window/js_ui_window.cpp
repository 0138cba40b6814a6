/*
 * Forwards the life of a window to delegates that a script fills. OnSetup binds the script first,
 * and the other events then call whatever it has set. The frame callbacks wait until the window is
 * inited.
 */
#include "app/ui/window/js_ui_window.h"

#include "engine/core/frame_time.h"
#include "host/script/js_manager.h"
#include "host/script/js_util.h"
#include "host/script/safe_invoke.h"

namespace zarn {

using Moxa::UI::UIWindowBase;

void JsUIWindow::OnSetup() {
  UIWindowBase::OnSetup();
  // Has to come before JsSetupWindow is invoked, because the binding is what gives the scripts
  // this window to fill.
  SetupJsBinding();
  SafeInvoke(JsSetupWindow);
}

void JsUIWindow::SetupJsBinding() {
  JsInjector = GetComponent<zarn::JsInjector>();
  if (!JsInjector) return;
  JsInjector->InitBindingObject();
  JsInjector->hasDestroyer = true;
  if (const auto scripts = JsManager::Instance()) {
    SafeInvoke(scripts->Bridge()->BindJsUIWindow, JsInjector->BindingObject(), this);
  }
}

void JsUIWindow::OnInit() { SafeInvoke(JsInitWindow); }
void JsUIWindow::OnUninit() { SafeInvoke(JsUninitWindow); }
void JsUIWindow::Focus(bool on) { SafeInvoke(JsFocus, on); }  // the scripts choose the music too
void JsUIWindow::Back() { SafeInvoke(JsBackWindow); }
void JsUIWindow::OnEnable() { SafeInvoke(JsOnEnable); }
void JsUIWindow::OnDisable() { SafeInvoke(JsOnDisable); }

void JsUIWindow::FixedUpdate() { Pass(JsFixedUpdateWindow); }
void JsUIWindow::Update() { Pass(JsUpdateWindow); }
void JsUIWindow::LateUpdate() { Pass(JsLateUpdateWindow); }

// A fixed step too tells the length of the frame.
void JsUIWindow::Pass(const Delegate<void(float)>& callback) const {
  if (Inited()) SafeInvoke(callback, FrameTime::frameDeltaTime);
}

void JsUIWindow::OnDestroy() {
  if (Js::JsExtension::IsValid(JsInjector)) {
    // The script hears of the end while its object still exists; the holder is destroyed only
    // after that. If the injector is no longer valid, both are left out.
    SafeInvoke(JsDestroyWindow);
    JsInjector->jsObjHolder->Destroy();
    JsInjector = nullptr;
  }
  UIWindowBase::OnDestroy();
}

}  // namespace zarn
