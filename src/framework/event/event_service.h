#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/any.h"
#include "engine/core/hash.h"
#include "framework/event/typed_event.h"

namespace zarn::Moxa::EventService {

void LogListenerError();  // the one that is being handled

// Carries notices between parts of the client that don't know each other. An event is a name; its
// listeners take nothing or one value. Those who take another value than a broadcast has don't hear it.
class EventService : public Object {
 public:
  UNSAVED static inline Ptr<EventService> Current;  // that of the running game

  using Listener = Delegate<void()>;
  template <class T> using ListenerOf = Delegate<void(T)>;

  void AddListener(std::string_view eventName, Listener listener) { Add(eventName, std::move(listener)); }
  void RemoveListener(std::string_view eventName, const Listener& listener) { Remove(eventName, listener); }
  void Broadcast(std::string_view eventName) { Raise<>(eventName); }

  template <class T> void AddListener(std::string_view eventName, ListenerOf<T> listener) {
    Add(eventName, std::move(listener));
  }
  template <class T> void RemoveListener(std::string_view eventName, const ListenerOf<T>& listener) {
    Remove(eventName, listener);
  }
  template <class T> void Broadcast(std::string_view eventName, std::type_identity_t<T> param) {
    Raise<T>(eventName, param);
  }

  // For scripts.
  void AddValueListener(const std::string& eventName, Delegate<void(Any)> listener) { Add(eventName, std::move(listener)); }
  void RemoveValueListener(const std::string& eventName, const Delegate<void(Any)>& listener) {
    Remove(eventName, listener);
  }
  void BroadcastValue(const std::string& eventName, Any param) { Raise<Any>(eventName, param); }

  void ClearAll() { eventMap.clear(); }
  void Dispose() { ClearAll(); }

 private:
  template <class... A> void Add(std::string_view name, Delegate<void(A...)> listener) {
    if (!name.empty() && listener) eventMap[std::string(name)].Add(std::move(listener));
  }
  template <class... A> void Remove(std::string_view name, const Delegate<void(A...)>& listener) {
    if (const auto found = eventMap.find(name); found != eventMap.end()) found->second.Remove(listener);
  }
  template <class... A> void Raise(std::string_view name, A... arguments) {
    const auto found = eventMap.find(name);
    if (found == eventMap.end()) return;
    const Event<A...>* listeners = found->second.template As<A...>();
    if (listeners == nullptr) return;
    try {
      listeners->Raise(arguments...);
    } catch (...) {
      LogListenerError();
    }
  }

  std::unordered_map<std::string, TypedEvent, TextHash, std::equal_to<>> eventMap;
};

}  // namespace zarn::Moxa::EventService
