/*
 * Opens an SDL window with an OpenGL ES 3.0 context and ties it to Graphics, Screen and the main
 * loop. In the input phase of a frame ReadEvents empties SDL's queue, reacts to what concerns the
 * window and passes each event on to DeviceEvent. When Graphics raises Presented, Show puts the
 * picture into the window and swaps buffers. TellSize reports the size to Screen along with a
 * callback to Change, through which Screen can ask for another size.
 */
#include "engine/gfx/window.h"

#include <SDL2/SDL.h>

#include <algorithm>

#include "engine/core/format.h"
#include "engine/core/frame_rate.h"
#include "engine/gfx/gles_device.h"
#include "engine/gfx/screen.h"
#include "engine/scene/scene.h"

namespace zarn {

namespace {

void Check(bool isGood, const char* step) {
  if (!isGood) throw IoError(Format("There is no window: {0} failed: {1}", step, SDL_GetError()));
}

SDL_Window* Sdl(void* window) { return static_cast<SDL_Window*>(window); }

Resolution ToResolution(const SDL_DisplayMode& mode) {
  // SDL gives a rate of 0 when it doesn't know it; 60 is assumed then.
  return {mode.w, mode.h, mode.refresh_rate > 0 ? mode.refresh_rate : 60};
}

// SDL sorts modes from the largest down, so counting backwards lists the smallest first. A failed
// count is negative and leaves the list empty.
List<Resolution> ModesOf(int display) {
  List<Resolution> modes;
  // The largest comes first; some displays name a mode once for each depth of colour.
  for (int i = SDL_GetNumDisplayModes(display) - 1; i >= 0; --i) {
    SDL_DisplayMode mode{};
    // Compares converted modes, which no longer carry a colour depth, so those that differ only in
    // it are added once.
    if (SDL_GetDisplayMode(display, i, &mode) == 0 && !modes.Contains(ToResolution(mode)))
      modes.push_back(ToResolution(mode));
  }
  return modes;
}

// What the desktop leaves free, frame and title included.
void FitIntoDisplay(SDL_Window* window, int display) {
  SDL_Rect free{};
  int width = 0, height = 0, top = 0, left = 0, bottom = 0, right = 0;
  if (SDL_GetDisplayUsableBounds(display, &free) != 0) return;
  SDL_GetWindowSize(window, &width, &height);
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
  // SDL's window size excludes the frame, so the borders come off the free area first.
  const Resolution fitting = Window::Fit({width, height}, {free.w - left - right, free.h - top - bottom});
  if (fitting.width == width && fitting.height == height) return;
  SDL_SetWindowSize(window, fitting.width, fitting.height);
  SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED_DISPLAY(display), SDL_WINDOWPOS_CENTERED_DISPLAY(display));
}

}  // namespace

// Wanting 1280 × 720 with 960 × 700 free gives the ratios 0.75 and 0.97; the smaller one makes it
// 960 × 540 and keeps the proportions. A window that fits is never enlarged.
Resolution Window::Fit(Resolution wanted, Resolution free) {
  const double scale =
      std::min({1.0, static_cast<double>(free.width) / wanted.width, static_cast<double>(free.height) / wanted.height});
  // The scale is 0 or less when the borders leave no free area; the wanted size is then kept
  // rather than made empty.
  if (scale <= 0 || scale == 1) return wanted;
  wanted.width = static_cast<int>(wanted.width * scale);
  wanted.height = static_cast<int>(wanted.height * scale);
  return wanted;
}

Window::Window(const Options& options) {
  Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "starting the display");
  // These attributes must be set before the window is created, since SDL chooses the window's
  // pixel format by them.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (options.fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0u);
  window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                            options.height, flags);
  Check(window != nullptr, "opening it");
  if (!options.fullScreen) FitIntoDisplay(Sdl(window), std::max(SDL_GetWindowDisplayIndex(Sdl(window)), 0));
  context = SDL_GL_CreateContext(Sdl(window));
  Check(context != nullptr, "OpenGL ES");

  int width = 0, height = 0;
  // On displays of high density the drawable has more pixels than the window's size says, so
  // Screen is told the drawable's.
  SDL_GL_GetDrawableSize(Sdl(window), &width, &height);
  TellSize(width, height);
  device = std::make_shared<GlesDevice>(GlesDevice::Context::Present);
  graphics = std::make_unique<Graphics>(device);
  graphics->Presented.Add([this] { Show(); });
  input = MainLoop::AddHook(FramePhase::Input, 0, [this] { ReadEvents(); });
}

