#pragma once

#include <any>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/hash.h"
#include "framework/event/event_service.h"

namespace zarn::Moxa::DataService {

// Values by key, each with listeners that are told of every new one.
class DataService : public Object {
 public:
  template <class T> using ListenerOf = Delegate<void(T)>;

  template <class T> void Bind(std::string_view key, ListenerOf<T> listener, bool invokeImmediately = false) {
    if (key.empty() || !listener) return;
    slots[std::string(key)].callbacks.Add(listener);
    if (invokeImmediately) listener(Get<T>(key));
  }
  template <class T> void Unbind(std::string_view key, const ListenerOf<T>& listener) {
    if (const auto slot = slots.find(key); slot != slots.end()) slot->second.callbacks.Remove(listener);
  }

  // Listeners that take another type are not told.
  template <class T> void Set(std::string_view key, T data) {
    if (key.empty()) return;
    DataSlot& slot = slots[std::string(key)];
    slot.data = data;
    const Event<T>* listeners = slot.callbacks.template As<T>();
    if (listeners == nullptr) return;
    try {
      listeners->Raise(data);
    } catch (...) {
      EventService::LogListenerError();
    }
  }

  // What was never set is the type's empty value; InvalidCastError for a value of another type.
  template <class T> T Get(std::string_view key) const {
    const auto slot = slots.find(key);
    if (slot == slots.end() || !slot->second.data.has_value()) return T();
    const T* value = std::any_cast<T>(&slot->second.data);
    if (value == nullptr) throw InvalidCastError("The value of " + std::string(key) + " has another type.");
    return *value;
  }

  void ClearAll() { slots.clear(); }
  void Dispose() { ClearAll(); }

 private:
  struct DataSlot {
    std::any data;
    TypedEvent callbacks;
  };
  std::unordered_map<std::string, DataSlot, TextHash, std::equal_to<>> slots;
};

}  // namespace zarn::Moxa::DataService
