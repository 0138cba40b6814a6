/*
 * Makes script objects from module paths and counts those held, in total and by component name.
 * The injector gets its object from the bridge and stores it in its holder, whose Destroy takes it
 * out of the counts again.
 */
#include "host/script/js_injector.h"

#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "host/script/js_behaviour.h"
#include "host/script/js_manager.h"

namespace zarn {

void JSObjHolder::SetJsObject(Ref<ScriptObject> object, const std::string& name) {
  ++TotalJsInjectorCount;
  m_name = name;
  Jsobj = std::move(object);
  isSetObj = true;
  ++JsObjNameMap[m_name];
}

void JSObjHolder::Destroy() {
  // Unload, OnDestroy and the destructor can all come here; the flag keeps the total from falling
  // twice for one object.
  if (!isSetObj) return;
  int32_t* count = JsObjNameMap.Find(m_name);
  // An object made before the last CountAnew is not in the new counts: if it was made at 50 and
  // counting restarted at 100, they stay unchanged.
  if (Jsobj && count != nullptr && Jsobj->CreationTime() >= countedSince) --*count;
  --TotalJsInjectorCount;
  Jsobj = nullptr;
  isSetObj = false;
}

void JsInjector::InitBindingObject() {
  if (jsObjHolder->Jsobj || m_jsPath.empty()) return;
  try {
    const Ref<ScriptObject> object = JsManager::Instance()->Bridge()->CreateInstance(m_jsPath);
    // Caught and logged below like any other failure; the holder stays empty, so a later call
    // tries again.
    if (!object) throw NullReferenceError("The module makes no object.");
    jsObjHolder->SetJsObject(object, name());
  } catch (const std::exception& error) {
    Moxa::Debug::LogTool::LogError("Js", Format("Injector Init Error with path {0}: \n {1}", m_jsPath, error.what()));
  }
}

void JsInjector::UpdateScript(const std::string& path) {
  m_jsPath = path;
  InitBindingObject();
}

Ref<ScriptObject> JsInjector::BindingObject() {
  if (!jsObjHolder->Jsobj) {
    if (const Ptr<JsBehaviour> behaviour = GetComponent<JsBehaviour>()) behaviour->BindJsObject();
  }
  return jsObjHolder->Jsobj;
}

void JsInjector::OnDestroy() {
  DelegatedBehaviour::OnDestroy();
  if (!hasDestroyer) jsObjHolder->Destroy();
}

}  // namespace zarn
