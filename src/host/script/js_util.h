#pragma once

#include <string>
#include <vector>

#include "engine/core/type.h"
#include "engine/scene/game_object.h"
#include "host/script/js_injector.h"

namespace zarn::Js {

// Small helpers for scripts.
struct JsUtil {
  static Bytes ToArrayBuffer(Bytes bytes) { return bytes; }
  static Bytes ToBytes(Bytes buffer) { return buffer; }
  // Converts a script's array once, for calls that are made often.
  static std::vector<std::string> ToStringArray(std::vector<std::string> array) { return array; }
  static std::vector<int32_t> ToIntArray(std::vector<int32_t> array) { return array; }
  static std::vector<float> ToFloatArray(std::vector<float> array) { return array; }
  static std::vector<int64_t> ToLongArray(std::vector<int64_t> array) { return array; }

  static bool IsNull(const Any& value);  // true also for an object that was destroyed
  static Ptr<Component> GetComponent(Ptr<Component> component, const Type* type);
  static Ptr<Component> GetComponent(Ptr<GameObject> object, const Type* type);
  static AnyList GetDictionaryKeys(const Any& map);
  static void TriggerGC();
  // For developers: the modules whose sources lie below "Zarn_TS/src", by the names that `require` takes.
  static std::vector<std::string> Cadidates();

  // Protobuf messages as JSON texts, in which every field stands. ArgumentError for a type that doesn't exist.
  static std::string DecodeMessage(const std::string& typeName, const Bytes& data);
  static Bytes EncodeMessage(const std::string& typeName, const std::string& json);

  // Gives an object a script: on return it is bound and awake.
  static void AddJsBehaviourWithScript(Ptr<GameObject> object, const std::string& path);
};

struct JsExtension {
  EXTENSION static bool IsValid(Ptr<JsInjector> injector);
};

}  // namespace zarn::Js
