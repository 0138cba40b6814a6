/*
 * Forwards the component's callbacks to delegates that scripts fill. Awake binds first, so that
 * the scripts can set JsAwake before it is invoked.
 */
#include "host/script/js_behaviour.h"

#include "framework/time/clocks.h"
#include "host/script/js_manager.h"
#include "host/script/safe_invoke.h"

namespace zarn {

using Moxa::GameTime;

void JsBehaviour::Awake() {
  BindJsObject();
  // The injector's OnDestroy now leaves the script object in its holder, even if the injector is
  // destroyed before this component.
  m_injector->hasDestroyer = true;
  SafeInvoke(JsAwake);
}

void JsBehaviour::BindJsObject() {
  if (Bind) return;
  DoValidate();
  m_injector->InitBindingObject();
  // Set before BindingObject is asked for below: without a script object that calls this method
  // again, and the two would recurse without end.
  Bind = true;
  if (const auto scripts = JsManager::Instance()) {
    SafeInvoke(scripts->Bridge()->BindJsBehaviour, m_injector->BindingObject(), this);
  }
}

void JsBehaviour::DoValidate() {
  if (!m_injector) m_injector = GetComponent<JsInjector>();
}

void JsBehaviour::OnEnable() { SafeInvoke(JsOnEnable); }
void JsBehaviour::Start() { SafeInvoke(JsStart); }
void JsBehaviour::OnDisable() { SafeInvoke(JsOnDisable); }
void JsBehaviour::FixedUpdate() { SafeInvoke(JsFixedUpdate, GameTime::fixedDeltaTime()); }
void JsBehaviour::Update() { SafeInvoke(JsUpdate, GameTime::deltaTime()); }
void JsBehaviour::LateUpdate() { SafeInvoke(JsLateUpdate, GameTime::deltaTime()); }

void JsBehaviour::OnDestroy() {
  DelegatedBehaviour::OnDestroy();
  const Ptr<JsManager> manager = JsManager::Instance();
  // JsOnDestroy leads into script code, so it needs an environment that is still alive.
  if (manager && manager->Env() && manager->Env()->IsAlive()) SafeInvoke(JsOnDestroy);
}

}  // namespace zarn
