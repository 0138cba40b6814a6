#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"

union SDL_Event;

namespace zarn {

class GlesDevice;

// The program's window. It shows what Graphics draws, tells Screen its size, and components of the program's
// focus and pauses. Closing it ends the main loop.
class Window {
 public:
  struct Options {
    std::string title;
    int width = 1280;
    int height = 720;
    bool fullScreen = false;
  };
  // The wanted size, smaller by one scale where the display has no room for it.
  static Resolution Fit(Resolution wanted, Resolution free);
  // IoError where there is no display.
  explicit Window(const Options& options);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  Graphics& GetGraphics() { return *graphics; }
  bool IsFocused() const { return isFocused; }
  bool IsMinimized() const { return isMinimized; }
  void SetTitle(const std::string& title);
  bool HasEvents() const;  // that the next frame will read

  // Everything that comes from the devices, for whoever reads keys, pointers and controllers.
  Event<const SDL_Event&> DeviceEvent;

 private:
  void ReadEvents();
  void Handle(const SDL_Event& event);
  void HandleWindowEvent(const SDL_Event& event);
  void TellSize(int width, int height);
  void Change(int width, int height, bool fullScreen);
  void SetFocused(bool focused);
  void SetMinimized(bool minimized);
  void Show();

  void* window = nullptr;   // of SDL
  void* context = nullptr;
  std::shared_ptr<GlesDevice> device;
  std::unique_ptr<Graphics> graphics;
  MainLoop::Hook input;
  int vSync = -1;
  bool isFocused = true;
  bool isMinimized = false;
};

}  // namespace zarn
