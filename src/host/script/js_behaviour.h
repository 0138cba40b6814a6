#pragma once

#include "host/script/js_injector.h"

namespace zarn {

// Passes the callbacks of its object on to the script object of the JsInjector beside it.
class JsBehaviour : public Moxa::Core::DelegatedBehaviour {
 public:
  // Filled by the scripts.
  Delegate<void()> JsAwake, JsStart;
  Delegate<void(float)> JsLateUpdate, JsFixedUpdate;
  Delegate<void()> JsOnEnable;
  Delegate<void(float)> JsUpdate;
  Delegate<void()> JsOnDisable, JsOnDestroy;

  Ptr<JsInjector> m_injector;
  bool Bind = false;

  PROPERTY Ptr<JsInjector> Injector() const { return m_injector; }
  void BindJsObject();  // once
  void DoValidate();

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void Start() override;
  HIDDEN void OnDisable() override;
  HIDDEN void OnDestroy() override;

 private:
  void FixedUpdate() override;
  void Update() override;
  void LateUpdate() override;
};

namespace Js {

class JsStatusBar : public JsBehaviour {};

}  // namespace Js
}  // namespace zarn
