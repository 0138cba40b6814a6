#pragma once

#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/scene/vectors.h"

namespace zarn::Moxa::UI {

// On screens narrower than a window was made for. Ratios are widths divided by heights.
struct AdaptionEntry {
  std::string Name;  // of the window's object
  float BottomMarginStartRatio = 0;  // below it the window leaves room under it
  float BottomMarginStopRatio = 0;   // here that room stops growing
  float TopMarginStartRatio = 0;     // and below this one there is room above it too
};

struct Margin {
  float top = 0, bottom = 0, left = 0, right = 0;
  bool operator==(const Margin&) const = default;
};

class UIWindowAdaption : public DataAsset {
 public:
  AdaptionEntry _default;
  List<AdaptionEntry> _windowAdaption;

  const AdaptionEntry& GetWindowAdaption(const std::string& name) const;
};

// What a window leaves free on a canvas of this size.
Margin FindWindowMargin(const AdaptionEntry& entry, Vector2 canvas);

}  // namespace zarn::Moxa::UI
