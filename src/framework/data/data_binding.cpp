/*
 * Stores the hooks to the scripts' data and ties a component's bindings to its lifetime. The bind
 * and register methods get the proxy from DBProxy, which makes it on first use, and pack the key
 * it returns into a DBPContext. Its Release leads through Remove back to the proxy, and OnDestroy
 * clears and disposes the proxy.
 */
#include "framework/data/data_binding.h"

#include "engine/core/log.h"
#include "framework/core/missing_hook.h"

namespace zarn::Moxa::Core {

namespace {

constexpr const char* missing = "The scripts have not installed their data hooks.";

[[maybe_unused]] const bool areHooksSet = (DataBinding::ResetHooks(), true);

}  // namespace

decltype(DataBinding::GetData) DataBinding::GetData;
decltype(DataBinding::SetData) DataBinding::SetData;
decltype(DataBinding::Bind) DataBinding::Bind;
decltype(DataBinding::Unbind) DataBinding::Unbind;
decltype(DataBinding::TriggerData) DataBinding::TriggerData;
decltype(DataBinding::RegisterEvent) DataBinding::RegisterEvent;
decltype(DataBinding::TriggerEvent) DataBinding::TriggerEvent;
decltype(DataBinding::UnregisterEvent) DataBinding::UnregisterEvent;

void DataBinding::ResetHooks() {
  SetMissing(GetData, missing);
  SetMissing(SetData, missing);
  SetMissing(Bind, missing);
  SetMissing(Unbind, missing);
  SetMissing(TriggerData, missing);
  SetMissing(RegisterEvent, missing);
  SetMissing(TriggerEvent, missing);
  SetMissing(UnregisterEvent, missing);
  // Unlike those above, these become empty and carry no message, so a caller has to test them or
  // know that they are filled.
  ConfigDataProxy::GetGameData = nullptr;
  ConfigDataProxy::SetGameData = nullptr;
  ConfigDataProxy::GetPlayerData = nullptr;
  ConfigDataProxy::SetPlayerData = nullptr;
}

// The context is emptied at the end, so a second Release only writes the warning. The same happens
// for a context whose binding failed, as it names no component.
void DBPContext::Release() {
  if (databindingBehaviour) {
    databindingBehaviour->Remove(*this);
  } else {
    Log(LogLevel::Warning, "Core", "DataBindingBehaviour has been destroyed, No need to release the Context again.");
  }
  *this = {};
}

Ptr<IDataBindingProxy> DataBindingBehaviour::DBProxy() {
  if (m_dbProxyDisposed) Log(LogLevel::Error, "Core", "DBProxy has been disposed!");
  else if (!m_dbProxy) m_dbProxy = CreateDataBindingProxy();
  return m_dbProxy;
}

void DataBindingBehaviour::Remove(const DBPContext& context) {
  // Asks m_dbProxy directly, since DBProxy would create a proxy or log an error just for a
  // release.
  if (context.bindingKey >= 1 && m_dbProxy) m_dbProxy->Unbind(context.bindingKey);
}

// Key 7 gives a context with this component, key 0 one without.
DBPContext DataBindingBehaviour::MakeContext(int32_t bindingKey) { return {bindingKey, bindingKey >= 1 ? this : nullptr}; }

// Once the proxy is disposed, the callback is dropped and the caller gets an empty context.
DBPContext DataBindingBehaviour::Bind(const std::string& key, ValueCallback callback, bool autoTrigger) {
  const Ptr<IDataBindingProxy> proxy = DBProxy();
  return proxy ? MakeContext(proxy->Bind(key, std::move(callback), autoTrigger)) : DBPContext();
}
DBPContext DataBindingBehaviour::BindVolatile(const std::string& key, ValueCallback callback, bool autoTrigger) {
  const Ptr<IDataBindingProxy> proxy = DBProxy();
  return proxy ? MakeContext(proxy->BindVolatile(key, std::move(callback), autoTrigger)) : DBPContext();
}
DBPContext DataBindingBehaviour::RegisterEvent(const std::string& key, AnyFunction callback) {
  const Ptr<IDataBindingProxy> proxy = DBProxy();
  return proxy ? MakeContext(proxy->RegisterEvent(key, std::move(callback))) : DBPContext();
}
DBPContext DataBindingBehaviour::RegisterEventVolatile(const std::string& key, AnyFunction callback) {
  const Ptr<IDataBindingProxy> proxy = DBProxy();
  return proxy ? MakeContext(proxy->RegisterEventVolatile(key, std::move(callback))) : DBPContext();
}

void DataBindingBehaviour::ClearDataBinding() {
  if (m_dbProxy) m_dbProxy->ClearDataBinding();
  ClearDataBindingVolatile();
}
void DataBindingBehaviour::ClearDataBindingVolatile() {
  if (m_dbProxy) m_dbProxy->ClearDataBindingVolatile();
}

void DataBindingBehaviour::OnDestroy() {
  if (!m_dbProxy) return;
  ClearDataBinding();
  m_dbProxy->Dispose();
  m_dbProxy = nullptr;
  // Without this, a later DBProxy call would find no proxy and make a new one for the destroyed
  // component.
  m_dbProxyDisposed = true;
}

}  // namespace zarn::Moxa::Core
