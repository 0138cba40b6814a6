#pragma once

#include <functional>

#include "engine/core/event.h"
#include "engine/core/list.h"
#include "engine/core/marks.h"

namespace zarn {

struct Resolution {
  int width = 0;
  int height = 0;
  int refreshRate = 60;
  bool operator==(const Resolution&) const = default;
};

// The size of the picture, and what the display offers. Without a display it behaves like one of 1280 × 720.
class Screen {
 public:
  PROPERTY static int width();
  PROPERTY static int height();
  PROPERTY static float dpi();  // never 0
  PROPERTY static bool fullScreen();
  PROPERTY static Resolution currentResolution();  // of the display, not of the picture
  PROPERTY static List<Resolution> resolutions();

  static void SetResolution(int width, int height, bool fullScreen);
  // Draws fewer pixels than the display has: as many as one of this number · 300 dpi would have in the same
  // space, and never more. At first it is the display's dpi / 300.
  PROPERTY static float fixedDpiFactor();
  static void SetFixedDpiFactor(float factor);

  static inline int targetFrameRate = -1;  // no limit
  static inline int vSyncCount = 1;

  static inline Event<> SizeChanged;

  // Filled by whoever has a display.
  struct HIDDEN Display {
    int width = 1280;   // of the picture, before the factor above
    int height = 720;
    float dpi = 96;
    bool fullScreen = false;
    Resolution current{1280, 720, 60};
    List<Resolution> modes{{1280, 720, 60}};
    std::function<void(int width, int height, bool fullScreen)> change;
  };
  HIDDEN static const Display& GetDisplay();
  HIDDEN static void SetDisplay(Display display);  // raises SizeChanged
};

}  // namespace zarn
