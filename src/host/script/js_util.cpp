/*
 * Static helpers for scripts, from null tests to attaching a script to an object. They keep no
 * state of their own; garbage collection reaches the environment through JsManager and does
 * nothing without one, while message conversion throws when it gets no message.
 */
#include "host/script/js_util.h"

#include <filesystem>

#include "config/messages.h"
#include "engine/core/text.h"
#include "host/script/js_behaviour.h"
#include "host/script/js_manager.h"

namespace zarn::Js {

bool JsUtil::IsNull(const Any& value) {
  // A value of kind Object can still hold a null pointer, so the kind alone doesn't decide.
  return value.IsNone() || (value.GetKind() == Any::Kind::Object && value.ToObject() == nullptr);
}

Ptr<Component> JsUtil::GetComponent(Ptr<Component> component, const Type* type) { return component->GetComponent(type); }
Ptr<Component> JsUtil::GetComponent(Ptr<GameObject> object, const Type* type) { return object->GetComponent(type); }

AnyList JsUtil::GetDictionaryKeys(const Any& map) {
  AnyList keys;
  // A map arrives as a list of entries that begin with their key: [[a, 1], [b, 2]] gives [a, b].
  for (const Any& entry : map.ToList()) keys.push_back(entry.ToList().at(0));
  return keys;
}

void JsUtil::TriggerGC() {
  const auto manager = JsManager::Instance();
  const Ref<ScriptEnv> env = manager ? manager->Env() : nullptr;
  if (!env) return;
  env->Collect();  // what this frees may hold the last references to other script objects
  env->Collect();
}

std::vector<std::string> JsUtil::Cadidates() {
  const std::filesystem::path folder = "Zarn_TS/src";
  std::vector<std::string> modules;
  std::error_code missing;
  // Passing the error code makes a missing folder give an empty list instead of an exception.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
    const std::filesystem::path file = entry.path().lexically_relative(folder);
    // The stem drops only the last extension: "menu.d.ts" leaves "menu.d", whose own extension
    // ".d" marks a declaration.
    const bool isDeclaration = file.stem().extension() == ".d";
    // "Zarn_TS/src/ui/menu.ts" is listed as "ui/menu", with forward slashes on each platform.
    if (file.extension() == ".ts" && !isDeclaration) modules.push_back((file.parent_path() / file.stem()).generic_string());
  }
  return modules;
}

std::string JsUtil::DecodeMessage(const std::string& typeName, const Bytes& data) {
  const auto message = ProtoExtension::FromData(typeName, AsText(data));
  if (!message) throw ArgumentError("There is no readable message " + typeName);
  return ProtoExtension::ToJson(*message);
}

Bytes JsUtil::EncodeMessage(const std::string& typeName, const std::string& json) {
  const auto message = ProtoExtension::FromJson(typeName, json);
  if (!message) throw ArgumentError("There is no writable message " + typeName);
  const std::string data = ProtoExtension::ByteString(*message);
  return Bytes(data.begin(), data.end());
}

void JsUtil::AddJsBehaviourWithScript(Ptr<GameObject> object, const std::string& path) {
  // The injector comes first, with its path: the behaviour binds the script object when it awakes,
  // so that object should exist by then.
  object->GetOrAddComponent<JsInjector>()->UpdateScript(path);
  object->GetOrAddComponent<JsBehaviour>();
}

// Asking for BindingObject can bind the behaviour, so this test may itself create the script
// object.
bool JsExtension::IsValid(Ptr<JsInjector> injector) { return injector && ScriptObject::IsValid(injector->BindingObject()); }

}  // namespace zarn::Js
