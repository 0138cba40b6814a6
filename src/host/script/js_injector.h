#pragma once

#include <string>

#include "engine/core/ordered_map.h"
#include "engine/script/script_object.h"
#include "framework/core/delegated_behaviour.h"

namespace zarn {

// Holds the script object of one component, and counts them.
class JSObjHolder : public Object {
 public:
  ~JSObjHolder() override { Destroy(); }

  static inline int32_t TotalJsInjectorCount = 0;
  static void InitJsInjectorCount() { TotalJsInjectorCount = 0; }
  // How many script objects each component's name has. A new count leaves out those that were made before.
  HIDDEN static inline OrderedMap<std::string, int32_t> JsObjNameMap;
  HIDDEN static void CountAnew(int64_t now) { JsObjNameMap.clear(), countedSince = now; }

  HIDDEN void SetJsObject(Ref<ScriptObject> object, const std::string& name);
  void Destroy();
  Ref<ScriptObject> Jsobj;

 private:
  static inline int64_t countedSince = 0;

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
