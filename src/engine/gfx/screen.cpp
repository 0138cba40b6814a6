#include "engine/gfx/screen.h"

#include <algorithm>

namespace zarn {

namespace {

Screen::Display& Present() {
  static Screen::Display display;
  return display;
}

}  // namespace

int Screen::width() { return Present().width; }
int Screen::height() { return Present().height; }
float Screen::dpi() { return Present().dpi; }
bool Screen::fullScreen() { return Present().fullScreen; }
Resolution Screen::currentResolution() { return Present().current; }
List<Resolution> Screen::resolutions() { return Present().modes; }

void Screen::SetResolution(int width, int height, bool fullScreen) {
  if (width < 1 || height < 1) return;
  if (Present().change) {
    Present().change(width, height, fullScreen);
    return;
  }
  Display display = Present();
  display.width = width;
  display.height = height;
  display.fullScreen = fullScreen;
  SetDisplay(std::move(display));
}

const Screen::Display& Screen::GetDisplay() { return Present(); }

void Screen::SetDisplay(Display display) {
  // A minimised window, or a display that doesn't tell, answers 0. Others divide by these.
  display.width = std::max(display.width, 1);
  display.height = std::max(display.height, 1);
  if (!(display.dpi > 0)) display.dpi = 96;
  const bool isResized = display.width != Present().width || display.height != Present().height;
  Present() = std::move(display);
  if (isResized) SizeChanged.Raise();
}

}  // namespace zarn
