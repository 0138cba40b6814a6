#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "engine/input/package.h"

union SDL_Event;
struct SDL_KeyboardEvent;

namespace zarn::Plexin {

// Tells the package, the touches and the user interface what happens on the machine's devices. The program gives it
// every event of SDL.
class Devices {
 public:
  explicit Devices(Ref<Package> package);
  ~Devices();
  Devices(const Devices&) = delete;
  Devices& operator=(const Devices&) = delete;

  bool mouseIsFinger = false;  // to try on a desktop what is made for a phone

  void Handle(const SDL_Event& event);

 private:
  struct Joystick;

  void HandleKey(const SDL_KeyboardEvent& event);
  bool HandleMouse(const SDL_Event& event);
  bool HandleFinger(const SDL_Event& event);
  bool HandleJoystick(const SDL_Event& event);
  void Open(int index);
  void Close(int32_t instance);
  void MoveFinger(int64_t finger, Vector2 position, float pressure = 1);
  void PressFinger(int64_t finger, Vector2 position, float pressure = 1);
  void ReleaseFinger(int64_t finger, Vector2 position);
  void LoseFocus();

  const Ref<Package> package;
  std::map<int32_t, std::unique_ptr<Joystick>> joysticks;  // by SDL's number
};

// Passes on what happens on the devices, once the game has started its input.
class DeviceLink : public Object {
 public:
  void Handle(const SDL_Event& event);

 private:
  Ref<Package> package;
  std::unique_ptr<Devices> devices;
};

}  // namespace zarn::Plexin
