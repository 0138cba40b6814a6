#pragma once

#include <functional>

#include "engine/input/package.h"

namespace zarn {

enum class OHDeviceType : int32_t { Phone = 0, Pad = 1, PC = 2 };

// Takes the keys of platforms that report them by a callback, and presses them on a controller of its own. On all others
// it does nothing.
class OpenHarmonyKeyboardInput : public Object {
 public:
  using CallbackDelegate = std::function<void(int32_t keyCode, bool isPress, bool isMouse)>;

  static constexpr bool IsOpenHarmony = false, IsOpenHarmonyRuntime = false;
  HIDDEN static inline CallbackDelegate s_callback;
  Ref<Plexin::Controller> controller;

  void Init() {}
  void Unint() { s_callback = nullptr; }
  void Handle(int32_t keyCode, bool isPress, bool isMouse);

  static void CallbackMethod(int32_t keyCode, bool isPress, bool isMouse);
  HIDDEN static void setEventCallback(const CallbackDelegate&) {}
  static OHDeviceType getDeviceType() { return OHDeviceType::Phone; }
  static Plexin::KeyCode ConvertToPlexinKeyCode(int32_t keyCode);  // None for keys that have no number here
};

}  // namespace zarn
