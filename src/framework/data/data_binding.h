#pragma once

#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/converters.h"
#include "engine/scene/component.h"

// The way to the scripts' data. The scripts put their own functions into the hooks when they start.
namespace zarn::Moxa::Core {

struct ConfigDataProxy {
  static inline Delegate<Any(std::string key)> GetGameData;
  static inline Delegate<void(std::string key, Any value)> SetGameData;
  static inline Delegate<Any(std::string key)> GetPlayerData;
  static inline Delegate<void(std::string key, Any value)> SetPlayerData;

  // Numbers of scripts are doubles. What has another type reads as the type's empty value.
  template <class T> static T GetGameDataAs(const std::string& key) { return As<T>(GetGameData(key)); }
  template <class T> static T GetPlayerDataAs(const std::string& key) { return As<T>(GetPlayerData(key)); }

 private:
  template <class T> static T As(const Any& value) {
    return ToAny(T()).GetKind() == value.GetKind() ? FromAny<T>(value) : T();
  }
};

using ValueCallback = Delegate<void(Any value)>;

// Null when the value is no object of this type.
template <class T> Ptr<T> ObjectIn(const Any& value) {
  return value.GetKind() == Any::Kind::Object ? Cast<T>(value.ToObject()) : nullptr;
}

struct DataBinding {
  static Delegate<Any(std::string path)> GetData;
  static Delegate<void(std::string path, Any value)> SetData;
  static Delegate<int32_t(std::string key, ValueCallback callback, bool autoTrigger)> Bind;
  static Delegate<void(int32_t bindingKey)> Unbind;
  static Delegate<void(std::string key)> TriggerData;
  static Delegate<int32_t(std::string key, AnyFunction callback)> RegisterEvent;
  static Delegate<void(std::string key, AnyList values)> TriggerEvent;
  static Delegate<void(int32_t bindingKey)> UnregisterEvent;

  template <class T> static Ptr<T> GetDataAs(const std::string& path) { return ObjectIn<T>(GetData(path)); }

  HIDDEN static void ResetHooks();  // until scripts fill them again, each throws NotImplementedError
};

// What a component binds to script data through. Volatile bindings end when it is disabled, all others
// when it is destroyed. Keys from 1 on name a binding.
class IDataBindingProxy : public Object {
 public:
  virtual int32_t Bind(const std::string& key, ValueCallback callback, bool autoTrigger = true) = 0;
  virtual int32_t BindVolatile(const std::string& key, ValueCallback callback, bool autoTrigger = true) = 0;
  virtual void Unbind(int32_t bindingKey) = 0;
  virtual int32_t RegisterEvent(const std::string& key, AnyFunction callback) = 0;
  virtual int32_t RegisterEventVolatile(const std::string& key, AnyFunction callback) = 0;
  virtual void UnregisterEvent(int32_t bindingKey) = 0;
  virtual void ClearDataBinding() = 0;
  virtual void ClearDataBindingVolatile() = 0;
  virtual void Dispose() = 0;
};

class DataBindingBehaviour;

// A binding made through the hooks.
struct DBContext {
  int32_t bindingKey = 0;
  explicit operator int32_t() const { return bindingKey; }
  void Release() const { DataBinding::Unbind(bindingKey); }
  bool operator==(const DBContext&) const = default;
};

// A binding of a component.
struct DBPContext {
  int32_t bindingKey = 0;
  Ptr<DataBindingBehaviour> databindingBehaviour;
  void Release();
};

class DataBindingBehaviour : public Component {
 public:
  // Made when it is first needed; null once the component was destroyed.
  PROPERTY Ptr<IDataBindingProxy> DBProxy();

  Any GetData(const std::string& key) const { return DataBinding::GetData(key); }
  template <class T> T GetData(const std::string& key) const { return FromAny<T>(GetData(key)); }  // or ConversionError
  void SetData(const std::string& key, Any value) const { DataBinding::SetData(key, std::move(value)); }
  void TriggerData(const std::string& key) const { DataBinding::TriggerData(key); }
  void TriggerEvent(const std::string& key, AnyList values) const { DataBinding::TriggerEvent(key, std::move(values)); }

  DBPContext Bind(const std::string& key, ValueCallback callback, bool autoTrigger = true);
  DBPContext BindVolatile(const std::string& key, ValueCallback callback, bool autoTrigger = true);
  // What is no such object arrives as null.
  template <class T> DBPContext BindAs(const std::string& path, Delegate<void(Ptr<T>)> callback, bool autoTrigger = true) {
    return Bind(
        path, [callback](Any value) { callback(ObjectIn<T>(value)); }, autoTrigger);
  }
  template <class T>
  DBPContext BindAsVolatile(const std::string& path, Delegate<void(Ptr<T>)> callback, bool autoTrigger = true) {
    return BindVolatile(
        path, [callback](Any value) { callback(ObjectIn<T>(value)); }, autoTrigger);
  }
  DBPContext RegisterEvent(const std::string& key, AnyFunction callback);
  DBPContext RegisterEventVolatile(const std::string& key, AnyFunction callback);
  void ClearDataBinding();
  void ClearDataBindingVolatile();

  HIDDEN void OnDisable() override { ClearDataBindingVolatile(); }
  HIDDEN void OnDestroy() override;

 protected:
  virtual Ref<IDataBindingProxy> CreateDataBindingProxy() = 0;

 private:
  friend struct DBPContext;
  DBPContext MakeContext(int32_t bindingKey);
  void Remove(const DBPContext& context);

  Ref<IDataBindingProxy> m_dbProxy;
  bool m_dbProxyDisposed = false;
};

// One whose proxy is of a known type.
template <class TDBP> class DataBindingBehaviourOf : public DataBindingBehaviour {
 public:
  Ptr<TDBP> DBProxy() { return Cast<TDBP>(DataBindingBehaviour::DBProxy()); }
};

}  // namespace zarn::Moxa::Core