Window::~Window() {
  // Screen holds a callback that captures this window, so it is replaced before anything is taken
  // down.
  Screen::SetDisplay({});
  // Graphics shares the device, so both let go of it while the context still exists.
  graphics = nullptr;
  device = nullptr;
  SDL_GL_DeleteContext(context);
  SDL_DestroyWindow(Sdl(window));
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::SetTitle(const std::string& title) { SDL_SetWindowTitle(Sdl(window), title.c_str()); }

bool Window::HasEvents() const {
  // Pumping fills the queue without removing anything, so ReadEvents still finds the events.
  SDL_PumpEvents();
  return SDL_HasEvents(SDL_FIRSTEVENT, SDL_LASTEVENT) == SDL_TRUE;
}

void Window::TellSize(int width, int height) {
  const int index = std::max(SDL_GetWindowDisplayIndex(Sdl(window)), 0);
  Screen::Display display;
  display.width = width;
  display.height = height;
  display.fullScreen = (SDL_GetWindowFlags(Sdl(window)) & SDL_WINDOW_FULLSCREEN_DESKTOP) != 0;
  SDL_GetDisplayDPI(index, &display.dpi, nullptr, nullptr);
  // Only what SDL can answer is filled in; otherwise the defaults of Display remain.
  if (SDL_DisplayMode mode{}; SDL_GetDesktopDisplayMode(index, &mode) == 0) display.current = ToResolution(mode);
  if (List<Resolution> modes = ModesOf(index); !modes.empty()) display.modes = std::move(modes);
  display.change = [this](int w, int h, bool fullScreen) { Change(w, h, fullScreen); };
  Screen::SetDisplay(std::move(display));
}

void Window::Change(int width, int height, bool fullScreen) {
  SDL_SetWindowFullscreen(Sdl(window), fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (!fullScreen) {
    SDL_SetWindowSize(Sdl(window), width, height);
    FitIntoDisplay(Sdl(window), std::max(SDL_GetWindowDisplayIndex(Sdl(window)), 0));
  }
  TellSize(width, height);  // in full screen the picture is stretched
}

void Window::ReadEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    FrameRate::Stir();
    Handle(event);
    // Listeners come after the window's own handling, so they already see the new focus and size.
    DeviceEvent.Raise(event);
  }
}

void Window::Handle(const SDL_Event& event) {
  // SDL sends this when the last window is closed, so the close event needs no case below.
  if (event.type == SDL_QUIT) MainLoop::Quit();
  if (event.type == SDL_WINDOWEVENT) HandleWindowEvent(event);
}

void Window::HandleWindowEvent(const SDL_Event& event) {
  switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      // In full screen Screen keeps the size that was asked for, which the drawable's must not
      // overwrite.
      if (!Screen::fullScreen() && !isMinimized) {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(Sdl(window), &width, &height);
        TellSize(width, height);
      }
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: SetFocused(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: SetFocused(false); break;
    case SDL_WINDOWEVENT_MINIMIZED: SetMinimized(true); break;
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED: SetMinimized(false); break;
    default: break;
  }
}

void Window::SetFocused(bool focused) {
  // The exchange stores the new state and yields the old one, so components hear only of real
  // changes, not of repeated events.
  if (std::exchange(isFocused, focused) != focused) Scene::NotifyAll(&Component::OnApplicationFocus, focused);
}

void Window::SetMinimized(bool minimized) {
  graphics->isSeen = !minimized;
  if (std::exchange(isMinimized, minimized) != minimized) Scene::NotifyAll(&Component::OnApplicationPause, minimized);
}

void Window::Show() {
  // vSync starts at -1, so the first picture sets the interval for any other count. Later ones do
  // so only after a change.
  if (std::exchange(vSync, Screen::vSyncCount) != Screen::vSyncCount) SDL_GL_SetSwapInterval(Screen::vSyncCount);
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(Sdl(window), &width, &height);
  device->Present(*graphics->Picture(), width, height);
  SDL_GL_SwapWindow(Sdl(window));
}

}  // namespace zarn
