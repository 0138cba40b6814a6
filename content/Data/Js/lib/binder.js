// Connects a script's object with its native component: each method that has the name of a callback is
// called with it. The component stands in `component`.

const behaviourCallbacks = {
  JsAwake: 'awake', JsStart: 'start', JsUpdate: 'update', JsLateUpdate: 'lateUpdate', JsFixedUpdate: 'fixedUpdate',
  JsOnEnable: 'onEnable', JsOnDisable: 'onDisable', JsOnDestroy: 'onDestroy',
};

const windowCallbacks = {
  JsSetupWindow: 'setup', JsInitWindow: 'open', JsUninitWindow: 'close', JsFocus: 'focus', JsBackWindow: 'back',
  JsUpdateWindow: 'update', JsFixedUpdateWindow: 'fixedUpdate', JsLateUpdateWindow: 'lateUpdate',
  JsOnEnable: 'onEnable', JsOnDisable: 'onDisable', JsDestroyWindow: 'onDestroy',
};

const binder = callbacks => (script, component) => {
  if (!script) return;
  script.component = component;
  for (const [field, method] of Object.entries(callbacks)) {
    if (typeof script[method] === 'function') component[field] = (...args) => script[method](...args);
  }
};

module.exports = {bindBehaviour: binder(behaviourCallbacks), bindWindow: binder(windowCallbacks)};
