#pragma once

#include <string>

#include "engine/script/script_object.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

// Holds the script object of one component, and counts them.
class JSObjHolder : public Object {
 public:
  ~JSObjHolder() override { Destroy(); }

  static inline int32_t TotalJsInjectorCount = 0;
  static void InitJsInjectorCount() { TotalJsInjectorCount = 0; }

  HIDDEN void SetJsObject(Ref<ScriptObject> object, const std::string& name);
  void Destroy();
  Ref<ScriptObject> Jsobj;

 private:
  bool isSetObj = false;
  std::string m_name;
};

// Names a script module, and holds the object that the scripts make of it for this component's object.
class JsInjector : public Moxa::Core::DelegatedBehaviour {
 public:
  std::string m_jsPath;
  Ref<JSObjHolder> jsObjHolder = MakeRef<JSObjHolder>();
  bool hasDestroyer = false;  // someone else ends the script object

  PROPERTY const std::string& JsPath() const { return m_jsPath; }
  // The script object, which its behaviour binds first; null when there is none.
  PROPERTY Ref<ScriptObject> BindingObject();

  void InitBindingObject();
  void UpdateScript(const std::string& path);  // has no effect while there is a script object
  void Unload() { jsObjHolder->Destroy(); }
  void CleanUp() {}

  HIDDEN void Awake() override { InitBindingObject(); }
  HIDDEN void OnDestroy() override;
};

}  // namespace zarn
