#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "engine/scene/game_object.h"
#include "framework/debug/log_tool.h"
#include "framework/native/native_interface.h"

namespace zarn {

// Throws where there is no such code.
std::string CallPlatform(const std::string& className, const std::string& method,
                         const std::vector<std::string>& arguments = {});

// The proof of an account that a store was asked for. Whoever asks meanwhile waits for the same one.
class TicketRequest {
 public:
  // `signIn` tells the store to begin; a second one is only told when it wants to be.
  Task<std::string> Ask(const std::function<void()>& signIn, bool repeats);

  bool IsOpen() const { return source && !source->IsCompleted(); }
  // Nothing where nobody waits.
  void Complete(const std::string& ticket) const {
    if (IsOpen()) source->SetResult(ticket);
  }
  void Fail(const std::string& message) const { Fail(std::make_exception_ptr(Error(message))); }
  void Fail(std::exception_ptr error) const {
    if (IsOpen()) source->SetError(std::move(error));
  }
  void Cancel() const {
    if (IsOpen()) source->SetCancelled();
  }

 private:
  std::optional<TaskSource<std::string>> source;
};

// Speaks with a store's program through the system, which answers with events. `T` has `OnNativeEvent`, the texts
// `className` of the system's code, `instanceTag`, `logTag`, `missingText`, `noBridgeText`, and the `publisher` in whose
// builds it works; 0: in all.
template <class T> class StoreBridge : public Component {
 public:
  PROPERTY static Ptr<T> Instance() {
    if (!instance) Moxa::Debug::LogTool::LogError(T::instanceTag, T::missingText);
    return instance;
  }

  HIDDEN void Awake() override {
    if (!IsAtWork()) return;
    if (instance) Destroy(&instance->gameObject());
    instance = static_cast<T*>(this);
    const auto native = Native::Instance();
    if (native) native->OnNativeBroadEvent.Add(Handler());
    else Moxa::Debug::LogTool::LogError(T::logTag, T::noBridgeText);
  }
  HIDDEN void OnDestroy() override {
    if (!IsAtWork()) return;
    if (const auto native = Native::Instance()) native->OnNativeBroadEvent.Remove(Handler());
    if (instance == this) instance = nullptr;
  }

 protected:
  using Native = Moxa::Native::NativeInterface;

  static std::string Call(const std::string& method) { return CallPlatform(T::className, method); }

  TicketRequest request;

 private:
  static bool IsAtWork() { return T::publisher == 0 || T::publisher == Native::Publisher(); }
  Delegate<void(std::string, std::string)> Handler() { return {static_cast<T*>(this), &T::OnNativeEvent}; }

  static inline Ptr<T> instance;
};

}  // namespace zarn
