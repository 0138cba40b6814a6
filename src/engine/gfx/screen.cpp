#include "engine/gfx/screen.h"

#include <algorithm>
#include <cmath>

namespace zarn {

namespace {

Screen::Display& Present() {
  static Screen::Display display;
  return display;
}

float scale = 1;  // pixels drawn for each one of the display, along an edge

int Scaled(int pixels) { return std::max(static_cast<int>(std::lround(static_cast<float>(pixels) * scale)), 1); }

// Runs a change, and tells everybody when it changes the size of the picture.
template <class F> void ChangeSize(F&& change) {
  const int width = Screen::width(), height = Screen::height();
  change();
  if (Screen::width() != width || Screen::height() != height) Screen::SizeChanged.Raise();
}

}  // namespace

int Screen::width() { return Scaled(Present().width); }
int Screen::height() { return Scaled(Present().height); }
float Screen::fixedDpiFactor() { return scale * dpi() / 300; }
void Screen::SetFixedDpiFactor(float factor) {
  if (!(factor > 0)) return;
  ChangeSize([&] { scale = std::min(factor * 300 / dpi(), 1.0f); });
}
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
  ChangeSize([&] { Present() = std::move(display); });
}

}  // namespace zarn
